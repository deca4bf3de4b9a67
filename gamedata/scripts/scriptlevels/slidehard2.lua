function slidehard2_multilevelscript()
    runSlide(0.3)
end
