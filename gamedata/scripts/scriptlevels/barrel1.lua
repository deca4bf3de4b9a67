-- The stands are flat, so a player who comes to rest on one is helped off it.
function barrel1a_levelscript()
    helpStrandedPlayers()
end
