-- Whoever has eaten all below half of a cap is led out from under it.
function coral1a_levelscript()
    local pockets = {}
    for _, stem in ipairs({ -1500, 0, 1500 }) do
        table.insert(pockets, { stem - 600, 500, stem, 1100, stem - 650, 350 })
        table.insert(pockets, { stem, 500, stem + 600, 1100, stem + 650, 350 })
    end
    findGoal = findFoodThroughDoors(pockets)
    helpStrandedPlayers()
end

function coral1_multilevelscript()
    wait(0.5)
    showTip("coral1title", "coral1tip")
end
