local whales = 8
local ledgeEnd = 1000 -- beyond this x a whale turns, and takes nobody along
local reach, earshot, backHeight = 120, 900, 105
local climbSpeed = 12.5 -- the share of the way to a whale's back that a player covers, per second

-- Returns the name of the nearest whale that the player can't eat, and its distance.
local function nearestWhale(player)
    local nearest, least = nil, math.huge
    local x, y = getEntityPos(player)
    for number = 1, whales do
        local whale = "whale" .. number
        if entityIsAlive(whale) and getEntityArea(whale) >= getEntityArea(player) then
            local distance = distanceBetweenPoints(x, y, getEntityPos(whale))
            if distance < least then nearest, least = whale, distance end
        end
    end
    return nearest, least
end

local function isOnLedge(whale)
    return entityIsAlive(whale) and math.abs((getEntityPos(whale))) < ledgeEnd
end

-- A whale that catches up with a player takes him on its back, above the food, to the end of the ledge.
function slidehard2a_levelscript()
    local carriers, heard = {}, {}

    showTip("slidehard2title", "slidehard2tip")
    runSlide(function(player)
        local whale, distance = nearestWhale(player)
        if distance < earshot and heard[player] ~= whale then
            heard[player] = whale
            playSound("bluewhale", 0.6)
        end
        if not carriers[player] and distance < reach and isOnLedge(whale) then
            carriers[player] = whale
            playSound("beachball", 1)
        end

        if carriers[player] and isOnLedge(carriers[player]) then
            local x, y = getEntityPos(player)
            local whaleX, whaleY = getEntityPos(carriers[player])
            local share = math.min(climbSpeed * getDeltaT(), 1)
            setEntityPos(player, x + share * (whaleX - x), y + share * (whaleY - backHeight - y))
            setEntityVel(player, getEntityVel(carriers[player]))
        else
            carriers[player] = nil
            slideOnIce(player)
        end
    end, function(_, y) return sideOfLeg(y, -6100, 750) end)
end
