function attackhelicopter1_multilevelscript()
    wait(0.5)
    showTip("attackhelicopter1title", "attackhelicopter1tip")
end

function attackhelicopter1a_levelscript()
    removeFrom(hard, "gunship12", "gunship22", "gunship32", "gunship42")
    removeFrom(hardest, "gunship11", "relief1", "relief2")
    helpStrandedPlayers()
end
