-- Level scripts. The game starts NAME_multilevelscript when the level NAME is loaded, and
-- NAME_levelscript when the sub-level NAME begins. Each runs as a coroutine, and goes on from its
-- last coroutine.yield() once in every update of play.

-- Yields until the condition function returns true.
function waitUntil(condition)
    while not condition() do
        coroutine.yield()
    end
end

-- Yields for so many seconds of play.
function wait(seconds)
    while seconds > 0 do
        coroutine.yield()
        seconds = seconds - getDeltaT()
    end
end

-- Yields until play is in the sub-level of that name.
function waitForSubLevel(name)
    convertLevelDist(0, name, getCurrentLevelName()) -- logs a name that no sub-level has
    waitUntil(function() return getCurrentLevelName() == name end)
end

-- Returns the list of the players' script names.
function playerNames()
    local names = {}
    for player = 0, math.floor(getNumPlayers()) - 1 do
        table.insert(names, "player_" .. player)
    end
    return names
end

-- Returns the distance from the point to the nearest player.
function distanceToPlayers(x, y)
    local least = math.huge
    for _, player in ipairs(playerNames()) do
        least = math.min(least, distanceBetweenPoints(x, y, getEntityPos(player)))
    end
    return least
end

-- The difficulties on which one bite or hit undoes several meals, as getDifficulty returns them.
hard, hardest = 3, 4

-- Takes these away from that difficulty on, so that there is room between the other hunters.
function removeFrom(difficulty, ...)
    if getDifficulty() < difficulty then return end
    for _, name in ipairs({ ... }) do
        removeEntity(name)
    end
end

-- Throws a stranded player forwards, and every time that this has not helped, three times back to where he
-- left the water.
local function throwOff(name, player, x)
    local leastSpeed, topSpeed = math.min(350 + 50 * player.throws, 900), 1100
    local speed = 450 + 150 * (player.throws % 5) -- some fall short, and some fly past a hole in the ice
    local vx, isLeft = speed, getEntityFlipY(name)
    if player.throws % 4 > 0 then
        vx, isLeft = 1.6 * math.abs(player.home - x), player.home < x
    end
    vx = math.max(leastSpeed, math.min(vx, topSpeed))
    setEntityVel(name, isLeft and -vx or vx, -speed)
    player.throws = player.throws + 1
end

-- Frees players who are stranded on land, ice or a ship, until the sub-level ends.
function helpStrandedPlayers()
    local slow, near = 400, 500 -- ships carry players along, and some wriggle fast from end to end of a deck
    local subLevel, players = getCurrentLevelName(), {}
    while getCurrentLevelName() == subLevel do
        for _, name in ipairs(playerNames()) do
            local x, y = getEntityPos(name)
            if isEntityUnderwater(name) or not players[name] then
                players[name] = { home = x, x = x, y = y, rest = 0, throws = 0 }
            end

            local player = players[name]
            if distanceBetweenPoints(0, 0, getEntityVel(name)) < slow then
                player.rest = player.rest + getDeltaT()
            elseif distanceBetweenPoints(x, y, player.x, player.y) < near then
                player.rest = player.rest + 0.4 * getDeltaT()
            else
                player.x, player.y, player.rest = x, y, 0
            end

            if player.rest > (player.throws == 0 and 1.8 or 0.4) then
                throwOff(name, player, x)
                player.x, player.y, player.rest = x, y, 0
            end
        end
        coroutine.yield()
    end
end

-- A sub-level without a script of its own has this one.
setmetatable(_G, { __index = function(_, name)
    return string.find(name, "_levelscript$") and helpStrandedPlayers or nil
end })
