-- It stays in the water below the weir, inside the leap of the smallest salmon that could bite it.
hints.salmon1a = {
    steer = function(player)
        local reach = 2400
        for _, leap in ipairs({ { 16000, 1250 }, { 8700, 1010 }, { 4700, 790 }, { 2550, 590 } }) do
            if getPlayerArea(player) < leap[1] then reach = leap[2] end
        end
        local x, y = getEntityPos("player_" .. math.floor(player))
        if x < 0 and (y < 110 or y > 320 or x < 70 - reach) then return -330, 210 end
    end,
}
