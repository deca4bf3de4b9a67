/*
 * Keeps the state that the readers of a level's lines share, and offers the small parsers they
 * have in common. beginLine must run before a line is carried out, because it sets the place for
 * problems, clears the failure mark and seeds the random numbers. Walls go both into the level and
 * into one of two lists, which answer later questions about solid places.
 */
#include "datamaker/world/levels/Draft.h"

#include "datamaker/Problems.h"
#include "datamaker/world/levels/Plane.h"
#include "world/elements/ElementWall.h"

namespace datamaker {

using BGUI::Outline;
using BGUI::Vector2d;

namespace {

bool anyHolds(const std::vector<Outline>& outlines, const Vector2d& point)
{
    return std::ranges::any_of(outlines, [&](const Outline& one) { return holds(one, point); });
}

}

void Draft::beginLine(const Line& line)
{
    linePlace = line.place;
    hasFailed = false;

    std::string text = seed;
    for (const std::string& word : line.words)
        text += ' ' + word;
    // The count tells equal lines apart: the first is seeded with a final 0, the second with a
    // final 1, so they do not put their things in the same places.
    text += std::to_string(timesRead[text]++);
    std::seed_seq sequence(text.begin(), text.end());
    random.seed(sequence);
}

double Draft::between(double low, double high)
{
    return std::lerp(low, high, double(random()) / double(std::mt19937::max()));
}

bool Draft::fail(const std::string& faultAndRemedy)
{
    // Only the first problem of a line is reported, so a precise message is not followed by a
    // general one from a caller.
    if (!hasFailed)
        problems.add(linePlace, faultAndRemedy);
    hasFailed = true;
    return false;
}

void Draft::failAt(const std::string& place, const std::string& faultAndRemedy)
{
    problems.add(place, faultAndRemedy);
}

void Draft::add(const std::shared_ptr<Element>& element, int layer)
{
    ElementEngine& engine = *level.getElementEngine();
    element->setDrawPriority(engine.getLayer(layer)->createNewFrontPriority());
    engine.addElement(element, layer);
}

WorldBox Draft::getWaters() const
{
    constexpr double beyond = wallThickness;
    return {level.edges.left - beyond, 0, level.edges.right + beyond, level.edges.bottom + beyond};
}

void Draft::addWall(const Outline& corners, int type)
{
    const auto wall = std::make_shared<ElementWall>();
    setShapes(*wall, {corners});
    wall->setWallType(type);
    add(wall, frontLayer());
    (type == ElementWall::everything ? solids : fences).push_back(corners);
}

bool Draft::isSolid(const Vector2d& point) const
{
    return anyHolds(solids, point);
}

bool Draft::stopsPlayers(const Vector2d& point) const
{
    return isSolid(point) || anyHolds(fences, point);
}

bool readPoint(Words& words, Vector2d& point)
{
    return words.readNumber(point.x) && words.readNumber(point.y);
}

bool readPoints(Words& words, Outline& points)
{
    points.clear();
    // The first word that is no number ends the list and is left for the caller. An odd count of
    // numbers fails in readPoint.
    while (toNumber(words.peek()))
        if (!readPoint(words, points.emplace_back()))
            return false;
    if (std::ranges::adjacent_find(points) != points.end())
        return words.refuse("has the same point twice in a row");
    return points.size() >= 2;
}

bool readBox(Words& words, WorldBox& box)
{
    return words.readNumber(box.left) && words.readNumber(box.top) && words.readNumber(box.right) &&
           words.readNumber(box.bottom) &&
           ((box.left < box.right && box.top < box.bottom) ||
            words.refuse("needs a left smaller than its right, and a top smaller than its bottom"));
}

bool readColour(Words& words, BGUI::Colour& colour)
{
    const std::string hex(words.next());
    // The colour is set before the check, so it means nothing if the result is false.
    colour = BGUI::Colour(hex);
    return hex.size() == 6 && hex.find_first_not_of("0123456789abcdef") == hex.npos;
}

}
