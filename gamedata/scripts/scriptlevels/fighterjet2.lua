function fighterjet2_multilevelscript()
    setAllowAirControl(true) -- lets a player wriggle off a deck
    addScriptedEntityEmitting("aircraft", 1200)
    wait(0.5)
    showTip("fighterjet2title", "fighterjet2tip")
end

function fighterjet2a_levelscript()
    activateScript("helpStrandedPlayers")
    keepAtAnchor("carrier1", "carrier2")
end
