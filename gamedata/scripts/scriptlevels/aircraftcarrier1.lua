function aircraftcarrier1_multilevelscript()
    wait(0.5)
    showTip("aircraftcarrier1title", "aircraftcarrier1tip")
end

-- On the two hardest difficulties most submarines have no torpedoes left, since one hit undoes many meals.
function aircraftcarrier1a_levelscript()
    removeFrom(hard, "westernsub1", "westernsub2", "easternsub1", "easternsub2", "escort2", "escort3",
        "westernrelief", "easternrelief")
    removeBelow(hard, "spentsub1", "spentsub2")
    helpStrandedPlayers()
end

function aircraftcarrier1b_levelscript()
    removeFrom(hard, "shelfsub1", "shelfsub2", "basinsub1", "basinsub2", "basinsub3", "basinsub4", "fleet2", "fleet3",
        "relief1", "relief2")
    removeBelow(hard, "emptysub1", "emptysub2")
    helpStrandedPlayers()
end
