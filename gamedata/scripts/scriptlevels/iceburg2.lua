function iceburg2_multilevelscript()
    wait(0.5)
    showTip("iceburg2title", "iceburg2tip")
end

-- The flare of each small platform burns until the platform is eaten.
function iceburg2d_levelscript()
    while true do
        for _, row in ipairs({ "platform", "farplatform" }) do
            for i = 1, 4 do
                local name = row .. i
                if entityIsAlive(name) then
                    local x, y = getEntityPos(name)
                    local width = getEntityWidth(name)
                    local dx, dy = rotatePoint(0.41 * width, -0.27 * width, getEntityAngle(name))
                    createFlameBurstShort(x + dx, y + dy, width / 500)
                end
            end
        end
        coroutine.yield()
    end
end
