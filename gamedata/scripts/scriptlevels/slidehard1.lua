local gravity = 3500
local glideSlope = 0.2 -- like the flocks
local fullLiftSpeed, dipSpeed = 450, 330 -- pixels a second
local laneSpeeds = { 0, 350, 760 } -- at the lip, for the areas lane1 to lane3

local function laneHeightFor(speed)
    local height
    for lane, least in ipairs(laneSpeeds) do
        if speed >= least then height = select(2, getDefinedAreaPoint("lane" .. lane)) end
    end
    return height
end

-- On the ramp a player slides. At its lip he climbs to the lane that his speed has earned, and from
-- there he glides: along the flocks while he steers, and straight down when he lets go.
function slidehard1a_levelscript()
    local lipX = getDefinedAreaPoint("lane1")
    local runUp, climbsTo = {}, {}

    showBoostTip("slidehard1title", "slidehard1tip")
    runSlide(function(player)
        local x, y = getEntityPos(player)
        local vx = getEntityVel(player)
        if x < lipX then
            slideOnIce(player)
            runUp[player] = vx
            return
        end
        if runUp[player] then
            climbsTo[player], runUp[player] = laneHeightFor(runUp[player]), nil
            playSound("splashout", 1)
        end
        if climbsTo[player] and y <= climbsTo[player] then climbsTo[player] = nil end

        vx = limitSlideSpeed(player)
        local sink = glideSlope * math.abs(vx) + dipSpeed * math.max(1 - math.abs(vx) / fullLiftSpeed, 0)
        if climbsTo[player] then sink = (climbsTo[player] - y) * 5 - 150 end
        setEntityVel(player, vx, sink - gravity * getDeltaT())
    end)
end
