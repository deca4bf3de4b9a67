function crab1_multilevelscript()
    wait(0.5)
    showTip("crab1title", "crab1tip")
end

-- A leap that is too short ends on the islet.
function crab1a_levelscript()
    helpStrandedPlayers()
end

crab1b_levelscript = crab1a_levelscript
