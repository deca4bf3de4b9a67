function grass2_multilevelscript()
    wait(0.5)
    if getCurrentLevelName() == "grass2a" then showTip("grass2title", "grass2tip") end
    waitForSubLevel("grass2b")
    wait(1.5)
    showTip("grass2pooltitle", "grass2pooltip")
end
