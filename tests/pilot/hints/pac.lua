-- These sharks swallow the player whole, so the pilot must turn away sooner than it does from a bite.
local function keepAway(range)
    return function(player)
        local x, y = getEntityPos("player_" .. player)
        for i = 1, 9 do
            local shark = "shark" .. i
            if entityIsAlive(shark) and getEntityArea(shark) >= getPlayerArea(player) then
                local sx, sy = getEntityPos(shark)
                local distance = distanceBetweenPoints(x, y, sx, sy)
                if distance < range then
                    return x + (x - sx) / distance * 500, math.max(y + (y - sy) / distance * 500, 80)
                end
            end
        end
    end
end

hints.pac1a = { steer = keepAway(450) }
hints.pac2a = { steer = keepAway(430) }
hints.pac2b = { steer = keepAway(430) }
