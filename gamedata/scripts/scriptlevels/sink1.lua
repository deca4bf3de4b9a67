-- The first level opens with the tip on steering. It goes on to eating, and then what a bite does. Whoever
-- resumes it among those who bite has eaten before.
function sink1part1_multilevelscript()
    wait(4)
    if getCurrentLevelName() ~= "sink1c" then showTip("eattitle", "eattip") end
    waitForSubLevel("sink1c")
    waitUntil(function() return getSubLevelTime() > 1.5 end)
    showTip("bitetitle", isLevelEffectDeadly() and "swallowtip" or "bitetip")
end

function sink1c_levelscript()
    removeFrom(hardest, "roundlion1", "roundlion2")
    helpStrandedPlayers()
end

-- The food floats above the hunters' lane, so the player can't keep away from them.
function sink1d_levelscript()
    removeFrom(hardest, "reefwhale1", "reefwhale2", "deepfish1", "deepfish2")
    helpStrandedPlayers()
end

function sink1e_levelscript()
    removeFrom(hardest, "lanewhale1", "lanewhale2", "lanewhale3")
    helpStrandedPlayers()
end

-- A player can get stuck between two houses that are still too large.
function sink1g_levelscript()
    helpStrandedPlayers()
end
