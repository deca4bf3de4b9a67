-- The first level opens with the tip on steering. It goes on to eating, and then what a bite does.
function sink1part1_multilevelscript()
    waitUntil(function() return getLevelTime() > 4 end)
    showTip("eattitle", "eattip")
    waitForSubLevel("sink1c")
    wait(1.5)
    showTip("bitetitle", isLevelEffectDeadly() and "swallowtip" or "bitetip")
end

-- A player can get stuck between two houses that are still too large.
function sink1g_levelscript()
    helpStrandedPlayers()
end
