-- The hoops are too large to eat, so each is fed to the player who passes its middle.
function hoopcourse1_multilevelscript()
    local hoops, reach = 12, 70
    addScriptedEntityEmitting("hoops", 1)
    while true do
        for number = 1, hoops do
            local hoop = "hoop" .. number
            for index = 0, math.floor(getNumPlayers()) - 1 do
                local player = "player_" .. index
                if entityIsAlive(hoop) and entityIsAlive(player) then
                    local x, y = getEntityPos(player)
                    if distanceBetweenPoints(x, y, getEntityPos(hoop)) < reach then
                        eatEntity(player, hoop)
                    end
                end
            end
        end
        coroutine.yield()
    end
end
