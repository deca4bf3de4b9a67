function manatee2_multilevelscript()
    wait(0.5)
    showBoostTip("manatee2title", "manatee2tip")
end
