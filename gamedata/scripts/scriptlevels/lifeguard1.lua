function lifeguard1_multilevelscript()
    wait(0.5)
    showTip("lifeguard1title", "lifeguard1tip")
end

-- A lifeguard has no weight, so the script lets him down to the water once his tower is gone.
function lifeguard1b_levelscript()
    activateScript("helpStrandedPlayers")
    local fallSpeed, standingHeight = 300, -10
    while true do
        coroutine.yield()
        for n = 1, 3 do
            local lifeguard = "lifeguard" .. n
            if entityIsAlive(lifeguard) and not entityIsAlive("tower" .. n) then
                local x, y = getEntityPos(lifeguard)
                setEntityPos(lifeguard, x, math.min(y + fallSpeed * getDeltaT(), standingHeight))
            end
        end
    end
end
