-- Down each ledge. They begin 750 pixels below each other, and the first falls to the right.
hints.slideeasy1a = {
    steer = function(player)
        local x, y = getEntityPos("player_" .. math.floor(player))
        local ledge = math.max(math.floor((y + 7700) / 750), 0)
        return x + (ledge % 2 == 0 and 200 or -200), y + 40, true
    end,
}
hints.slidehard2a = hints.slideeasy1a
