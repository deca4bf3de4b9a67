local palmsApart, crownX, crownY = 1200, -380, -260 -- the crown from its log
local noticeTime, earshot = 0.6, 900

-- The size of each palm's coconuts, and the pauses between them, round and round.
local palms = {
    { area = 1500, rhythm = { 2.3 } },
    { area = 2600, rhythm = { 1.7, 2.7 } },
    { area = 4000, rhythm = { 1.7, 1.7, 2.9 } },
    { area = 6000, rhythm = { 1.8, 2.4, 1.8, 1.8, 3, 2 } },
}

-- The name of each palm's newest coconut.
coconut2_newest = {}

local function isInLogsStomach(x, y)
    for number = 1, #palms do
        local log = "log" .. number
        local logX, logY = getEntityPos(log)
        local width = getEntityWidth(log)
        if distanceBetweenPoints(x, y, logX, logY - 0.25 * width) < 0.2 * width then return true end
    end
    return false
end

-- What a script creates is no special, so this counts the coconut when a player has eaten it. What is
-- eaten shrinks to nearly nothing on its way to the eater's stomach, but stops half-way while its eater is
-- out of view; what has only left the level keeps its size.
function coconut2_count(coconut)
    local fullArea = getEntityArea(coconut)
    waitUntil(function() return not entityIsAlive(coconut) end)

    local area, x, y
    repeat
        x, y = getEntityPos(coconut)
        coroutine.yield()
        area = getEntityArea(coconut)
    until area < 0.01 * fullArea or area == fullArea
    if area < fullArea and not isInLogsStomach(x, y) then addSpecialEaten(1) end
end

local function getSmallestPlayerArea()
    local least = getPlayerArea()
    for player = 1, getNumPlayers() - 1 do least = math.min(least, getPlayerArea(player)) end
    return least
end

-- A knock announces each coconut, and an arrow draws its arc from the crown to the log, since the crown is often above
-- the picture. Every third is small enough for every player, falls short of the log and floats, for those who miss the
-- others. On the hardest difficulty it would lure them to the log.
function coconut2_toss(number)
    local palm, logX, count = palms[number], (number - 1) * palmsApart, 0
    while true do
        for _, pause in ipairs(palm.rhythm) do
            if distanceToPlayers(logX + crownX / 2, 0) < earshot then
                count = count + 1
                local fallsShort = count % 3 == 0 and not isLevelEffectDeadly()
                local arc = (fallsShort and "short" or "far") .. math.floor(number - 1)
                playSound("coconut", 1)
                createTutArrow(arc, arc)
                wait(noticeTime)
                removeTutArrow(arc)
                local area = fallsShort and math.min(palm.area, 0.7 * getSmallestPlayerArea()) or palm.area
                local coconut = createEntity("coconut_1", logX + crownX, crownY, 0, 0, 0, area, -200, 0)
                setEntityVel(coconut, fallsShort and 200 or 555, -520)
                coconut2_newest[number] = coconut
                activateScriptMessage("coconut2_count", coconut)
            else
                wait(noticeTime)
            end
            wait(pause - noticeTime)
        end
    end
end

function coconut2_multilevelscript()
    addScriptedEntityEmitting("coconuts", palms[1].area)
    coconut2_newest = {}
    wait(0.5)
    showBoostTip("coconut2title", "coconut2tip")
    for number = 1, #palms do activateScriptMessage("coconut2_toss", number) end
end
