-- What all slides share. The setting's words mark the areas "geysertop" and "slidetop".

local topSpeed = 750 -- pixels a second, like the next
local lift = 2600
local iceFall, fastIceFall = 0.3, 0.5 -- for each pixel sideways; a little more than the ledges fall

-- The speed that brings a player over this distance: the farther, the faster.
local function haste(distance)
    return math.min(900 + 2 * math.abs(distance), 7000) * (distance < 0 and -1 or 1)
end

-- The geyser throws up fish with every player, so that no lap is in vain however empty the slide is.
local function stockGeyser(x, player)
    for number = 1, 8 do
        createEntity("fish_slideeasy2b", x, -150 - 300 * number, 90, 0, 0, 0.4 * getEntityArea(player), 0, 0, 0)
    end
end

-- Returns a function that carries the player, one update at a time, from the pool back to the top.
-- That function returns whether it has hold of the player.
local function geyserFor(player)
    local geyserX, topY = getDefinedAreaPoint("geysertop")
    local landingX = getDefinedAreaPoint("slidetop")
    local stage = "free"

    return function()
        local x, y = getEntityPos(player)
        if stage == "free" and y > 0 then
            stage = "pool"
        elseif stage == "pool" and math.abs(x - geyserX) < 60 then
            stage = "rising"
            stockGeyser(geyserX, player)
            playSound("waterspeed", 1)
        elseif stage == "rising" and y < topY then
            stage = "flying"
        elseif stage == "flying" and math.abs(x - landingX) < 60 then
            stage = "free"
            setEntityVel(player, 0, 0)
        end

        if stage == "pool" then
            setEntityVel(player, haste(geyserX - x), (30 - y) * 6)
        elseif stage == "rising" then
            setEntityPos(player, geyserX, y)
            setEntityVel(player, 0, -lift)
            setEntityAngle(player, 90) -- or a player who steers sideways would miss the fish
        elseif stage == "flying" then
            setEntityPos(player, x, topY)
            setEntityVel(player, haste(landingX - x), 0)
        end
        return stage ~= "free"
    end
end

-- The smaller of two players overtakes the other, who would otherwise eat everything before him.
local function topSpeedOf(player)
    for other = 0, getNumPlayers() - 1 do
        if getEntityArea(player) < getPlayerArea(other) then return 1.3 * topSpeed end
    end
    return topSpeed
end

-- Returns the player's velocity, after slowing him to the top speed. Steering speeds him up again in
-- every update, so the way that he has gained by that is taken back as well.
function limitSlideSpeed(player)
    local x, y = getEntityPos(player)
    local vx, vy = getEntityVel(player)
    local fastest = topSpeedOf(player)
    local allowed = math.max(-fastest, math.min(vx, fastest))
    if allowed ~= vx then setEntityPos(player, x - (vx - allowed) * getDeltaT(), y) end
    return allowed, vy
end

-- Steering in the air is so strong that a fast player would glide level, above the ledge and its food.
-- This presses him onto the ice, and harder if he is faster than the top speed, since he would fly from
-- one terrace to the next. He falls no faster than `fastestFall`, if that is given.
function slideOnIce(player, fastestFall)
    local vx, vy = limitSlideSpeed(player)
    if vy >= 0 then
        local fall = math.abs(vx) > topSpeed and fastIceFall or iceFall
        vy = math.min(math.max(vy, fall * math.abs(vx)), fastestFall or math.huge)
    end
    setEntityVel(player, vx, vy)
end

-- Returns the side to which a zigzag of ice falls at the height y: 1, to the right, on the leg that begins at `top`,
-- -1, to the left, on the next, which begins `height` below, and so on.
function sideOfLeg(y, top, height)
    local above = 170 -- how high above a leg a player already counts as being on it
    return math.max(y - top + above, 0) // height % 2 == 0 and 1 or -1
end

-- Lets the players steer on the ice and runs the geyser, until the sub-level ends. In every update it
-- calls `move` with the name of each player whom the geyser doesn't carry. Where ledges lie below each other,
-- `downhill` takes x and y and returns the side to which the ice falls there, 1 or -1, or nothing where both ways are
-- open. The arrow to food then leads along the ice instead of through it.
function runSlide(move, downhill)
    local reach = 80 -- food on the same ledge may lie this much lower than the middle of a large player
    setAllowAirControl(true)
    addScriptedEntityEmitting("geyser", 1)
    local subLevel, players, geysers, isCarried = getCurrentLevelName(), playerNames(), {}, {}
    for number, player in ipairs(players) do
        geysers[number] = geyserFor(player)
    end
    function findGoal(player) -- on ice nobody can turn back
        if isCarried[player + 1] then return end
        local x, y = getEntityPos(players[player + 1])
        local side = downhill and downhill(x, y)
        local food = { findFood(player) }
        for i = 1, #food, 2 do
            local foodX, foodY = food[i], food[i + 1]
            local isBehindIce = side and foodY - y > reach + iceFall * side * (foodX - x)
            local isInPool = foodY > 0 -- where the geyser carries the players past it
            if foodY > y and not isInPool and not isBehindIce then return foodX, foodY end
        end
        if side then return x + 2000 * side, y + 400 end -- never in view, or the arrow would go
    end

    while getCurrentLevelName() == subLevel do
        for number, player in ipairs(players) do
            if entityIsAlive(player) then
                isCarried[number] = geysers[number]()
                if not isCarried[number] then move(player) end
            end
        end
        coroutine.yield()
    end
end
