-- The stands are flat, so a player who comes to rest on one is helped off it.
function barrel1a_levelscript()
    local drySince = { [0] = 0, 0 }
    while true do
        coroutine.yield()
        for player = 0, getNumPlayers() - 1 do
            local name = "player_" .. player
            if isEntityUnderwater(name) then
                drySince[player] = getLevelTime()
            elseif getLevelTime() > drySince[player] + 1.8 then
                drySince[player] = getLevelTime() - 1
                setEntityVel(name, getEntityFlipY(name) and -450 or 450, -450)
            end
        end
    end
end
