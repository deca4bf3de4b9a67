function scuba1_multilevelscript()
    wait(0.5)
    showTip("scuba1title", "scuba1tip")
end

local function canEatWreck(player)
    return entityIsAlive(player) and entityIsAlive("wreck") and wouldEat(player, "wreck")
end

local function canSomebodyEatWreck()
    for _, player in ipairs(playerNames()) do
        if canEatWreck(player) then return true end
    end
    return false
end

-- Only eating the wreck ends the level, also when the bar is full. So the arrow leads to it past all other food, and
-- whoever still leaves it alone gets a tip.
function scuba1c_levelscript()
    local patience = 8
    findGoal = function(player)
        if canEatWreck(playerNames()[player + 1]) then return getEntityPos("wreck") end
        return findFood(player)
    end
    activateScript("helpStrandedPlayers")
    repeat
        waitUntil(canSomebodyEatWreck)
        wait(patience)
    until canSomebodyEatWreck()
    showTip("scuba1title", "scuba1wrecktip")
end
