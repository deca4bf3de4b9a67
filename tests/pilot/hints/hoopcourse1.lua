-- Straight to a hoop under water. One in the air is taken in a slanting leap, which clears its lower spike.
local leaping = {}

hints.hoopcourse1a = {
    dare = { "jump_hoop_base" },
    steer = function(player)
        local number = 1
        while number < 12 and not entityIsAlive("rim" .. number) do number = number + 1 end
        local hoopX, hoopY = getEntityPos("hoop" .. number)
        if hoopY > 0 then return hoopX, hoopY end

        local x, y = getEntityPos("player_" .. math.floor(player))
        local runUpX, runUpY = hoopX - 520, 250
        if distanceBetweenPoints(x, y, runUpX, runUpY) < 70 then leaping[player] = number end
        if x > hoopX - 150 and y > 0 then leaping[player] = nil end
        if leaping[player] == number then return x + 190, y - 280, true end
        return runUpX, runUpY
    end,
}
