-- What all slides share. The setting's word "fountain" marks the area "geysertop".

local topSpeed = 700 -- pixels a second, like the next two
local suction = 900
local lift = 2600

-- Returns a function that carries the player, one update at a time, from the pool back to the top.
local function geyserFor(player)
    local riding = false

    return function()
        local x, y = getEntityPos(player)
        local geyserX, geyserY = getDefinedAreaPoint("geysertop")
        if riding and y < geyserY then
            riding = false
            setEntityPos(player, geyserX + 350, geyserY)
            setEntityVel(player, 500, -200)
        elseif riding then
            setEntityPos(player, geyserX, y)
            setEntityVel(player, 0, -lift)
        elseif y > 0 and math.abs(x - geyserX) < 60 then
            riding = true
            playSound("waterspeed", 1)
        elseif y > 0 then
            setEntityVel(player, x < geyserX and suction or -suction, (120 - y) * 4)
        end
    end
end

-- Steering in the air is so strong that a fast player would glide level, above the ledge and its food.
local function pressOntoIce(player, fall)
    local vx, vy = getEntityVel(player)
    if vy >= 0 and not isEntityUnderwater(player) then
        vx = math.max(-topSpeed, math.min(vx, topSpeed))
        setEntityVel(player, vx, math.max(vy, fall * math.abs(vx)))
    end
end

-- Lets the players steer on the ledges, and runs the geyser; it never returns. A player sinks by at
-- least `fall` pixels for each pixel sideways: a little more than the ledges do, or 0 for long flights.
function runSlide(fall)
    setAllowAirControl(true)
    local geysers = {}
    for player = 0, math.floor(getNumPlayers()) - 1 do
        geysers["player_" .. player] = geyserFor("player_" .. player)
    end

    while true do
        for player, carry in pairs(geysers) do
            if entityIsAlive(player) then
                pressOntoIce(player, fall)
                carry()
            end
        end
        coroutine.yield()
    end
end
