-- The two races against manatees.

-- On the two easiest difficulties the manatee leaves the seaweed alone until a player comes near.
local function waitForPlayers(manatee)
    local near = 600
    while getDifficulty() < 2 and distanceToPlayers(getEntityPos(manatee)) > near do
        setEntityVel(manatee, 0, 0)
        coroutine.yield()
    end
end

-- Shows an arrow for as long as somebody has not come as far as x, also if he turns back.
function manatee_way(arrow, x)
    local function isSomebodyBehind()
        for _, player in ipairs(playerNames()) do
            if getEntityPos(player) < x then return true end
        end
        return false
    end
    while true do
        waitUntil(isSomebodyBehind)
        createTutArrow(arrow, arrow)
        waitUntil(function() return not isSomebodyBehind() end)
        removeTutArrow(arrow)
    end
end

function manatee1_multilevelscript()
    wait(0.5)
    showTip("manatee1title", "manatee1tip")
    activateScriptMessage("manatee_way", "off", 0)
    while true do -- also for whoever looks for weed where he has eaten it all
        waitForPlayers("manatee")
        coroutine.yield()
    end
end

function manatee2_manatee(number)
    waitForPlayers("manatee" .. math.floor(number))
end

-- The arrow to food behind a ridge first leads down, since whoever leaps from the surface lands on the ridge.
function manatee2a_levelscript()
    local runUp, runUpDepth, far = 500, 400, 20
    local hasDived = {}
    findGoal = function(player)
        local x, y = getEntityPos(playerNames()[player + 1])
        local foodX, foodY = findFood(player)
        local ridge = foodX and findCrest({ 1300, 2900 }, x, foodX)
        if not ridge then return foodX, foodY end

        if y < 0 then hasDived[player] = false end
        if y > 250 then hasDived[player] = true end
        local ahead = x < ridge and 1 or -1
        if hasDived[player] then return ridge + 300 * ahead, -1200 end
        -- So far off that it never comes into view, where the arrow would end.
        return x + far * (ridge - runUp * ahead - x), y + far * (runUpDepth - y)
    end
    helpStrandedPlayers()
end

function manatee2_multilevelscript()
    wait(0.5)
    showBoostTip("manatee2title", "manatee2tip")
    activateScriptMessage("manatee_way", "leap1", 1300)
    activateScriptMessage("manatee_way", "leap2", 2900)
    for number = 1, 3 do activateScriptMessage("manatee2_manatee", number) end
end
