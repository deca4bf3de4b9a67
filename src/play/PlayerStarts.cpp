/*
 * Chooses the starts by the marks they carry for one player or for the first and second of two.
 * The average falls back on getPlayerStart when no start is marked. The returned pointers refer to
 * starts that the level owns.
 */
#include "play/PlayerStarts.h"

#include "world/Level.h"
#include "world/elements/ElementGooStart.h"

namespace {

bool isMarkedFor(const ElementGooStart& start, int player, int numPlayers)
{
    // For one player the player's number is not looked at.
    if (numPlayers == 1)
        return start.getSinglePlayer();
    return player == 0 ? start.getMultiPlayer1() : start.getMultiPlayer2();
}

ElementGooStart* findMarked(const Level& level, int player, int numPlayers)
{
    for (const auto& start : level.getGooStarts()) {
        if (isMarkedFor(*start, player, numPlayers))
            return start.get();
    }
    return nullptr;
}

}

ElementGooStart* getPlayerStart(const Level& level, int player, int numPlayers)
{
    if (ElementGooStart* own = findMarked(level, player, numPlayers))
        return own;
    if (ElementGooStart* single = findMarked(level, 0, 1))
        return single;
    return level.getGooStarts().empty() ? nullptr : level.getGooStarts().front().get();
}

std::optional<BGUI::Vector2d> getAverageGooStart(const Level& level, int numPlayers)
{
    BGUI::Vector2d sum;
    int count = 0;
    for (const auto& start : level.getGooStarts()) {
        // A start marked for both players is added once, so this is a mean over starts, not over
        // players.
        if (isMarkedFor(*start, 0, numPlayers) || isMarkedFor(*start, 1, numPlayers)) {
            sum += start->getPos();
            ++count;
        }
    }
    if (count > 0)
        return sum / count;
    if (const ElementGooStart* start = getPlayerStart(level, 0, numPlayers))
        return start->getPos();
    return std::nullopt;
}
