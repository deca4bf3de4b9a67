-- The first level teaches steering, eating, and then what a bite does.
function sink1part1_multilevelscript()
    wait(0.5)
    showSteeringTip()
    waitUntil(function() return getLevelTime() > 4 end)
    showTip("eattitle", "eattip")
    waitForSubLevel("sink1c")
    wait(1.5)
    showTip("bitetitle", isLevelEffectDeadly() and "swallowtip" or "bitetip")
end
