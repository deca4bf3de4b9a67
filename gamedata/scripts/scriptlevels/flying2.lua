local firstBounce, gainPerCatch, highestBounce = 1350, 100, 1750 -- pixels a second
local gravity, headroom = 3500, 130

-- The sizes of the aircraft, and the y of their lower lane.
local airways = { { 3000, -650 }, { 4700, -950 }, { 7500, -1270 } }

-- The speed that takes a player from y to just below the first aircraft that would hurt her.
local function safeBounce(area, y)
    for _, airway in ipairs(airways) do
        if area <= airway[1] then return math.sqrt(2 * gravity * math.max(y - airway[2] - headroom, 20)) end
    end
    return math.huge
end

-- Throws the player upwards whenever it grows in the air, harder with every catch since the water.
function flying2_bounce(player)
    local name = ("player_%d"):format(player)
    local area, bounce = getPlayerArea(player), firstBounce
    while true do
        coroutine.yield()
        local before = area
        area = getPlayerArea(player)
        if isEntityUnderwater(name) then
            bounce = firstBounce
        elseif area > before then
            local _, y = getEntityPos(name)
            setEntityVel(name, getEntityVel(name) / 2, -math.min(bounce, safeBounce(area, y)))
            bounce = math.min(bounce + gainPerCatch, highestBounce)
        end
    end
end

function flying2_multilevelscript()
    setAllowAirControl(true)
    for player = 0, getNumPlayers() - 1 do
        activateScriptMessage("flying2_bounce", player)
    end
    wait(0.5)
    showTip("flying2title", "flying2tip")
end
