local function getNearestPlayer(x, y)
    local function distance(name) return distanceBetweenPoints(x, y, getEntityPos(name)) end
    if getNumPlayers() > 1 and distance("player_1") < distance("player_0") then return "player_1" end
    return "player_0"
end

-- Lets a skull that nobody has just nosed sink slowly, so that there is time to get behind it.
local function slowDown(skull)
    local sinking, nosed = 40, 150
    local vx, vy = getEntityVel(skull)
    if isEntityUnderwater(skull) and vy > sinking and vy < nosed then
        setEntityVel(skull, vx, vy + 0.3 * (sinking - vy))
    end
end

-- Whether the nearest player pushes the skull roughly in the direction dx, dy.
local function isNosed(skull, dx, dy)
    local slack, leastSpeed, leastCosine = 20, 150, 0.6
    local x, y = getEntityPos(skull)
    local player = getNearestPlayer(x, y)
    local vx, vy = getEntityVel(player)
    local speed = distanceBetweenPoints(0, 0, vx, vy)
    local reach = (getEntityWidth(skull) + getEntityWidth(player)) / 2 + slack
    return isEntityUnderwater(skull) and speed > leastSpeed and vx * dx + vy * dy > leastCosine * speed
        and distanceBetweenPoints(x, y, getEntityPos(player)) < reach
end

-- The skull waits in the hoop for the moment that the player needs to turn towards it, and is then eaten.
local function feed(player, skull)
    local turn, facing = 25, 45 -- degrees
    local x, y = getEntityPos(player)
    local skullX, skullY = getEntityPos(skull)
    local angle = getEntityAngle(player)
    local aside = (math.deg(math.atan(y - skullY, skullX - x)) - angle + 180) % 360 - 180
    if math.abs(aside) < facing then
        eatEntity(player, skull)
    else
        setEntityVel(skull, 0, 0)
        setEntityAngle(player, angle + math.max(-turn, math.min(aside, turn)))
    end
end

-- A round skull slips off a nose, so one that is pushed roughly towards the hoop glides straight there for a
-- moment. A skull in the hoop is fed to the nearest player. One that has missed is thrown in again, nearer to the hoop.
function skullhoop1a_levelscript()
    local hoopX, hoopY = getEntityPos("hoop")
    local reach = 0.35 * getEntityWidth("hoop")
    local glideSeconds, glideSpeed = 0.7, 160
    local startX, glidesUntil = {}, {}
    for n = 1, 5 do startX["skull" .. n] = getEntityPos("skull" .. n) end
    addScriptedEntityEmitting("skulls", 1)

    while true do
        coroutine.yield()
        for n = 1, 5 do
            local skull = "skull" .. n
            if entityIsAlive(skull) then
                slowDown(skull)
                local x, y = getEntityPos(skull)
                local distance = distanceBetweenPoints(x, y, hoopX, hoopY)
                local dx, dy = (hoopX - x) / distance, (hoopY - y) / distance
                if isNosed(skull, dx, dy) then glidesUntil[skull] = getLevelTime() + glideSeconds end
                if getLevelTime() < (glidesUntil[skull] or 0) then
                    setEntityVel(skull, glideSpeed * dx, glideSpeed * dy)
                end

                if distance < math.max(reach, 80) then
                    feed(getNearestPlayer(x, y), skull)
                elseif y > hoopY + 350 or math.abs(x) > 1200 then
                    if math.abs(startX[skull]) > 380 then startX[skull] = 0.7 * startX[skull] end
                    setEntityPos(skull, startX[skull], -150)
                    setEntityVel(skull, 0, 0)
                end
            end
        end
    end
end

function skullhoop1_multilevelscript()
    wait(0.5)
    showTip("skullhoop1title", "skullhoop1tip")
    createTutArrow("shot", "shot")
    waitUntil(function() return countNumEntity("humanskull_physic_push") < 5 end)
    removeTutArrow("shot")
end
