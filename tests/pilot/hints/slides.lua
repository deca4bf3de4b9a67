-- On a slide the pilot only chooses a side. `choose` gets the player's place, and returns how far to
-- the right of it the finger goes.
local function slide(choose)
    return {
        steer = function(player)
            local name = "player_" .. math.floor(player)
            local x, y = getEntityPos(name)
            return x + choose(x, y, name), y, true
        end,
    }
end

-- Returns the way down a zigzag whose first leg begins at `top` and falls to the right, and the
-- height at which the player's leg begins.
local function legAt(y, top, apart)
    local leg = math.max((y - top + 100) // apart, 0)
    return leg % 2 == 0 and 1 or -1, top + leg * apart
end

local function downhill() return 220 end

hints.slideeasy1a = slide(function(_, y) return 200 * legAt(y, -7600, 750) end)
hints.slideeasy2a = slide(downhill)
hints.slideeasy2d = slide(downhill)

-- Along the ledge, then along the wave of the dotted line.
hints.slideeasy2b = slide(function(x, y)
    local side, top = legAt(y, -8300, 2050)
    if y < top + 300 then return 220 * side end
    return 1.5 * ((600 + 230 * math.sin((y + 50 - top - 420) / 118 * 0.62)) * side - x)
end)

-- Out along the branch with the flag, and back to the middle.
hints.slideeasy2c = slide(function(x, y)
    local fork = math.max((y + 5400) // 1000, 0)
    local rich = ({ 1, -1, -1, 1, -1 })[fork + 1] or 1
    return y < -5250 + fork * 1000 + 280 and 220 * rich or math.max(-220, math.min(-x, 220))
end)

-- At full speed down the ramp, then along the flock that bends down to the next vent. It brakes above it.
hints.slidehard1a = slide(function(x, y)
    local along = x % 2000
    if x < 0 or along < 350 or along > 1600 then return 340 end
    local flock = -4290 + (x - along) * 0.25 + math.max(-430 + (along - 350) * 0.38, -200 + (along - 950) * 0.77)
    return y < flock - 25 and -40 or 340
end)

-- It waits on the side ledge while a whale is close behind.
hints.slidehard2a = slide(function(x, y, player)
    local side, top = legAt(y, -6100, 750)
    for number = 1, 8 do
        local whale = "whale" .. number
        if x * side < -950 and entityIsAlive(whale) and getEntityArea(whale) > getEntityArea(player) then
            local whaleX, whaleY = getEntityPos(whale)
            if whaleX > -2000 and whaleY > top - 480 and whaleY < top + 60 then return -1600 * side - x end
        end
    end
    return 220 * side
end)
