local firstSpout, spoutsApart, spoutTop = -1680, 560, -150

-- What is juggled between each two spouts, from left to right. Large ones of a kind are of one size, so that
-- whoever has eaten one need fear none.
local bays = {
    { "killerwhale_flying3", 5500 }, { "beluga_flying3", 2500 }, { "sealion_flying3", 1100 },
    { "sealion_flying3", 1600 }, { "beluga_flying3", 2500 }, { "killerwhale_flying3", 5500 },
}

-- Like a juggler's balls, an animal flies one way in a high arc and comes back in a low one.
local throws = { { seconds = 2.4, height = 300, way = 1 }, { seconds = 1.5, height = 70, way = -1 } }
local round = throws[1].seconds + throws[2].seconds

-- Puts the animal where it is that many seconds after it first left the bay's left spout.
local function carry(animal, left, seconds)
    local throw, fromX = throws[1], left
    seconds = seconds % round
    if seconds > throw.seconds then
        throw, fromX, seconds = throws[2], left + spoutsApart, seconds - throw.seconds
    end
    local part = seconds / throw.seconds
    setEntityPos(animal, fromX + throw.way * spoutsApart * part, spoutTop - 4 * throw.height * part * (1 - part))
    setEntityVel(animal, throw.way * spoutsApart / throw.seconds, 4 * throw.height * (2 * part - 1) / throw.seconds)
end

-- Keeps one animal of the bay in the air. After it has been eaten, the spout brings up another at its next
-- beat. At any other time the new one would fly in the same place as one of the others.
function flying3_juggle(bay, beat)
    local kind, area = table.unpack(bays[bay])
    local left = firstSpout + (bay - 1) * spoutsApart
    while true do
        wait(beat - getLevelTime())
        local animal = createEntity(kind, left, spoutTop, 90, 0, 0, area, randomDouble(-260, -140), 0)
        while entityIsAlive(animal) do
            carry(animal, left, getLevelTime() - beat)
            coroutine.yield()
        end
        beat = beat + round * math.ceil((getLevelTime() - beat) / round)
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
    local began = getLevelTime()
    for bay = 1, #bays do
        local isCrowded = bays[bay][1] ~= "killerwhale_flying3" or getDifficulty() < hard
        local animals = isCrowded and 4 or 2
        for place = 0, animals - 1 do
            activateScriptMessage("flying3_juggle", bay, began + place * round / animals)
        end
    end
    while true do
        for _, player in ipairs(playerNames()) do liftInSpouts(player) end
        coroutine.yield()
    end
end
