-- It shakes the tallest palm whose coconuts it can eat, as soon as it has eaten all of those.
hints.coconut1a = {
    prefer = { "coconut_1" },
    steer = function(player)
        local tallest
        for _, palm in ipairs(coconutPalms) do
            if palm.area < getPlayerArea(player) then tallest = palm end
        end
        if not tallest then return end

        for _, coconut in pairs(tallest.shed) do
            if entityIsAlive(coconut) then return end
        end
        local x, y = getPalmCrown(tallest)
        local offset = getEntityPos("player_" .. player) - x
        if math.abs(offset) > 800 then return x + (offset > 0 and 500 or -500), 200 end
        return x, y
    end,
}
