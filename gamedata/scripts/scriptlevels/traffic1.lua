function traffic1_multilevelscript()
    setAllowAirControl(true) -- lets a player wriggle off a deck
    wait(0.5)
    showTip("traffic1title", "traffic1tip")
end

function traffic1a_levelscript()
    activateScript("helpStrandedPlayers")
    keepAtAnchor("destroyer1", "destroyer2")
end
