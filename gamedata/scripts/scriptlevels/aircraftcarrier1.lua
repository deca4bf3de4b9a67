function aircraftcarrier1_multilevelscript()
    wait(0.5)
    showTip("aircraftcarrier1title", "aircraftcarrier1tip")
end

-- On the hardest difficulty most submarines have no torpedoes left, since one hit undoes many meals.
function aircraftcarrier1a_levelscript()
    removeOnHardest("westernsub1", "westernsub2", "easternsub1", "easternsub2", "escort2", "escort3",
        "westernrelief", "easternrelief")
    keepForHardest("spentsub1", "spentsub2")
    helpStrandedPlayers()
end

function aircraftcarrier1b_levelscript()
    removeOnHardest("shelfsub1", "shelfsub2", "basinsub1", "basinsub2", "basinsub3", "basinsub4", "fleet2", "fleet3",
        "relief1", "relief2")
    keepForHardest("emptysub1", "emptysub2")
    helpStrandedPlayers()
end
