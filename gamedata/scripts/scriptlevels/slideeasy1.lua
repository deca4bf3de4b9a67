function slideeasy1_multilevelscript()
    showTip("slidetitle", "slidetip")
    runSlide(0.3)
end
