function aircraftcarrier1_multilevelscript()
    wait(0.5)
    showTip("aircraftcarrier1title", "aircraftcarrier1tip")
end

-- On the two hardest difficulties no more armed ships arrive, since one hit undoes many meals.
function aircraftcarrier1a_levelscript()
    removeFrom(hard, "relief1", "relief2")
    helpStrandedPlayers()
end

function aircraftcarrier1b_levelscript()
    removeFrom(hard, "relief3", "relief4")
    helpStrandedPlayers()
end
