function slideeasy2_multilevelscript()
    showTip("slideeasy2title", "slideeasy2tip")
end

function slideeasy2a_levelscript()
    runSlide(slideOnIce)
end

-- The player sinks slowly here, so that there is time to steer along the line of fish.
function slideeasy2b_levelscript()
    runSlide(function(player) slideOnIce(player, 400) end)
end

-- The upper ledges of each fork fall outwards, and the lower ones inwards.
function slideeasy2c_levelscript()
    local function downhill(x, y)
        local leg = sideOfLeg(y, -5250, 500)
        if leg < 0 and math.abs(x) < 200 then return end -- past its end, above the next fork
        return leg * (x < 0 and -1 or 1)
    end
    runSlide(function(player) slideOnIce(player, 900) end, downhill)
end

-- A vent throws only players above it. It would throw those below through the ice.
local function isOnVent(player)
    local x, y = getEntityPos(player)
    for number = 1, 8 do
        local ventX, ventY = getDefinedAreaPoint("vent" .. number)
        if math.abs(x - ventX) < 30 and y < ventY and y > ventY - 130 then return true end
    end
    return false
end

-- Steering would flatten a jump, so the script keeps the player on its arc until he comes down again.
function slideeasy2d_levelscript()
    local throw, gravity, airtime = 1010, 2600, 0.8
    local thrownAt, thrownFrom = {}, {} -- the time and the height
    runSlide(function(player)
        local flown = getSubLevelTime() - (thrownAt[player] or -airtime)
        if flown < airtime then
            local vx, vy = limitSlideSpeed(player), gravity * flown - throw
            if vy < 0 then -- on the way down, this could put him into the ice
                local x = getEntityPos(player)
                setEntityPos(player, x, thrownFrom[player] + (gravity * flown / 2 - throw) * flown)
            end
            setEntityVel(player, vx, vy)
        elseif isOnVent(player) then
            thrownAt[player] = getSubLevelTime()
            thrownFrom[player] = select(2, getEntityPos(player))
            playSound("splashout", 0.7)
        else
            slideOnIce(player)
        end
    end)
end
