local hoops, reach = 12, 85

-- Returns the name of a player who is in the middle of the hoop, or nil.
local function playerIn(hoop)
    for _, player in ipairs(playerNames()) do
        local x, y = getEntityPos(player)
        if entityIsAlive(player) and distanceBetweenPoints(x, y, getEntityPos(hoop)) < reach then
            return player
        end
    end
end

-- The hoops are too large to eat, so each in its turn is fed to the player who passes its middle.
function hoopcourse1_multilevelscript()
    addScriptedEntityEmitting("hoops", 1)
    showBoostTip("hoopcourse1title", "hoopcourse1tip")
    for number = 1, hoops do
        local hoop, way = "hoop" .. number, "way" .. number
        createTutArrow(way, way)
        waitUntil(function() return playerIn(hoop) end)
        removeEntity("rim" .. number)
        eatEntity(playerIn(hoop), hoop)
        removeTutArrow(way)
    end
end
