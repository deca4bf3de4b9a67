local vents, ventHeight = 7, 450
local gravity = 3500
local glideSlope = 0.35 -- a little steeper than the hill
local fullLiftSpeed, dipSpeed = 700, 700 -- pixels a second
local laneSpeeds = { 0, 350, 760 } -- at the lip, for the areas lane1 to lane3

local function laneHeightFor(speed)
    local height
    for lane, least in ipairs(laneSpeeds) do
        if speed >= least then height = select(2, getDefinedAreaPoint("lane" .. lane)) end
    end
    return height
end

-- Returns the height to which a vent throws whoever is there, or nothing beside the vents.
local function ventHeightAt(x, y)
    for number = 1, vents do
        local ventX, ventY = getDefinedAreaPoint("vent" .. number)
        if math.abs(x - ventX) < 40 and math.abs(y - ventY) < 170 then return ventY - ventHeight end
    end
end

-- On the ramp a player slides. At its lip he climbs as high as his speed has earned, and from there he
-- glides: far while he steers, and straight down when he lets go. On the snow, steam throws him up again.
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
        local height = ventHeightAt(x, y)
        if runUp[player] then height, runUp[player] = laneHeightFor(runUp[player]), nil end
        if height and not climbsTo[player] then
            climbsTo[player] = height
            playSound("splashout", 1)
        end
        if climbsTo[player] and y <= climbsTo[player] then climbsTo[player] = nil end

        vx = limitSlideSpeed(player)
        local sink = glideSlope * math.abs(vx) + dipSpeed * math.max(1 - math.abs(vx) / fullLiftSpeed, 0)
        if climbsTo[player] then
            sink = (climbsTo[player] - y) * 5 - 150
            vx = math.max(vx, 400) -- or who rests would fall back onto the vent
        end
        setEntityVel(player, vx, sink - gravity * getDeltaT())
    end)
end
