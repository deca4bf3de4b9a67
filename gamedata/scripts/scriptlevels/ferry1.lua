-- Keeps the ferry just ahead of the leading player until the sub-level ends. It waits for whoever
-- turns back or is aboard, and stops at its berth.
local function leadTheWay(berth)
    activateScript("helpStrandedPlayers")
    local lead, topSpeed = 60, 400
    local subLevel = getCurrentLevelName()
    local ferry = subLevel -- each sub-level has its own, which bears its name
    while getCurrentLevelName() == subLevel do
        local goal = getEntityPos(ferry)
        for _, player in ipairs(playerNames()) do
            if isEntityUnderwater(player) then
                goal = math.max(goal, getEntityPos(player) + lead + getEntityWidth(ferry) / 2)
            end
        end
        sailTowards(ferry, math.min(goal, berth), topSpeed)
        coroutine.yield()
    end
end

function ferry1_multilevelscript()
    setAllowAirControl(true) -- lets a player wriggle off a deck
    wait(0.5)
    showTip("ferry1title", "ferry1tip")
end

function ferry1a_levelscript() leadTheWay(4600) end
function ferry1b_levelscript() leadTheWay(4600) end
function ferry1c_levelscript() leadTheWay(4600) end
function ferry1d_levelscript() leadTheWay(4200) end
