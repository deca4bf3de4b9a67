-- Crumb's long way from a drop of water to the Moon, and the three levels that are parts of it.

-- Calls the function in every update until play leaves the present sub-level.
local function duringSubLevel(update)
    local name = getCurrentLevelName()
    coroutine.yield()
    while getCurrentLevelName() == name do
        update()
        coroutine.yield()
    end
end

-- Shows a tip soon after that sub-level has begun. Their names are in the order of play.
local function tellIn(subLevel, text)
    waitUntil(function() return getCurrentLevelName() >= subLevel and getSubLevelTime() > 1.5 end)
    -- A game that was resumed farther on has missed it.
    if getCurrentLevelName() == subLevel then
        showTip("crumbtitle", text)
    end
end

-- Whether somebody sees the whole pebble of plankton1f, and a tip wouldn't hide it. A tip opens in the lower middle
-- of a single player's picture, but over the tops of the two pictures of two players, who sit face to face.
local function showsPebble()
    local leftEnd, rightEnd, foot = -2150, -1850, 2130
    for player = 0, math.floor(getNumPlayers()) - 1 do
        local left, _, right, bottom = getViewExtents(player)
        local besideTip = 0.3 * (right - left)
        local isWhole = left < leftEnd and rightEnd < right and foot < bottom
        if isWhole and (getNumPlayers() > 1 or rightEnd < left + besideTip or leftEnd > right - besideTip) then
            return true
        end
    end
    return false
end

function plankton1part1_multilevelscript()
    tellIn("plankton1a", "crumbmountaintip")
    waitUntil(function()
        local part = getCurrentLevelName()
        return part == "plankton1f" and showsPebble() or part > "plankton1f"
    end)
    if getCurrentLevelName() == "plankton1f" then
        showTip("crumbtitle", "crumbpebbletip")
    end
end

function plankton1part2_multilevelscript()
    tellIn("plankton1h", "crumbherdtip")
end

function plankton1part3_multilevelscript()
    tellIn("plankton1k", "crumbbergtip")
end

function plankton1_multilevelscript()
    tellIn("plankton1o", "crumbfriendstip")
    tellIn("plankton1p", "crumbtunneltip")
    tellIn("plankton1q", "crumbmoontip")
end

function plankton1b_levelscript()
    removeFrom(hardest, "patrol2")
end

-- The whirl carries the players round its eye. It is strongest on the middle ring.
function plankton1c_levelscript()
    removeFrom(hardest, "rider2", "giant2")
    local eyeX, eyeY, middle, halfWidth, speed = 0, 2000, 800, 450, 260
    duringSubLevel(function()
        for _, name in ipairs(playerNames()) do
            local x, y = getEntityPos(name)
            local reach = distanceBetweenPoints(x, y, eyeX, eyeY)
            local strength = 1 - ((reach - middle) / halfWidth) ^ 2
            if strength > 0 then
                local turn = math.deg(strength * speed * getDeltaT() / reach)
                local dx, dy = rotatePoint(x - eyeX, y - eyeY, turn)
                setEntityPos(name, eyeX + dx, eyeY + dy)
            end
        end
    end)
end

function plankton1d_levelscript()
    removeFrom(hardest, "escort", "convoy1", "convoy2", "convoy3", "convoy4")
end

function plankton1e_levelscript()
    removeFrom(hardest, "guards")
end

-- Herds. The largest lead, and the stragglers are food from the start. What bites is a third longer than what
-- doesn't, so that nobody takes one for the other.

local herdAreas = { 11000, 6000, 6000, 3200, 3200, 1800, 1400 }

-- Steers a member of a herd for its next stop. Returns false when it has arrived, is gone, or has
-- turned round to flee.
local function driveOn(member)
    if not entityIsAlive(member.name) or getEntityFlipY(member.name) then
        return false
    end
    local x, y = getEntityPos(member.name)
    local stop = member.stops[1]
    local way = distanceBetweenPoints(x, y, stop.x, stop.y)
    if way < 100 then
        table.remove(member.stops, 1)
        if #member.stops == 0 then
            removeEntity(member.name)
        end
        return #member.stops > 0
    end

    local grip = 0.15
    local vx, vy = getEntityVel(member.name)
    vx = vx + grip * ((stop.x - x) / way * member.speed - vx)
    vy = vy + grip * ((stop.y - y) / way * member.speed - vy)
    setEntityVel(member.name, vx, vy)

    -- The water's drag bends the speed a little in every update, so the angle doesn't follow it.
    member.aimX = (member.aimX or 0) + grip * ((stop.x - x) / way - (member.aimX or 0))
    member.aimY = (member.aimY or 0) + grip * ((stop.y - y) / way - (member.aimY or 0))
    setEntityAngle(member.name, math.deg(math.atan(-member.aimY, member.aimX)))
    return true
end

local function createMember(herd, area)
    local aside = randomDouble(-1, 1) * (herd.spread or 70)
    local stops = {}
    for n, place in ipairs({ "from_", "via_", "to_" }) do
        local x, y = getDefinedAreaPoint(place .. herd.lane)
        stops[n] = { x = x, y = y + aside }
    end
    local from = table.remove(stops, 1)
    local name = createEntity(herd.kind, from.x, from.y, 0, 0, 0, area, 0, 0, 0)
    return { name = name, stops = stops, speed = herd.speed }
end

-- Returns when the herd's leader reaches each arrow of its lane, in seconds after he sets out.
local function timesAtArrows(herd)
    local arrowsInLeg, times, way = 6, {}, 0
    local x, y = getDefinedAreaPoint("from_" .. herd.lane)
    for _, place in ipairs({ "via_", "to_" }) do
        local nextX, nextY = getDefinedAreaPoint(place .. herd.lane)
        local leg = distanceBetweenPoints(x, y, nextX, nextY)
        for n = 1, arrowsInLeg do
            table.insert(times, (way + leg * (n - 0.5) / arrowsInLeg) / herd.speed)
        end
        x, y, way = nextX, nextY, way + leg
    end
    return times
end

-- Lights the arrows that the herd's next leader will reach within a few seconds. `since` is the time since the first
-- one set out, and one follows in every `round`.
local function showArrows(herd, since, round)
    local warning = 3
    for n, time in ipairs(herd.times) do
        local lit = since + warning - time
        local arrow, isLit = herd.lane .. n, lit >= 0 and lit % round < warning
        if isLit and not herd.lit[n] then
            createTutArrow(arrow, arrow)
        elseif herd.lit[n] and not isLit then
            removeTutArrow(arrow)
        end
        herd.lit[n] = isLit
    end
end

-- Sends the herds along their lanes in turn, one every so many seconds. A call announces each, and arrows run ahead
-- of its leader.
local function runTimetable(period, herds)
    activateScript("helpStrandedPlayers")
    local secondsApart = 0.6
    local members, turn, sent = {}, -1, 0
    for _, herd in ipairs(herds) do
        herd.times, herd.lit = timesAtArrows(herd), {}
    end
    duringSubLevel(function()
        local due, since = getSubLevelTime() // period, getSubLevelTime() % period
        local herd = herds[due % #herds + 1]
        if due > turn then
            turn, sent = due, 0
            playSound(herd.call, 0.7)
        end
        for n, each in ipairs(herds) do
            showArrows(each, getSubLevelTime() - (n - 1) * period, #herds * period)
        end
        if sent < #herdAreas and since > sent * secondsApart then
            sent = sent + 1
            table.insert(members, createMember(herd, herdAreas[sent]))
        end
        for n = #members, 1, -1 do
            if not driveOn(members[n]) then
                table.remove(members, n)
            end
        end
    end)
end

function plankton1h_levelscript()
    runTimetable(7, {
        { kind = "penguin_plankton1a", call = "penguin", lane = "low", speed = 340 },
        { kind = "penguin_plankton1a", call = "penguin", lane = "high", speed = 340 },
    })
end

function plankton1i_levelscript()
    runTimetable(7, {
        { kind = "walrus_plankton1a", call = "walrus", lane = "falling", speed = 320 },
        { kind = "polarbear_plankton1a", call = "bear", lane = "rising", speed = 320 },
    })
end

function plankton1j_levelscript()
    runTimetable(5.5, {
        { kind = "narwhal_plankton1a", call = "beluga", lane = "west", speed = 330 },
        { kind = "helicopter_plankton1a", call = "buzz", lane = "airway", speed = 380, spread = 20 },
        { kind = "narwhal_plankton1a", call = "beluga", lane = "east", speed = 330 },
    })
end

-- Holds the rigs upright above their pipes, whoever nudges them.
function plankton1m_levelscript()
    activateScript("helpStrandedPlayers")
    local homes = {}
    for n = 1, 4 do
        homes["rig" .. n] = (getEntityPos("rig" .. n))
    end
    duringSubLevel(function()
        for rig, home in pairs(homes) do
            if entityIsAlive(rig) then
                local _, sink = getEntityVel(rig)
                setEntityVel(rig, 6 * (home - getEntityPos(rig)), sink)
                setEntityAngle(rig, 0)
            end
        end
    end)
end

-- On the hardest difficulty a friend would swallow even someone larger, so a player who has outgrown it
-- gets in first, whichever way it faces.
local function swallowFirst(friend)
    if not entityIsAlive(friend) then
        return
    end
    local x, y = getEntityPos(friend)
    for player, name in ipairs(playerNames()) do
        local reach = 20 + (getEntityWidth(name) + getEntityWidth(friend)) / 2
        if getPlayerArea(player - 1) > getEntityArea(friend)
            and distanceBetweenPoints(x, y, getEntityPos(name)) < reach then
            eatEntity(name, friend)
            return
        end
    end
end

-- Lets a ship fall onto a free berth, if there is one, so that none lies in another.
local function dropShip(kind, berths)
    local free = {}
    for _, berth in ipairs(berths) do
        if not entityIsAlive(berth.ship) then table.insert(free, berth) end
    end
    if #free == 0 then return end

    local berth = free[math.floor(randomInt(1, #free + 1))]
    local area = math.min(getPlayerArea() * randomDouble(0.5, 0.9), 7000)
    berth.ship = createEntity(kind, berth.x, randomDouble(-1000, -700), 0, 0, 0, area, 0, 0, 0)
end

-- The friends take turns to hiccup. That stops the one for a while, and it rains ships, the right way up.
function plankton1o_levelscript()
    activateScript("helpStrandedPlayers")
    local period = 3
    local ships = { "oiltanker_plankton1a", "cruise_lab1", "aircraftcarrier_lab1" }
    local friends = { { name = "marmalade", sound = "goohurt2" }, { name = "hopscotch", sound = "dolphinhurt" } }
    local berths = {}
    for n = 1, 13 do -- the level's own tankers lie at every other one
        berths[n] = { x = 320 * (n - 7), ship = n % 2 == 0 and "tanker" .. n // 2 or "" }
    end
    local hiccups = 0
    duringSubLevel(function()
        holdShips(berths)
        if isLevelEffectDeadly() then
            for _, friend in ipairs(friends) do swallowFirst(friend.name) end
        end
        if getSubLevelTime() < (hiccups + 1) * period then
            local shake = 40 * math.sin(12 * getSubLevelTime())
            setEntityVel(friends[hiccups % 2 + 1].name, 0, shake)
            -- Where a bite is the end, the other one's chase is short.
            if isLevelEffectDeadly() and getSubLevelTime() % period > 0.4 then
                setEntityVel(friends[(hiccups + 1) % 2 + 1].name, 0, shake)
            end
            return
        end
        hiccups = hiccups + 1
        local friend = friends[hiccups % 2 + 1]
        -- There is no more rain than Crumb needs to outgrow them.
        if entityIsAlive(friend.name) and getPlayerArea() < 16000 then
            playSound(friend.sound, 0.8)
            for _, ship in ipairs(ships) do
                dropShip(ship, berths)
            end
        end
    end)
end

-- There are no bubbles inside the rock, nor beyond it.
function plankton1p_levelscript()
    setDrawAirParticles(false)
end

local function canSwallow(prey)
    for player = 0, getNumPlayers() - 1 do
        if getPlayerArea(player) > getEntityArea(prey) then
            return true
        end
    end
    return false
end

-- Crumb bursts out under the world. The Moon strolls round him, and hurries once he is large enough.
function plankton1q_levelscript()
    local middleX, middleY, wide, high = 0, 2200, 1350, 950
    local angle = 0
    playSound("explosion", 1)
    wait(0.35) -- until the light of the leap has faded
    createEarthExplosion(middleX, middleY)

    duringSubLevel(function()
        if not entityIsAlive("moon") then
            return
        end
        -- She begins in view, and spirals out to her round.
        local reach = math.min(0.22 + (getSubLevelTime() / 10) ^ 2, 1)
        angle = angle + (canSwallow("moon") and 0.42 or 0.14) * getDeltaT()
        local x, y = getEntityPos("moon")
        setEntityVel("moon", 2 * (middleX + reach * wide * math.cos(angle) - x),
            2 * (middleY - reach * high * math.sin(angle) - y))
        setEntityAngle("moon", 8 * math.sin(2 * getSubLevelTime()))
    end)
end
