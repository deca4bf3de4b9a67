local betweenSearches = 0.2

-- What each player sees, and how large he is.
local function getViews()
    local views = {}
    for index, player in ipairs(playerNames()) do
        local left, top, right, bottom = getViewExtents(index - 1)
        views[index] = { player = player, left = left, top = top, right = right, bottom = bottom,
                         area = getEntityArea(player) }
    end
    return views
end

local function describeEmitter(name)
    local x, y = getEntityPos(name)
    local area, width = getLargestEmitted(name)
    return { name = name, x = x, y = y, area = area, radius = width / 2, home = getRoamingArea(name),
             stay = 0, rest = 0, guest = 1 }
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

-- Emits nothing in view. Five times a second, looks for a better place, and now and then for another one, near the next
-- player.
local function moveEmitter(emitter, views)
    local tries = 6
    emitter.stay, emitter.rest = emitter.stay - getDeltaT(), emitter.rest - getDeltaT()
    local error = rateEmitterPlace(emitter, views, emitter.x, emitter.y)
    if error == math.huge then delayEmitter(emitter.name, 0.1) end
    if emitter.rest > 0 then return end

    emitter.rest = betweenSearches
    if emitter.stay < 0 then
        emitter.stay = randomDouble(2, 4)
        emitter.guest = emitter.guest % #views + 1
        error = math.huge
    end
    findEmitterPlace(emitter, views, error, tries)
    if not hasRoomToEmit(emitter.name) then -- two that begin in each other would stay stuck
        delayEmitter(emitter.name, 1.5 * betweenSearches)
        emitter.stay = 0
    end
end

-- Whether the emitter's creatures roam, or begin, that near to the player. Of a large area, he must be near a good
-- part.
local function comesBy(emitter, player, distance)
    local area = emitter.home == "" and emitter.name or emitter.home
    local x, y = getEntityPos(player)
    for _ = 1, 10 do
        if distanceBetweenPoints(x, y, getDefinedAreaPoint(area)) < distance then return true end
    end
    return false
end

-- Returns the emitter with the largest meal for the player, of those whose creatures roam that near to him.
local function findMeal(emitters, view, distance)
    local best
    for _, emitter in ipairs(emitters) do
        if emitter.area < view.area and (not best or emitter.area > best.area)
            and wouldEat(view.player, emitter.name) and comesBy(emitter, view.player, distance) then
            best = emitter
        end
    end
    return best
end

-- Sends a player who has hardly anything to eat around him the largest meal that gets to him. If he has nothing left
-- anywhere, it may also begin far away. Only this makes what never moves, since its emitters rest while out of view.
local function feed(player, emitters, views)
    local around, enough = 900, 2
    if countFood(player - 1, around) >= enough then return end

    local hasFood = countFood(player - 1, math.huge) > 0
    local meal = findMeal(emitters, views[player], hasFood and around or math.huge)
    if not meal then return end
    meal.guest = player
    local isNear = findEmitterPlace(meal, views, math.huge, 40) < around
    if (isNear or not hasFood) and hasRoomToEmit(meal.name) then emitNow(meal.name) end
    delayEmitter(meal.name, 1.5 * betweenSearches) -- or another might begin in the one just made
end

-- Lets hunters leave whom nobody sees: one for the first bite, two more for the second, and so on. So whoever errs
-- gets on in the end, though one bite undoes many meals, and whoever isn't bitten meets them all.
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
        wait(0.2) -- shorter than the time between two bites
    end
end

-- Lets creatures swim into the picture instead of appearing in it, and feeds whoever finds nothing to eat, until the
-- sub-level ends.
local function tendEmitters(names)
    local betweenMeals = 0.7
    local subLevel, emitters, untilMeal = getCurrentLevelName(), {}, 2
    for _, name in ipairs(names) do
        table.insert(emitters, describeEmitter(name))
    end
    while getCurrentLevelName() == subLevel do
        local views = getViews()
        for _, emitter in ipairs(emitters) do
            moveEmitter(emitter, views)
        end
        untilMeal = untilMeal - getDeltaT()
        if untilMeal < 0 then
            untilMeal = betweenMeals
            for player in ipairs(views) do
                feed(player, emitters, views)
            end
        end
        coroutine.yield()
    end
end

-- Runs in every sub-level. It leaves alone the emitters that stand at an exact place. Where there are no others,
-- nobody is fed, and no hunter is taken away, since nobody would come instead.
function commonLevelScript()
    findGoal = findFood
    activateScript("showWayToFood")
    local emitters = { getEmitters() }
    if #emitters == 0 then return end
    if getDifficulty() >= hard then activateScript("thinOutHunters") end
    tendEmitters(emitters)
end
