function dolphin2d_levelscript()
    findGoal = findFoodOverCrests({ -350, 950, 2220, 3500 })
    helpStrandedPlayers()
end
