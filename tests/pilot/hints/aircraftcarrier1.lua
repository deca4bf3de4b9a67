-- On the hardest difficulty a torpedo costs more than a ship is worth, so the pilot keeps away from the
-- main fleet and lives on aircraft.
if isLevelEffectDeadly() then
    hints.aircraftcarrier1b = {
        ignore = {
            "nuclearsubmarine_aircraftcarrier1", "destroyer_aircraftcarrier1", "aircraftcarrier_aircraftcarrier1",
        },
    }
end
