function treasure1_multilevelscript()
    wait(0.5)
    showTip("treasure1title", "treasure1tip")
end

function treasure1b_levelscript()
    local rooms = {}
    for _, floor in ipairs({ 1060, 1680, 2300 }) do
        table.insert(rooms, { -2000, floor - 610, -370, floor, -320, floor - 90 })
        table.insert(rooms, { 370, floor - 610, 2000, floor, 320, floor - 90 })
    end
    findGoal = findFoodThroughDoors(rooms)
end
