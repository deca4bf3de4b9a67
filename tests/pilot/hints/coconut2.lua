local leapsUntil = {}

-- It waits under the last palm whose coconuts it can eat, and leaps straight up when one comes: well
-- clear of the log.
hints.coconut2a = {
    steer = function(player)
        local palm = 0
        for n, area in ipairs({ 2600, 4000, 6000 }) do
            if getPlayerArea(player) > 1.15 * area then palm = n end
        end
        palm = math.max(palm - math.floor(player), 0)
        if isLevelEffectDeadly() then palm = math.min(palm, 1) end -- the larger he is, the nearer are the logs

        local x, y = getEntityPos("player_" .. math.floor(player))
        local waitX, nut = 1200 * palm - 190 - 15 * palm, coconut2_newest[palm + 1] or ""
        if y < 0 then return x, y - 250, true end
        if math.abs(x - waitX) > 150 then return waitX, 330 end
        if math.abs(x - waitX) < 30 and entityIsAlive(nut) and getEntityPos(nut) < waitX - 100
            and getEntityVel(nut) > 0 then
            leapsUntil[player] = getLevelTime() + 0.2
        end
        if getLevelTime() < (leapsUntil[player] or 0) then return x, y - 250, true end
        return waitX, 90, true
    end,
}
