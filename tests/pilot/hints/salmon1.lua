-- It keeps inside the leap of the smallest salmon that could bite it.
hints.salmon1a = {
    steer = function(player)
        local reach = 2400
        for _, leap in ipairs({ { 17600, 1250 }, { 9600, 1010 }, { 5200, 790 }, { 2800, 590 } }) do
            if getPlayerArea(player) < leap[1] then reach = leap[2] end
        end
        local x, y = getEntityPos("player_" .. math.floor(player))
        if y > 300 or math.abs(x) > reach - 90 + math.min(y, 200) * 0.3 then return x < 0 and -280 or 280, 140 end
    end,
}
