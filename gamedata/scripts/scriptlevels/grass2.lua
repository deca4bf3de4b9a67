function grass2_multilevelscript()
    waitForSubLevel("grass2b")
    wait(1.5)
    showTip("grass2title", "grass2tip")
end
