local function seesGoal(arrow)
    local left, top, right, bottom = getViewExtents(arrow.player)
    return arrow.x and arrow.x > left and arrow.x < right and arrow.y > top and arrow.y < bottom
end

-- Returns how far the picture reaches from there in that direction.
local function reachOfPicture(player, x, y, dx, dy)
    local left, top, right, bottom = getViewExtents(player)
    local aside = dx > 0 and right - x or x - left
    local upOrDown = dy > 0 and bottom - y or y - top
    return math.min(aside / math.abs(dx), upOrDown / math.abs(dy))
end

-- Lays the arrow at the edge of the picture, since further in it would seem to mean whatever swims there. It turns
-- slowly: of many moving creatures, now one is the nearest and now another.
local function point(arrow)
    local length, turnRate = 220, 1.2
    local x, y = getEntityPos(arrow.creature)
    local angle = math.atan(arrow.y - y, arrow.x - x)
    arrow.angle = arrow.angle or angle
    local aside = (angle - arrow.angle + math.pi) % (2 * math.pi) - math.pi
    arrow.angle = arrow.angle + turnRate * aside * getDeltaT()

    local dx, dy = math.cos(arrow.angle), math.sin(arrow.angle)
    local tip = reachOfPicture(arrow.player, x, y, dx, dy)
    local tail = math.max(tip - length, 0)
    pointTutArrow(arrow.name, arrow.player, x + tail * dx, y + tail * dy, x + tip * dx, y + tip * dy)
end

-- Points out the goal to whoever hasn't seen it for a while, until the sub-level ends. The goal is what
-- findGoal(player) returns: the nearest food, unless the sub-level's own script has put another function there.
function showWayToFood()
    local patience, betweenLooks = 2.5, 0.5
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
            end
            if seesGoal(arrow) then arrow.alone = 0 end
            if arrow.x and arrow.alone > patience then
                point(arrow)
            else
                removeTutArrow(arrow.name)
                arrow.angle = nil
            end
        end
        if untilLook < 0 then untilLook = betweenLooks end
        coroutine.yield()
    end
end

-- Returns the nearest crest between x and the food, or nil.
function findCrest(crests, x, foodX)
    local nearest
    for _, crest in ipairs(crests) do
        local isBetween = (crest - x) * (crest - foodX) < 0
        if isBetween and (not nearest or math.abs(crest - x) < math.abs(nearest - x)) then nearest = crest end
    end
    return nearest
end

-- Returns a findGoal for pools with high ground between them, given the x of each crest. To food in another pool it
-- leads by a leap over the next crest.
function findFoodOverCrests(crests)
    return function(player)
        local x = getEntityPos(playerNames()[player + 1])
        local foodX, foodY = findFood(player)
        local nearest = foodX and findCrest(crests, x, foodX)
        if not nearest then return foodX, foodY end
        return nearest + (nearest < x and -900 or 900), -1200 -- never in view, so the arrow stays until he is over it
    end
end
