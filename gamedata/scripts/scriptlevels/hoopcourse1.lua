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

-- The hoop shrinks around the player, who then eats a small one in its place: a meal as large as the hoop
-- would swell him to twice his length.
local function catch(hoop, player)
    local seconds, small = 0.25, 600
    playAnim(hoop, "custom1", 1 / seconds, false)
    while not isAnimDone(hoop) do
        setEntityPos(hoop, getEntityPos(player))
        coroutine.yield()
    end
    removeEntity(hoop)
    local x, y = getEntityPos(player)
    eatEntity(player, createEntity("jump_hoop_base", x, y, 0, 0, 0, small, 0, 0))
    addSpecialEaten(1)
end

-- The hoops are too large to eat, so each in its turn is caught by the player who passes its middle.
function hoopcourse1_multilevelscript()
    addScriptedEntityEmitting("hoops", 1)
    showBoostTip("hoopcourse1title", "hoopcourse1tip")
    for number = 1, hoops do
        local hoop, way = "hoop" .. number, "way" .. number
        createTutArrow(way, way)
        waitUntil(function() return playerIn(hoop) end)
        removeEntity("rim" .. number)
        removeTutArrow(way)
        catch(hoop, playerIn(hoop))
    end
end
