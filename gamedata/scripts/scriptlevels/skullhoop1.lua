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

-- A skull in the hoop is fed to the nearest player. One that has missed is thrown in again, nearer to the hoop.
function skullhoop1a_levelscript()
    local hoopX, hoopY = getEntityPos("hoop")
    local reach = 0.35 * getEntityWidth("hoop")
    local startX = {}
    for n = 1, 5 do startX["skull" .. n] = getEntityPos("skull" .. n) end
    addScriptedEntityEmitting("skulls", 1)

    while true do
        coroutine.yield()
        for n = 1, 5 do
            local skull = "skull" .. n
            if entityIsAlive(skull) then
                slowDown(skull)
                local x, y = getEntityPos(skull)
                if distanceBetweenPoints(x, y, hoopX, hoopY) < math.max(reach, 80) then
                    eatEntity(getNearestPlayer(x, y), skull)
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
