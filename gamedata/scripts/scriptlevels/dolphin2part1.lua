function dolphin2part1_multilevelscript()
    waitForSubLevel("dolphin2b")
    wait(1.5)
    showTip("sandbartitle", "sandbartip")
end
