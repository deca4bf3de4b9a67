-- On the hardest difficulty the friends look dangerous even to a player who may already swallow them.
if isLevelEffectDeadly() then
    hints.plankton1o = {
        steer = function(player)
            for _, friend in ipairs({ "hopscotch", "marmalade" }) do
                if entityIsAlive(friend) and getPlayerArea(player) > getEntityArea(friend) then
                    local x, y = getEntityPos(friend)
                    return x, y, true
                end
            end
        end,
    }
end
