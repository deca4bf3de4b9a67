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

-- Throws a player who has come to rest on land forwards, until the sub-level ends.
function helpStrandedPlayers()
    local drySince = { [0] = getLevelTime(), getLevelTime() }
    local subLevel = getCurrentLevelName()
    while getCurrentLevelName() == subLevel do
        for player = 0, getNumPlayers() - 1 do
            local name = "player_" .. player
            if isEntityUnderwater(name) then
                drySince[player] = getLevelTime()
            elseif getLevelTime() > drySince[player] + 1.8 then
                drySince[player] = getLevelTime() - 1
                setEntityVel(name, getEntityFlipY(name) and -450 or 450, -450)
            end
        end
        coroutine.yield()
    end
end
