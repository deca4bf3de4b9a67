function slideeasy1_multilevelscript()
    showTip("slidetitle", "slidetip")
    runSlide(slideOnIce)
end
