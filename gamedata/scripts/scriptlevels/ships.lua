-- Helpers for levels whose ships must be in a certain place.

-- Moves the ship towards x, at no more than that speed. Call it in every update.
function sailTowards(ship, x, topSpeed)
    local eagerness = 3 -- speed for each pixel that is left to go
    local _, vy = getEntityVel(ship)
    local speed = (x - getEntityPos(ship)) * eagerness
    setEntityVel(ship, math.max(-topSpeed, math.min(speed, topSpeed)), vy)
end

-- Keeps each ship that is alive at its berth. Call it in every update.
function holdShips(berths)
    for _, berth in ipairs(berths) do
        if entityIsAlive(berth.ship) then sailTowards(berth.ship, berth.x, 100) end
    end
end

-- Keeps the named ships where they are now, facing the same way, though they would chase the players. It never returns.
function keepAtAnchor(...)
    local berths = {}
    for n, ship in ipairs({ ... }) do
        berths[n] = { ship = ship, x = getEntityPos(ship) }
        holdCourse(ship)
    end
    while true do
        holdShips(berths)
        coroutine.yield()
    end
end
