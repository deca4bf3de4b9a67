-- A lifeguard is out of reach while his tower stands.
hints.lifeguard1b = {
    ignore = { "biologist_lifeguard1" },
    prefer = { "lifeguardtower_collide" },
    steer = function()
        for n = 1, 3 do
            if entityIsAlive("lifeguard" .. n) and not entityIsAlive("tower" .. n) then
                return getEntityPos("lifeguard" .. n)
            end
        end
    end,
}
