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
    removeFrom(hardest, "roundlion1", "roundlion2", "deeplion1", "deeplion2")
    helpStrandedPlayers()
end

-- The missiles of the helicopters would kill a player who can't eat the larger houses yet.
function sink1g_levelscript()
    removeFrom(hardest, "patrolgunship1", "patrolgunship2")
    findGoal = findFoodOverCrests({ 250, 1180, 2110, 3040, 3970 })
    helpStrandedPlayers()
end
