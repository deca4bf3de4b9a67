function attackhelicopter1_multilevelscript()
    wait(0.5)
    showTip("attackhelicopter1title", "attackhelicopter1tip")
end

function attackhelicopter1a_levelscript()
    removeFrom(hardest, "gunship1")
    helpStrandedPlayers()
end
