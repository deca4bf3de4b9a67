local hoops, reach = 12, 85
local inTurn -- the name of the hoop that counts next

-- Returns the name of a player who is in the middle of the hoop, or nil.
local function playerIn(hoop)
    for _, player in ipairs(playerNames()) do
        local x, y = getEntityPos(player)
        if entityIsAlive(player) and distanceBetweenPoints(x, y, getEntityPos(hoop)) < reach then
            return player
        end
    end
end

-- The hoop closes in on the player as it shrinks. He then eats a small one in its place: a meal as large as
-- the hoop would swell him to twice his length.
local function catch(hoop, player)
    local seconds, small = 0.25, 600
    local hoopX, hoopY = getEntityPos(hoop)
    local started = getLevelTime()
    playAnim(hoop, "custom1", 1 / seconds, false)
    while not isAnimDone(hoop) do
        local x, y = getEntityPos(player)
        local part = math.min((getLevelTime() - started) / seconds, 1)
        setEntityPos(hoop, hoopX + (x - hoopX) * part, hoopY + (y - hoopY) * part)
        coroutine.yield()
    end
    removeEntity(hoop)
    local x, y = getEntityPos(player)
    eatEntity(player, createEntity("jump_hoop_base", x, y, 0, 0, 0, small, 0, 0))
    addSpecialEaten(1)
end

-- Shows the way to the hoop until it is caught and both players have come that far, so that the one behind
-- finds the other again.
function hoopcourse1_way(way, hoop)
    local hoopX = getEntityPos(hoop)
    createTutArrow(way, way)
    waitUntil(function()
        if entityIsAlive(hoop) then return false end
        for _, player in ipairs(playerNames()) do
            if getEntityPos(player) < hoopX then return false end
        end
        return true
    end)
    removeTutArrow(way)
end

-- The arrow that elsewhere leads to food leads whoever has lost sight of the next hoop to it.
function hoopcourse1a_levelscript()
    function findGoal()
        if entityIsAlive(inTurn) then return getEntityPos(inTurn) end
    end
    helpStrandedPlayers()
end

-- The hoops are too large to eat, so each in its turn is caught by the player who passes its middle.
function hoopcourse1_multilevelscript()
    addScriptedEntityEmitting("hoops", 1)
    showBoostTip("hoopcourse1title", "hoopcourse1tip")
    for number = 1, hoops do
        inTurn = "hoop" .. number
        removeEntity("cover" .. number)
        activateScriptMessage("hoopcourse1_way", "way" .. number, inTurn)
        waitUntil(function() return playerIn(inTurn) end)
        removeEntity("rim" .. number)
        catch(inTurn, playerIn(inTurn))
    end
end
