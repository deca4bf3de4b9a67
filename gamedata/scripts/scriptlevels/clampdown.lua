-- The three levels with oysters that pinch. Those are named oyster1, oyster2 and so on, counting on
-- through the sub-levels. Some numbers are left out.

local oysterPeriod = 3.3 -- seconds

-- For each oyster of the sub-level, where it is in its animation: the lid rises from 0.12 to 0.4,
-- and falls from 0.92 to 1, by 42 degrees.
oysterPhases = {}

-- Whether the oyster of that name has pinched anybody.
local hasPinched = {}

-- Returns the point seen from the middle of the seam between the two shells, in widths of the oyster: how far it is
-- towards their open end, and how high above the seam.
local function getPlaceInOyster(oyster, pointX, pointY)
    local width = getEntityWidth(oyster)
    local x, y = getEntityPos(oyster)
    local along, down = rotatePoint(pointX - x, pointY - y, -getEntityAngle(oyster))
    return along / width, 0.19 - down / width
end

-- Whether the point is where the two shells are when they are shut.
local function isInShutShells(oyster, x, y)
    local along, height = getPlaceInOyster(oyster, x, y)
    return math.abs(along) < 0.45 and math.abs(height) < 0.25
end

-- Whether the point is below the lid, which turns about the hinge at the closed end and is open by so many degrees.
local function isInMouth(oyster, lidAngle, x, y)
    local along, height = getPlaceInOyster(oyster, x, y)
    local fromHinge = along + 0.43
    return fromHinge > 0.1 and fromHinge < 0.87 and height > -0.1 and height < fromHinge * math.tan(math.rad(lidAngle))
end

local function getNosePos(player)
    local x, y = getEntityPos(player)
    local noseX, noseY = rotatePoint(0.5 * getEntityWidth(player), 0, getEntityAngle(player))
    return x + noseX, y + noseY
end

local function throwOut(oyster, player)
    local speed = 500
    local x, y = getEntityPos(oyster)
    local px, py = getEntityPos(player)
    local distance = math.max(distanceBetweenPoints(x, y, px, py), 1)
    setEntityVel(player, (px - x) / distance * speed, (py - y) / distance * speed)
end

-- The falling lid pinches every smaller player whose nose or middle is in the mouth, and throws him out.
local function pinchPlayers(oyster, lidAngle)
    for _, player in ipairs(playerNames()) do
        if getEntityArea(player) < getEntityArea(oyster)
            and (isInMouth(oyster, lidAngle, getNosePos(player))
                or isInMouth(oyster, lidAngle, getEntityPos(player))) then
            damageEntity(oyster, player)
            hasPinched[oyster] = true
            throwOut(oyster, player)
        end
    end
end

-- The pearl in a shut shell could be eaten through the lid, so this turns noses away, which doesn't hurt.
local function guardPearl(oyster, isShut)
    if not isShut then return end
    for _, player in ipairs(playerNames()) do
        if isInShutShells(oyster, getNosePos(player)) then throwOut(oyster, player) end
    end
end

-- Opens and shuts the oysters until the sub-level ends, out of step with each other. tend(oyster, isShut) runs for each
-- in every update. If isEmpty is given, one for which isEmpty(n) holds stays open the next time.
local function runOysters(first, last, tend, isEmpty)
    local subLevel = getCurrentLevelName()
    while getCurrentLevelName() == subLevel do
        for n = first, last do
            local oyster = "oyster" .. n
            local phase = (getSubLevelTime() - n * 1.3) / oysterPeriod % 1
            local before = oysterPhases[n] or 0
            if isEmpty and isEmpty(n) and before > 0.4 and before < 0.9 then phase = before end
            oysterPhases[n] = phase
            if entityIsAlive(oyster) then
                setAnim(oyster, "idle", 1 / oysterPeriod, phase, true)
                if phase > 0.95 then pinchPlayers(oyster, 42 * (1 - phase) / (1 - 0.92)) end
                tend(oyster, phase < 0.16)
            end
        end
        coroutine.yield()
    end
end

function clampdown1_multilevelscript()
    wait(0.5)
    showTip("clampdown1title", "clampdown1tip")
end

-- An oyster that has lost its pearl gapes, so that nobody waits for it. On the two easiest difficulties one
-- that has pinched a player gapes too, and he gets its pearl after all.
function clampdown1a_levelscript()
    hasPinched = {}
    runOysters(1, 15, guardPearl, function(n)
        return not entityIsAlive("pearl" .. n) or getDifficulty() < 2 and hasPinched["oyster" .. n]
    end)
end

-- The names of the treasure that is falling or lying about, the oldest first.
fallenTreasure = {}

-- Whether any of it is in somebody's picture.
local function isSeen(piece)
    local x, y = getEntityPos(piece)
    local reach = getEntityWidth(piece)
    for player = 0, getNumPlayers() - 1 do
        local left, top, right, bottom = getViewExtents(player)
        if x > left - reach and x < right + reach and y > top - reach and y < bottom + reach then return true end
    end
    return false
end

-- Removes what nobody sees, except for the newest few pieces, so that the floor does not fill up.
local function clearTreasure(mostPieces)
    for n = #fallenTreasure, 1, -1 do
        if not entityIsAlive(fallenTreasure[n]) then table.remove(fallenTreasure, n) end
    end
    for n = #fallenTreasure - mostPieces, 1, -1 do
        if not isSeen(fallenTreasure[n]) then removeEntity(table.remove(fallenTreasure, n)) end
    end
end

local function dropPiece(player, leak, definition)
    local inFrontOfOysters = 1010
    local x, y = getDefinedAreaPoint("leak" .. leak)
    local area = getPlayerArea(player) * randomDouble(0.45, 0.85)
    table.insert(fallenTreasure, createEntity(definition, x, y, randomDouble(-30, 30), 0, 0, area,
        randomDouble(-120, 120), inFrontOfOysters, 0))
end

-- Drops treasure from one leak after the other, back and forth, until the sub-level ends. Each player
-- gets a stream that follows his size. It stops while he rests before a heap of food.
local function dropTreasure(leaks, seconds, definitions)
    local mostPieces = 7 * getNumPlayers()
    local subLevel = getCurrentLevelName()
    local count = 0
    fallenTreasure = {}
    addScriptedEntityEmitting("treasure", 1000)
    while getCurrentLevelName() == subLevel do
        clearTreasure(mostPieces)
        for player = 0, getNumPlayers() - 1 do
            local fromEnd = math.abs(count % (2 * leaks - 2) - (leaks - 1))
            if #fallenTreasure < 3 * mostPieces or countFood(player, 600) == 0 then
                dropPiece(player, player == 0 and leaks - fromEnd or 1 + fromEnd, definitions[count % #definitions + 1])
            end
        end
        count = count + 1
        wait(seconds)
    end
end

-- Treasure that falls into an open oyster comes to rest on its flesh. A shut one eats what lies in it or in front.
local function catchTreasure(oyster, isShut)
    local onFlesh, grip = 0.1, 2000
    for _, piece in ipairs(fallenTreasure) do
        if entityIsAlive(piece) and isInShutShells(oyster, getEntityPos(piece)) then
            local _, height = getPlaceInOyster(oyster, getEntityPos(piece))
            if isShut then
                eatEntity(oyster, piece)
            elseif height > 0 and height < onFlesh then
                setEntityVel(piece, 0, grip * (height - onFlesh)) -- holds it against its weight
            end
        end
    end
end

function clampdown2a_treasure()
    dropTreasure(7, 1.1, { "humanskull_physic_grownorm", "goldbar_physic", "goldbar_physic" })
end

function clampdown2a_levelscript()
    activateScript("clampdown2a_treasure")
    runOysters(1, 7, catchTreasure)
end

function clampdown2_multilevelscript()
    wait(0.5)
    showTip("clampdown2title", "clampdown2tip")
end

function clampdown2b_treasure()
    local chest = "treasurechest_open_physic"
    dropTreasure(5, 1.3, { chest, chest, chest, chest, "humanskull_physic" })
end

function clampdown2b_levelscript()
    activateScript("clampdown2b_treasure")
    runOysters(8, 15, catchTreasure)
end

-- Opens and shuts the pairs of oysters that bar a tunnel, until the sub-level ends. They open one after the other, in a
-- wave that is as fast as a player. An open one snaps at whoever swims into it, and stays shut until the next time, so
-- that he gets through after all.
local function runGates(first, last)
    local secondsShut, secondsOpen, secondsApart = 1.7, 2.3, 1
    local ajar, falling = 0.3, 0.95 -- the lid is equally high at both, and doesn't reach that of the facing oyster
    local subLevel = getCurrentLevelName()
    hasPinched = {}
    while getCurrentLevelName() == subLevel do
        for n = first, last do
            local oyster = "oyster" .. n
            local time = (getSubLevelTime() - (n - first) // 2 * secondsApart) % (secondsShut + secondsOpen)
            if time < secondsShut then hasPinched[oyster] = nil end
            local phase = hasPinched[oyster] and 0 or math.max(time - secondsShut, 0) / secondsOpen
            oysterPhases[n] = phase
            if entityIsAlive(oyster) then
                setAnim(oyster, "idle", 0, phase > ajar and phase < falling and ajar or phase, true)
                if phase > 0.33 and phase < 0.92 then pinchPlayers(oyster, 42) end -- also between the two lids
            end
        end
        coroutine.yield()
    end
end

function clampdown3_multilevelscript()
    wait(0.5)
    showTip("clampdown3title", "clampdown3tip")
end

function clampdown3a_levelscript()
    runGates(1, 12)
end

function clampdown3b_levelscript()
    runGates(13, 36)
end
