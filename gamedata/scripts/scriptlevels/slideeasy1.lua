function slideeasy1a_levelscript()
    showTip("slidetitle", "slidetip")
    runSlide(slideOnIce, function(_, y) return sideOfLeg(y, -7600, 750) end)
end
