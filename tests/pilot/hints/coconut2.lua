-- It keeps to the last log whose coconuts it can eat, and steers away from that log's mouth.
hints.coconut2a = {
    steer = function(player)
        local log = 0
        for n, area in ipairs({ 2600, 4000, 6000 }) do
            if getPlayerArea(player) > 1.15 * area then log = 1200 * n end
        end

        local name = "player_" .. math.floor(player)
        local x, y = getEntityPos(name)
        local _, vy = getEntityVel(name)
        local aside = (x + 600) % 1200 - 600
        local away = aside < 0 and -250 or 250
        if y < 0 and vy > 0 and y > -260 and math.abs(aside) < 200 then return x + away, y, true end
        if y >= 0 and y < 260 and math.abs(aside) < 170 then return x + away, y + 120, true end
        if math.abs(x - log) > 600 then return log, 400 end
    end,
}
