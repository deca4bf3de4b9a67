local bronzeTimes = { 68, 50 } -- for one player and for two

-- Left to itself a torpedo is too fast to be seen. It gains speed in every update, so this holds it to
-- about the speed of a player.
local function throttle(torpedo)
    local slowed = 250
    local vx, vy = getEntityVel(torpedo)
    local share = slowed / math.max(distanceBetweenPoints(0, 0, vx, vy), slowed)
    setEntityVel(torpedo, vx * share, vy * share)
end

-- A player who has missed bronze is warned, and then torpedoes come, one at a time, from the farther
-- end of the basin. More submarines come only then.
function junk1a_levelscript()
    local bronzeTime = bronzeTimes[getNumPlayers()]
    delayEmitter("westrelief", bronzeTime)
    delayEmitter("eastrelief", bronzeTime)
    wait(bronzeTime)
    showTip("junk1torpedotitle", "junk1torpedotip")
    while true do
        wait(3)
        local players = playerNames()
        local one, other = getEntityPos(players[1]), getEntityPos(players[#players])
        local way = one + other > 600 and 1 or -1
        local x = way > 0 and math.min(one, other) or math.max(one, other)
        local torpedo = createEntity("torpedo_torpedo1", x - 2600 * way, 250, 90 - 90 * way, 0, 0, 900, 0, 0)
        playSound("torpedo", 1)
        while entityIsAlive(torpedo) do
            throttle(torpedo)
            coroutine.yield()
        end
        wait(5)
    end
end

function junk1_multilevelscript()
    wait(0.5)
    showTip("junk1title", "junk1tip")
end
