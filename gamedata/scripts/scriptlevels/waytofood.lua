local function seesGoal(arrow)
    local left, top, right, bottom = getViewExtents(arrow.player)
    return arrow.x and arrow.x > left and arrow.x < right and arrow.y > top and arrow.y < bottom
end

-- Lays the arrow beside the player, towards its goal, unless its tip would lie on something that hurts him. It turns
-- steadily when another goal is nearer than the last.
local function point(arrow)
    local topTurn = 4 * getDeltaT() -- in radians
    local gap, length = 40 + getEntityWidth(arrow.creature) / 2, 220
    local x, y = getEntityPos(arrow.creature)
    local angle = math.atan(arrow.y - y, arrow.x - x)
    arrow.angle = arrow.angle or angle
    local aside = (angle - arrow.angle + math.pi) % (2 * math.pi) - math.pi
    arrow.angle = arrow.angle + math.max(-topTurn, math.min(aside, topTurn))
    local dx, dy = math.cos(arrow.angle), math.sin(arrow.angle)
    local tipX, tipY = x + (gap + length) * dx, y + (gap + length) * dy
    if isDangerousAt(arrow.player, tipX, tipY) then
        removeTutArrow(arrow.name)
    else
        pointTutArrow(arrow.name, x + gap * dx, y + gap * dy, tipX, tipY)
    end
end

-- Points out the goal to whoever hasn't seen it for a while, until the sub-level ends. The goal is what findGoal(player)
-- returns: the nearest food, unless the sub-level's own script has put another function there.
function showWayToFood()
    local patience, betweenLooks = 2.5, 0.2
    local subLevel, arrows, untilLook = getCurrentLevelName(), {}, 0
    for number, creature in ipairs(playerNames()) do
        arrows[number] = { name = "food" .. number, player = number - 1, creature = creature, alone = 0 }
    end
    while getCurrentLevelName() == subLevel do
        untilLook = untilLook - getDeltaT()
        for _, arrow in ipairs(arrows) do
            if untilLook < 0 then
                arrow.x, arrow.y = findGoal(arrow.player)
                arrow.alone = arrow.alone + betweenLooks
                if seesGoal(arrow) then arrow.alone, arrow.angle = 0, nil end
            end
            if arrow.x and arrow.alone > patience then point(arrow) else removeTutArrow(arrow.name) end
        end
        if untilLook < 0 then untilLook = betweenLooks end
        coroutine.yield()
    end
end
