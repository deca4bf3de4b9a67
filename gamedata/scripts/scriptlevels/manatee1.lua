function manatee1_multilevelscript()
    wait(0.5)
    showTip("manatee1title", "manatee1tip")
end
