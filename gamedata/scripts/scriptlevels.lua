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

-- What each player sees, and how large he is.
local function getViews()
    local views = {}
    for player = 0, math.floor(getNumPlayers()) - 1 do
        local left, top, right, bottom = getViewExtents(player)
        table.insert(views, { left = left, top = top, right = right, bottom = bottom, area = getPlayerArea(player) })
    end
    return views
end

local function describeEmitter(name)
    local x, y = getEntityPos(name)
    local area, width = getLargestEmitted(name)
    return { name = name, x = x, y = y, area = area, radius = width / 2, stay = 0, guest = 1 }
end

-- Returns how far the place is from the best one: just outside the picture of the emitter's guest if he could eat
-- what it makes, and otherwise so far outside that he can see it coming. It is infinite in anybody's view.
local function rateEmitterPlace(emitter, views, x, y)
    local least, forFood, forOthers = 40, 100, 600
    local error = 0
    for player, view in ipairs(views) do
        local gap = math.max(view.left - x, x - view.right, view.top - y, y - view.bottom) - emitter.radius
        if gap < least then return math.huge end
        local best = emitter.area < view.area and forFood or forOthers
        error = error + math.max(best - gap, player == emitter.guest and gap - best or 0)
    end
    return error
end

-- Tries that many places, and keeps the best.
local function findEmitterPlace(emitter, views, error, tries)
    local closeEnough = 300
    while error > closeEnough and tries > 0 do
        local x, y = getDefinedAreaPoint(emitter.name)
        local newError = rateEmitterPlace(emitter, views, x, y)
        if newError < error then
            emitter.x, emitter.y, error = x, y, newError
            setEntityPos(emitter.name, x, y)
        end
        tries = tries - 1
    end
    return error
end

-- Looks for a better place, and now and then for another one, near the next player.
local function moveEmitter(emitter, views)
    local farthest = 1600
    emitter.stay = emitter.stay - getDeltaT()
    local error = rateEmitterPlace(emitter, views, emitter.x, emitter.y)
    if emitter.stay < 0 then
        emitter.stay = randomDouble(2, 4)
        emitter.guest = emitter.guest % #views + 1
        error = math.huge
        removeEmittedBeyond(emitter.name, farthest)
    end
    findEmitterPlace(emitter, views, error, error == math.huge and 20 or 3)
end

-- Sends a player who has hardly anything to eat around him the largest meal that there is for him.
local function feed(player, emitters, views)
    local around, enough = 900, 2
    if countFood(player - 1, around) >= enough then return end
    local best
    for _, emitter in ipairs(emitters) do
        if emitter.area < views[player].area and (not best or emitter.area > best.area) then best = emitter end
    end
    if not best then return end
    best.guest = player
    if findEmitterPlace(best, views, math.huge, 40) < around then emitNow(best.name) end
end

-- On the two hardest difficulties one bite undoes many meals. For each, a hunter leaves whom nobody sees, so that
-- whoever errs gets on in the end.
function thinOutHunters()
    local subLevel, since, bites, owed = getCurrentLevelName(), {}, 0, 0
    while getCurrentLevelName() == subLevel do
        for player = 0, math.floor(getNumPlayers()) - 1 do
            local now = getTimeSinceBite(player)
            if now < (since[player] or 0) then
                bites = bites + 1
                owed = owed + bites
            end
            since[player] = now
            if owed > 0 and removeHunter(player) then owed = owed - 1 end
        end
        coroutine.yield()
    end
end

-- Lets creatures swim into the picture instead of appearing in it, until the sub-level ends.
function hideEmitters()
    if getDifficulty() >= hard then activateScript("thinOutHunters") end
    local subLevel, emitters = getCurrentLevelName(), {}
    local untilMeal = 2
    for _, name in ipairs({ getEmitters() }) do
        table.insert(emitters, describeEmitter(name))
    end
    while getCurrentLevelName() == subLevel do
        local views = getViews()
        for _, emitter in ipairs(emitters) do
            moveEmitter(emitter, views)
        end
        untilMeal = untilMeal - getDeltaT()
        if untilMeal < 0 then
            untilMeal = 0.7
            for player in ipairs(views) do feed(player, emitters, views) end
        end
        coroutine.yield()
    end
end

-- The difficulties on which one bite or hit undoes several meals, as getDifficulty returns them.
hard, hardest = 3, 4

local function removeAll(names)
    for _, name in ipairs(names) do
        removeEntity(name)
    end
end

-- Takes these away from that difficulty on, so that there is room between the other hunters.
function removeFrom(difficulty, ...)
    if getDifficulty() >= difficulty then removeAll({ ... }) end
end

-- Takes these away below that difficulty, such as the emitters of food that makes up for what a hit costs.
function removeBelow(difficulty, ...)
    if getDifficulty() < difficulty then removeAll({ ... }) end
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
