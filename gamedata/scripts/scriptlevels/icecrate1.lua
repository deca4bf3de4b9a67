-- After a while the cargo slips off the floes by itself, one crate after the other, and floats where
-- everybody can reach it.
function icecrate1_slip()
    local slipsAfter, apart, speed, patience = 50, 1.5, 170, 6
    wait(slipsAfter)
    for _, floe in ipairs({ "first", "second", "third", "fourth" }) do
        for number = 1, 4 do
            local crate, started = floe .. number, getLevelTime()
            while entityIsAlive(crate) and not isEntityUnderwater(crate) and getLevelTime() < started + patience do
                local _, vy = getEntityVel(crate)
                setEntityVel(crate, speed, vy)
                coroutine.yield()
            end
            wait(apart)
        end
    end
end

-- An arrow draws the leap onto the first floe until one of its crates is eaten or has slipped off.
function icecrate1_multilevelscript()
    wait(0.5)
    showBoostTip("icecrate1title", "icecrate1tip")
    activateScript("icecrate1_slip")
    createTutArrow("leap", "leap")
    waitUntil(function()
        for number = 1, 4 do
            local crate = "first" .. number
            if not entityIsAlive(crate) or isEntityUnderwater(crate) then return true end
        end
        return false
    end)
    removeTutArrow("leap")
end
