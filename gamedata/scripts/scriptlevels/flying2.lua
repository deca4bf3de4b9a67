local firstBounce, gainPerCatch, highestBounce = 1350, 100, 1750 -- pixels a second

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
            setEntityVel(name, getEntityVel(name) / 2, -bounce)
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
