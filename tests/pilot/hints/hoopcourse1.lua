hints.hoopcourse1a = {
    dare = { "jump_hoop_base" },
    steer = function()
        for number = 1, 12 do
            if entityIsAlive("hoop" .. number) then return getEntityPos("hoop" .. number) end
        end
    end,
}
