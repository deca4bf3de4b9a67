-- A player who has missed bronze is warned, and then torpedoes come from the farther end of the basin.
function junk1a_levelscript()
    wait(75)
    showTip("junk1torpedotitle", "junk1torpedotip")
    while true do
        wait(8)
        local fromWest = getEntityPos("player_0") > 0
        createEntity("torpedo_torpedo1", fromWest and -2600 or 2600, 250, fromWest and 0 or 180, 0, 0, 900, 0, 0)
    end
end

function junk1_multilevelscript()
    wait(0.5)
    showTip("junk1title", "junk1tip")
end
