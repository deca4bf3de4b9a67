function manatee2_multilevelscript()
    wait(0.5)
    showTip("manatee2title", "manatee2tip")
end
