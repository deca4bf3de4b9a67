-- It waits above the nearest pearl that it can eat, and dives while the oyster is open.
hints.clampdown1a = {
    ignore = { "pearl_base" },
    fear = { "oyster_clampdown1" },
    steer = function(player)
        local px, py = getEntityPos("player_" .. player)
        local best, nearest = nil, math.huge
        for n = 1, 15 do
            local pearl = "pearl" .. n
            if entityIsAlive(pearl) and getEntityArea(pearl) < getPlayerArea(player) then
                local distance = distanceBetweenPoints(px, py, getEntityPos(pearl))
                if distance < nearest then best, nearest = n, distance end
            end
        end

        -- First it leaves any oyster that it is in, unless the pearl is still to be had there.
        for n = 1, 15 do
            local x, y = getEntityPos("oyster" .. n)
            if n ~= best and distanceBetweenPoints(px, py, x, y) < 0.45 * getEntityWidth("oyster" .. n) + 60 then
                return px, py - 300, true
            end
        end
        if not best then return end

        local x, y = getEntityPos("pearl" .. best)
        local above = 0.5 * getEntityWidth("oyster" .. best) + 150
        local phase = oysterPhases[best] or 0
        if nearest < above + 80 and phase > 0.25 and phase < 0.68 then return x, y, true end
        return x, y - above
    end,
}

-- After the pearls on the floor, it catches the lowest treasure nearby that is still well above the oysters, or waits
-- under the hull.
local function catchAbove(depth)
    return function(player)
        if getSubLevelTime() < 4 then return end
        local px, py = getEntityPos("player_" .. player)
        for _, piece in ipairs(fallenTreasure) do
            if entityIsAlive(piece) and getEntityArea(piece) < getPlayerArea(player) then
                local x, y = getEntityPos(piece)
                local _, vy = getEntityVel(piece)
                local meeting = y + vy * distanceBetweenPoints(px, py, x, y) / 900
                if meeting < depth and math.abs(x - px) < 1000 then return x, meeting end
            end
        end
        return px, 700
    end
end

-- It hunts as usual, but waits beside any oyster that is open or about to be.
local function waitAtOysters(first, last)
    return function(player)
        local name = "player_" .. player
        local px, py = getEntityPos(name)
        local speed = getEntityVel(name)
        for n = first, last do
            local oyster, phase = "oyster" .. n, oysterPhases[n] or 0
            if phase > 0.12 and phase < 0.92 and entityIsAlive(oyster) and getEntityArea(oyster) > getPlayerArea(player) then
                local x, y = getEntityPos(oyster)
                local reach = 0.45 * getEntityWidth(oyster) + 0.5 * getEntityWidth(name) + 50
                local ahead = px + speed * 0.35
                if math.abs(py - y) < 200 and math.min(px, ahead) < x + reach and math.max(px, ahead) > x - reach then
                    return x + (px < x and -300 or 300), py, true
                end
            end
        end
    end
end

hints.clampdown2a = { fear = { "oyster_clampdown1" }, steer = catchAbove(920) }
hints.clampdown2b = { fear = { "oyster_clampdown1" }, steer = catchAbove(1120) }
hints.clampdown3a = { steer = waitAtOysters(1, 12) }
hints.clampdown3b = { steer = waitAtOysters(13, 36) }
