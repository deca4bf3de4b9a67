-- On the hardest difficulty a torpedo costs more than a ship is worth, so the pilot lives on aircraft.
if isLevelEffectDeadly() then
    local armed = {
        "nuclearsubmarine_aircraftcarrier1", "destroyer_aircraftcarrier1", "aircraftcarrier_aircraftcarrier1",
    }
    hints.aircraftcarrier1b = { ignore = armed }
    hints.aircraftcarrier1a = {
        ignore = armed,
        -- It turns back before it comes within range of a squadron.
        steer = function(player)
            local x = getEntityPos("player_" .. math.floor(player))
            if math.abs(x) > 900 then return 0, 150 end
        end,
    }
end
