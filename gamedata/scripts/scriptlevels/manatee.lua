-- The two races against manatees.

-- On the two easiest difficulties the manatee leaves the seaweed alone until a player comes near.
local function waitForPlayers(manatee)
    local near = 600
    while getDifficulty() < 2 and distanceToPlayers(getEntityPos(manatee)) > near do
        setEntityVel(manatee, 0, 0)
        coroutine.yield()
    end
end

function manatee1_multilevelscript()
    wait(0.5)
    showTip("manatee1title", "manatee1tip")
    while true do -- also for whoever looks for weed where he has eaten it all
        waitForPlayers("manatee")
        coroutine.yield()
    end
end

function manatee2_manatee(number)
    waitForPlayers("manatee" .. math.floor(number))
end

function manatee2_multilevelscript()
    wait(0.5)
    showBoostTip("manatee2title", "manatee2tip")
    for number = 1, 3 do activateScriptMessage("manatee2_manatee", number) end
end
