local firstSpout, spoutsApart, spoutTop = -1680, 560, -150
local refillTime = 1.5

-- What is juggled between each two spouts, from left to right.
local bays = {
    { "killerwhale_flying3", 8000 }, { "beluga_flying3", 3800 }, { "sealion_flying3", 1100 },
    { "sealion_flying3", 1600 }, { "beluga_flying3", 2600 }, { "killerwhale_flying3", 5600 },
}

-- Like a juggler's balls, an animal flies one way in a high arc and comes back in a low one.
local throws = { { seconds = 2.4, height = 300, way = 1 }, { seconds = 1.5, height = 70, way = -1 } }

-- Carries the animal along one throw. Returns false as soon as it has been eaten.
local function toss(animal, fromX, throw)
    local began = getLevelTime()
    local part = 0
    while part < 1 and entityIsAlive(animal) do
        setEntityPos(animal, fromX + throw.way * spoutsApart * part,
                     spoutTop - 4 * throw.height * part * (1 - part))
        setEntityVel(animal, throw.way * spoutsApart / throw.seconds,
                     4 * throw.height * (2 * part - 1) / throw.seconds)
        coroutine.yield()
        part = (getLevelTime() - began) / throw.seconds
    end
    return entityIsAlive(animal)
end

-- Keeps one animal of the bay in the air; after it has been eaten, its spout brings up another.
function flying3_juggle(bay, delay)
    local kind, area = table.unpack(bays[bay])
    local left = firstSpout + (bay - 1) * spoutsApart
    wait(delay)
    while true do
        local animal = createEntity(kind, left, spoutTop, 90, 0, 0, area, randomDouble(-260, -140), 0)
        while toss(animal, left, throws[1]) and toss(animal, left + spoutsApart, throws[2]) do end
        wait(refillTime)
    end
end

local function liftInSpouts(player)
    local reach, lift = 55, 1400
    local x, y = getEntityPos(player)
    local spout = math.floor((x - firstSpout) / spoutsApart + 0.5)
    if spout >= 0 and spout <= #bays and math.abs(x - firstSpout - spout * spoutsApart) < reach
        and y > spoutTop and y < 60 then
        setEntityVel(player, getEntityVel(player), -lift)
    end
end

function flying3_multilevelscript()
    setAllowAirControl(true)
    addScriptedEntityEmitting("spouts", 1100)
    showTip("flying3title", "flying3tip")
    local round = throws[1].seconds + throws[2].seconds
    for bay = 1, #bays do
        local isCrowded = bays[bay][1] ~= "killerwhale_flying3" or getDifficulty() < hard
        local animals = isCrowded and 4 or 2
        for place = 0, animals - 1 do
            activateScriptMessage("flying3_juggle", bay, place * round / animals)
        end
    end
    while true do
        for _, player in ipairs(playerNames()) do liftInSpouts(player) end
        coroutine.yield()
    end
end
