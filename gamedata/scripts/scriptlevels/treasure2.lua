function treasure2_multilevelscript()
    wait(0.5)
    showTip("treasure2title", "treasure2tip")
end
