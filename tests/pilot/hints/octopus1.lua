-- On the hardest difficulty a sitting octopus swallows whoever follows a crab into its arms.
local octopuses = { { 980, 604, 5500 }, { 2420, 1143, 8500 }, { 1600, 1682, 12200 }, { 1270, 1682, 12200 } }

hints.octopus1a = {
    steer = function(player)
        if not isLevelEffectDeadly() then return end
        local x, y = getEntityPos("player_" .. math.floor(player))
        for _, octopus in ipairs(octopuses) do
            local octopusX, octopusY, area = table.unpack(octopus)
            if getPlayerArea(player) <= area and distanceBetweenPoints(x, y, octopusX, octopusY) < 230 then
                return x + (x < octopusX and -150 or 150), y - 250
            end
        end
    end,
}
