-- It keeps to the last log whose coconuts it can eat.
hints.coconut2a = {
    steer = function(player)
        local log = 0
        for n, area in ipairs({ 2600, 4000, 6000 }) do
            if getPlayerArea(player) > 1.15 * area then log = 1200 * n end
        end
        if math.abs(getEntityPos("player_" .. player) - log) > 600 then return log, 350 end
    end,
}
