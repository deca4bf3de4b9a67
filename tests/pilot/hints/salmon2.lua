-- At the left end, where the salmon leave the river, it would be pinned between their lanes.
hints.salmon2a = {
    steer = function(player)
        if getEntityPos("player_" .. math.floor(player)) < -1700 then return -1500, 170 end
    end,
}
