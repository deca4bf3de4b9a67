local betweenSearches = 0.2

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

-- Whether the emitter's creatures roam that near to the player. Of a large area, he must be near a good part.
local function comesBy(emitter, player, distance)
    if emitter.home == "" then return true end
    local x, y = getEntityPos(player)
    for _ = 1, 10 do
        if distanceBetweenPoints(x, y, getDefinedAreaPoint(emitter.home)) < distance then return true end
    end
    return false
end

-- Whether the emitter's creatures swim where they like. Others fly, float or keep to a path.
local function swimsFreely(emitter)
    if emitter.home == "" then return false end
    local _, y = getDefinedAreaPoint(emitter.home)
    return y > 100
end

-- Returns the point in that direction from x, y that lies so far outside the picture.
local function pointOutside(view, gap, x, y, dx, dy)
    local reachX = (dx > 0 and view.right + gap - x or x - view.left + gap) / math.abs(dx)
    local reachY = (dy > 0 and view.bottom + gap - y or y - view.top + gap) / math.abs(dy)
    local reach = math.min(reachX, reachY)
    return x + dx * reach, y + dy * reach
end

-- Lets one creature come straight to the player, from ahead of him if no wall bars that way, and else from elsewhere.
local function sendTo(player, emitter, views)
    local justOutside, tries, leastDepth = 100, 12, emitter.radius + 40
    local name = "player_" .. player - 1
    local x, y = getEntityPos(name)
    local vx, vy = getEntityVel(name)
    vx = vx + randomDouble(-1, 1) -- he may rest
    local goalY = math.max(y, leastDepth)
    setEntityPos(emitter.name, x, goalY)
    local isAshore = not hasOpenWay(emitter.name, x, y)
    for try = 1, isAshore and 0 or tries do
        local dx, dy = rotatePoint(vx, vy, randomDouble(-180, 180) * try / tries)
        local fromX, fromY = pointOutside(views[player], justOutside + emitter.radius, x, goalY, dx, dy)
        if fromY > leastDepth and rateEmitterPlace(emitter, views, fromX, fromY) < math.huge then
            setEntityPos(emitter.name, fromX, fromY)
            if hasOpenWay(emitter.name, x, goalY) and hasRoomToEmit(emitter.name) then
                emitNow(emitter.name, x, goalY)
                break
            end
        end
    end
    setEntityPos(emitter.name, emitter.x, emitter.y)
end

-- Returns the emitter with the largest meal for the player, of those that suit.
local function findMeal(player, emitters, views, suits)
    local best
    for _, emitter in ipairs(emitters) do
        if emitter.area < views[player].area and (not best or emitter.area > best.area)
            and wouldEat("player_" .. player - 1, emitter.name) and suits(emitter) then
            best = emitter
        end
    end
    return best
end

-- Sends a player who has hardly anything to eat around him the largest meal that gets to him. If he sees none at all,
-- it comes to him wherever he is.
local function feed(player, emitters, views)
    local around, enough = 900, 2
    local seesNone = not seesFood(player - 1)
    if not seesNone and countFood(player - 1, around) >= enough then return end

    local meal = seesNone and findMeal(player, emitters, views, swimsFreely)
    if meal then
        sendTo(player, meal, views)
    else
        local name = "player_" .. player - 1
        meal = findMeal(player, emitters, views, function(emitter) return comesBy(emitter, name, around) end)
        if not meal then return end
        meal.guest = player
        local isNear = findEmitterPlace(meal, views, math.huge, 40) < around
        if (isNear or not findFood(player - 1)) and hasRoomToEmit(meal.name) then emitNow(meal.name) end
    end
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

-- Lays the arrow beside the player, towards that place.
local function pointTo(goal, player)
    local gap, length = 40 + getEntityWidth(player) / 2, 220
    local x, y = getEntityPos(player)
    local distance = distanceBetweenPoints(x, y, goal.x, goal.y)
    local dx, dy = (goal.x - x) / distance, (goal.y - y) / distance
    pointTutArrow(goal.arrow, x + gap * dx, y + gap * dy, x + (gap + length) * dx, y + (gap + length) * dy)
end

-- Points out the nearest food to whoever has seen none for a while, until the sub-level ends. On a slide, where nobody
-- can turn back, only what lies below him counts, and nothing while the geyser carries him.
function showWayToFood()
    local patience, betweenLooks, geyserSpeed = 2.5, 0.2, 1500
    local isSlide = string.find(getCurrentLevelName(), "^slide")
    local subLevel, players = getCurrentLevelName(), {}
    for player in ipairs(playerNames()) do
        players[player] = { arrow = "food" .. player, alone = 0, untilLook = 0 }
    end
    while getCurrentLevelName() == subLevel do
        for player, state in ipairs(players) do
            state.untilLook = state.untilLook - getDeltaT()
            if state.untilLook < 0 then
                state.untilLook = betweenLooks
                state.alone = seesFood(player - 1) and 0 or state.alone + betweenLooks
                state.x = nil
                local name = "player_" .. player - 1
                local isCarried = isSlide and distanceBetweenPoints(0, 0, getEntityVel(name)) > geyserSpeed
                if state.alone > patience and not isCarried then
                    local _, y = getEntityPos(name)
                    state.x, state.y = findFood(player - 1, isSlide and y or nil)
                end
            end
            if state.x then pointTo(state, "player_" .. player - 1) else removeTutArrow(state.arrow) end
        end
        coroutine.yield()
    end
end

-- Runs in every sub-level. It leaves alone the emitters that stand at an exact place. Where there are no others,
-- nobody is fed, and no hunter is taken away, since nobody would come instead.
function commonLevelScript()
    activateScript("showWayToFood")
    local emitters = { getEmitters() }
    if #emitters == 0 then return end
    if getDifficulty() >= hard then activateScript("thinOutHunters") end
    tendEmitters(emitters)
end
