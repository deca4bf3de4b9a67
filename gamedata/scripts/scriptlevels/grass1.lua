-- Turns a seahorse upright again. It holds still, and would stay on its back after a fright.
local function rightSeahorse(name)
    local stillSpeed, turnSpeed = 20, 120 -- pixels and degrees a second
    if not entityIsAlive(name) or distanceBetweenPoints(0, 0, getEntityVel(name)) > stillSpeed then return end

    local angle, upright = getEntityAngle(name), getEntityFlipY(name) and 180 or 0
    local tilt = (angle - upright + 180) % 360 - 180
    local most = turnSpeed * getDeltaT()
    setEntityAngle(name, angle - math.max(-most, math.min(tilt, most)))
end

function grass1_multilevelscript()
    local hedges = 8
    wait(0.5)
    showTip("grass1title", "grass1tip")
    while true do
        for hedge = 1, hedges do
            for number = 1, 2 do
                rightSeahorse("seahorse" .. hedge .. number)
            end
        end
        coroutine.yield()
    end
end
