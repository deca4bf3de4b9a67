-- It gets behind a skull that is still above the hoop, and pushes it to where it will sink in.
local chosen = {}

local function isInPlay(skull)
    if not (skull and entityIsAlive(skull)) then return false end
    local _, y = getEntityPos(skull)
    return y > 30 and y < 800
end

hints.skullhoop1a = {
    dare = { "humanskull_physic_push", "jump_hoop_base" },
    steer = function(player)
        for n = 1, 5 do
            if not isInPlay(chosen[player]) then chosen[player] = "skull" .. (player == 0 and n or 6 - n) end
        end
        if not isInPlay(chosen[player]) then return 0, 200 end

        local x, y = getEntityPos(chosen[player])
        local px, py = getEntityPos("player_" .. player)
        local distance = distanceBetweenPoints(x, y, 0, 740)
        local dx, dy = -x / distance, (740 - y) / distance
        local ahead, aside = (px - x) * dx + (py - y) * dy, (px - x) * dy - (py - y) * dx
        if ahead < -30 and math.abs(aside) < 35 then return x + 40 * dx, y + 40 * dy, true end
        local detour = ahead > -30 and (aside > 0 and 100 or -100) or 0
        return x - 130 * dx + detour * dy, y - 130 * dy - detour * dx, true
    end,
}
