-- The palms of coconut1a, each with the area of its coconuts and the names of those it has shed.
coconutPalms = {}

function getPalmCrown(palm)
    local x, y = getEntityPos(palm.name)
    return x, y - 0.28 * getEntityWidth(palm.name)
end

local function isPalmShaken(palm)
    local x, y = getPalmCrown(palm)
    for player = 0, getNumPlayers() - 1 do
        if distanceBetweenPoints(x, y, getEntityPos("player_" .. player)) < 0.5 * getEntityWidth(palm.name) then
            return true
        end
    end
    return false
end

-- A palm has four coconuts, and only those that have been eaten grow again.
local function shedCoconuts(palm)
    local x, y = getPalmCrown(palm)
    for n, throw in ipairs({ -560, -300, 300, 560 }) do
        if not (palm.shed[n] and entityIsAlive(palm.shed[n])) then
            local width = 1.1 * math.sqrt(palm.area)
            palm.shed[n] = createEntity("coconut_1", x + throw / 5, y, 0, throw / width, -350 / width,
                palm.area, throw, 0)
        end
    end
    playSound("tree", 0.6)
end

function coconut1a_levelscript()
    local ripeningTime = 2
    findGoal = findFoodOverCrests({ 600, 1800, 3000, 4200, 5400 })
    for n, area in ipairs({ 1400, 2400, 3500, 5000, 7000 }) do
        coconutPalms[n] = { name = "palm" .. n, area = area, shed = {}, ripeAt = 0 }
    end
    addScriptedEntityEmitting("coconuts", coconutPalms[1].area)

    while true do
        coroutine.yield()
        for _, palm in ipairs(coconutPalms) do
            if getLevelTime() >= palm.ripeAt and isPalmShaken(palm) then
                palm.ripeAt = getLevelTime() + ripeningTime
                shedCoconuts(palm)
            end
        end
    end
end

-- An arrow draws the first leap until a palm has been shaken.
function coconut1_multilevelscript()
    wait(0.5)
    showTip("coconut1title", "coconut1tip")
    createTutArrow("leap", "leap")
    waitUntil(function() return countNumEntity("coconut_1") > 0 end)
    removeTutArrow("leap")
end
