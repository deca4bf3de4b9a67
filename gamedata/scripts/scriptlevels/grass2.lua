function grass2_multilevelscript()
    wait(0.5)
    showTip("grass2title", "grass2tip")
end
