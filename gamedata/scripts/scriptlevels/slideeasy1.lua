function slideeasy1a_levelscript()
    showTip("slidetitle", "slidetip")
    runSlide(slideOnIce)
end
