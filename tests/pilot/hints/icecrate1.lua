-- The pilot's own leaps are too steep for a skid. This takes a flat run-up at the left end of the first
-- floe whose smallest crate is small enough, and so makes the player larger for the next.
local floes = { first = -2180, second = -730, third = 815, fourth = 2410 }
local leapsUntil = { [0] = 0, 0 }

local function isReady(floe, player)
    for i = 1, 4 do
        local crate = floe .. i
        if entityIsAlive(crate) then
            local x, y = getEntityPos(crate)
            local isInPlace = y < -50 and math.abs(x - floes[floe] - 400) < 500 -- some are pushed on to the next floe
            if isInPlace then return getEntityArea(crate) < getPlayerArea(player) end
        end
    end
    return false
end

hints.icecrate1a = {
    steer = function(player)
        local x, y = getEntityPos("player_" .. player)
        if getLevelTime() < leapsUntil[player] then return x + 240, y - 150, true end
        if y < 0 then return end

        for _, floe in ipairs({ "first", "second", "third", "fourth" }) do
            if isReady(floe, player) then
                local runUp = floes[floe] - 300
                if distanceBetweenPoints(x, y, runUp, 130) < 50 then
                    leapsUntil[player] = getLevelTime() + 0.7
                end
                return runUp, 130
            end
        end
    end,
}
