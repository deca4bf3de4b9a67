function aircraftcarrier1_multilevelscript()
    wait(0.5)
    showTip("aircraftcarrier1title", "aircraftcarrier1tip")
end

function aircraftcarrier1a_levelscript()
    removeOnHardest("westernsub1", "westernsub2", "easternsub1", "easternsub2", "escort2", "escort3")
    helpStrandedPlayers()
end

function aircraftcarrier1b_levelscript()
    removeOnHardest("shelfsub1", "shelfsub2", "basinsub1", "basinsub2", "basinsub3", "basinsub4", "fleet2", "fleet3")
    helpStrandedPlayers()
end
