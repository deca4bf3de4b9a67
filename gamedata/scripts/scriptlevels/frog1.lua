function frog1_multilevelscript()
    wait(0.5)
    showTip("frog1title", "frog1tip")
end

function frog1a_levelscript()
    removeFrom(hard, "elder2")
    helpStrandedPlayers()
end
