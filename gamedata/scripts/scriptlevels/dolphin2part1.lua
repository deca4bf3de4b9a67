function dolphin2part1_multilevelscript()
    waitForSubLevel("dolphin2b")
    wait(1.5)
    showTip("sandbartitle", "sandbartip")
end

function dolphin2b_levelscript()
    removeFrom(hardest, "eastshark1", "eastshark2")
    helpStrandedPlayers()
end
