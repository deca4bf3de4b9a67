-- These sharks swallow the player whole, so the pilot must turn away sooner than it does from a bite.

-- Returns the distance from a point to the nearest shark that is larger than the player.
local function distanceToSharks(player, x, y)
    local least = math.huge
    for i = 1, 9 do
        local shark = "shark" .. i
        if entityIsAlive(shark) and getEntityArea(shark) >= getPlayerArea(player) then
            least = math.min(least, distanceBetweenPoints(x, y, getEntityPos(shark)))
        end
    end
    return least
end

-- Within `range` of a shark it flees, by the safest way that stays in this box of open water.
local function keepAway(range, left, right, bottom)
    return function(player)
        local x, y = getEntityPos("player_" .. math.floor(player))
        if distanceToSharks(player, x, y) > range then return end

        local bestX, bestY, best = x, y, 0
        for angle = 0, 345, 15 do
            local dx, dy = rotatePoint(500, 0, angle)
            local safety = distanceToSharks(player, x + dx, y + dy)
                + 3 * distanceToSharks(player, x + dx / 3, y + dy / 3)
            if safety > best and x + dx > left and x + dx < right and y + dy > 60 and y + dy < bottom then
                bestX, bestY, best = x + dx, y + dy, safety
            end
        end
        return bestX, bestY
    end
end

hints.pac1a = { steer = keepAway(450, -2600, 2600, 1850) }
hints.pac2a = { steer = keepAway(430, -2900, 2900, 1050) }
hints.pac2b = { steer = keepAway(430, -2900, 2900, 1450) }
hints.junk1a = { steer = keepAway(300, -2900, 3500, 600) }
