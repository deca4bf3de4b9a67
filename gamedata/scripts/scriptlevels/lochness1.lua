function lochness1_multilevelscript()
    wait(0.5)
    showTip("lochness1title", "lochness1tip")
end

-- The monster bolts sideways from a player who could eat it, so only the shore can stop it.
function lochness1a_levelscript()
    activateScript("helpStrandedPlayers")
    local sight, speed, bayDepth, bayMouth = 650, 1050, 200, 2200
    while entityIsAlive("monster") do
        local x, y = getEntityPos("monster")
        for player = 0, getNumPlayers() - 1 do
            local playerX, playerY = getEntityPos(string.format("player_%d", player))
            if getPlayerArea(player) > getEntityArea("monster") and math.abs(x) < bayMouth
                and distanceBetweenPoints(x, y, playerX, playerY) < sight then
                setEntityVel("monster", x < playerX and -speed or speed, (bayDepth - y) * 3)
            end
        end
        coroutine.yield()
    end
end
