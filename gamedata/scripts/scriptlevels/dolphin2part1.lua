function dolphin2part1_multilevelscript()
    waitForSubLevel("dolphin2b")
    wait(1.5)
    showTip("sandbartitle", "sandbartip")
end

function dolphin2b_levelscript()
    removeFrom(hardest, "deepshark1")
    helpStrandedPlayers()
end

-- Returns where one of the gulls flies that were there at the start, or nil without any. They take turns, so that
-- hardly any mackerel falls on another and keeps it under water.
local function findGull(step)
    local gulls = 5
    local turn = getSubLevelTime() // 2.5
    for n = turn, turn + gulls - 1 do
        local gull = string.format("gull%d%d", step, n % gulls + 1)
        if entityIsAlive(gull) then return getEntityPos(gull) end
    end
end

-- Lets the mackerel fall from the gulls of the two lowest steps, and from above the picture once those are gone.
function dolphin2a_levelscript()
    activateScript("helpStrandedPlayers")
    while getCurrentLevelName() == "dolphin2a" do
        for step = 1, 2 do
            local x, y = findGull(step)
            if x then
                setEntityPos("catch" .. step, x, y + 20)
            else
                setEntityPos("catch" .. step, -2700 + 1200 * step, -820)
            end
        end
        coroutine.yield()
    end
end
