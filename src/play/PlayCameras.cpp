/*
 * Moves one camera for each view towards the middle of the creatures it follows and chooses its
 * zoom from their speed or from the room they need. create comes first, since it fixes the views
 * and the zoom range; placeAt then puts the cameras on the players, and updateCameras carries them
 * on in each frame. Where creatures share a view the influence also runs the other way: the view
 * brakes them and pushes them back inside.
 */
#include "play/PlayCameras.h"

#include "core/math/Numbers.h"
#include "effects/water/WaveEngine.h"
#include "entities/ElementEntity.h"
#include "profile/Options.h"
#include "world/Level.h"
#include "world/MultiLevel.h"

#include <algorithm>

using BGUI::Vector2d;

namespace {

// After a move a camera zooms with this acceleration until it has come close again.
constexpr double zoomAccelAfterMove = 3;
// getWantedZoom takes an acceleration from here up as the sign of a recent move. It must not
// exceed zoomAccelAfterMove, or a move would go unnoticed.
constexpr double leastZoomAccelAfterMove = 2;

// Returns the distance to the nearer end of a span that the centre lies in, and 1 outside it.
double halfSpan(double low, double high, double centre)
{
    if (!BGUI::differentSign(low - centre, high - centre))
        return 1;
    // With ends at -300 and 100 and the centre at 0 this gives 100.
    return std::min(centre - low, high - centre);
}

// Slows a creature down near both ends of one axis of the view, and pushes it back from beyond.
// `roomBefore` and `roomAfter` are its distances to the two ends.
void holdOnAxis(double roomBefore, double roomAfter, double& pos, double& vel)
{
    constexpr double margin = 100;
    constexpr double speedAtMargin = 1000;
    constexpr double tolerance = 0.01;

    // The limit falls evenly from 1000 at the margin to 0 at the end of the view: with 50 units of
    // room a creature may approach that end at 500 at most. Speed away from the end is not
    // limited.
    if (roomBefore < margin)
        vel = std::max(vel, -speedAtMargin * std::max(roomBefore / margin, 0.0));
    if (roomAfter < margin)
        vel = std::min(vel, speedAtMargin * std::max(roomAfter / margin, 0.0));
    // The room is negative beyond the end, so subtracting it moves the creature inward: -5 shifts
    // it by +5 and puts its box exactly on the end. The tolerance leaves tiny overshoots alone.
    if (roomBefore < -tolerance)
        pos -= roomBefore;
    if (roomAfter < -tolerance)
        pos += roomAfter;
}

void holdInView(ElementEntity& creature, const SpriteToScreen& view)
{
    const WorldBox box = getGooIntersectionExtents(creature);
    Vector2d pos = creature.getBodyPos();
    Vector2d vel = creature.getVel();
    holdOnAxis(box.left - view.getSpriteLeft(), view.getSpriteRight() - box.right, pos.x, vel.x);
    holdOnAxis(box.top - view.getSpriteTop(), view.getSpriteBottom() - box.bottom, pos.y, vel.y);

    // The body is written only when something changed, so a creature well inside the view keeps
    // its own motion untouched.
    if (pos != creature.getBodyPos())
        creature.setBodyTransform(pos, creature.getBodyAngle());
    if (vel != creature.getVel())
        creature.setVel(vel);
}

}

void PlayCameras::create(const SplitScreen& split, int numPlayers)
{
    const bool isTablet = Options::isIPad();
    // Two players on a tablet get 1.2 for both limits, so their zoom is fixed. The lower limit
    // must never exceed the upper one, because getWantedZoom hands both to std::clamp.
    minZoomOut = isTablet && numPlayers > 1 ? 1.2 : 0.8;
    maxZoomOut = isTablet && numPlayers == 1 ? 1.02 : 1.2;

    clear();
    splitScreen = split;
    // The cameras get their final number before any pointer is taken. Resizing the vector later
    // could move them and leave `pointers` dangling.
    cameras.resize(split.getNumViews());
    for (SpriteCamera& camera : cameras) {
        // More players than cameras means that a view is shared. Two players in one view give type
        // 1, in two views type 0.
        camera.setZoomType(numPlayers > size() ? 1 : 0);
        camera.setZoom(minZoomOut);
        camera.setDesiredZoom(minZoomOut);
        pointers.push_back(&camera);
    }
}

void PlayCameras::clear()
{
    pointers.clear();
    cameras.clear();
    splitScreen = {};
}

SpriteToScreen PlayCameras::getView(int index) const
{
    const host::Size size = splitScreen.getViewSize();
    SpriteToScreen view;
    view.setToCamera((*this)[index], 1, 1, 0, 0, size.width, size.height, false, {});
    return view;
}

Vector2d PlayCameras::getClosestPos(const Vector2d& point) const
{
    const auto closest = std::ranges::min_element(
        cameras, {}, [&](const SpriteCamera& camera) { return (camera.getPos() - point).getR(); });
    return closest == cameras.end() ? Vector2d() : closest->getPos();
}

void PlayCameras::setLevel(const Level& level)
{
    for (SpriteCamera& camera : cameras)
        camera.setLevel(&level);
}

PlayCameras::Followed PlayCameras::getFollowed(const Players& players, int index) const
{
    // In a split screen view `index` belongs to the player with the same number, so there must be
    // a player for each view. Otherwise the only view follows everybody.
    return splitScreen.isSplit() ? players.all().subspan(index, 1) : players.all();
}

void PlayCameras::placeAt(const Players& players, const Level& level)
{
    for (int i = 0; i < size(); ++i) {
        cameras[i].setPos(getAverageElementPos(getFollowed(players, i)));
        step(i, level, players.size() == 1 ? players[0].get() : nullptr);
    }
}

void PlayCameras::step(int index, const Level& level, const ElementEntity* keptInView)
{
    const WorldBox& edges = level.edges;
    // Without a creature to keep in view the box is only a filler, and the flag passed along with
    // it is false.
    const WorldBox box = keptInView ? getGooIntersectionExtents(*keptInView) : WorldBox();
    cameras[index].update(edges.left, edges.right, edges.top, edges.bottom, keptInView != nullptr,
                          box.left, box.right, box.top, box.bottom, index, size());
}

// The water runs for a moment, so that it is not flat and empty when it is first seen.
void PlayCameras::initializeWaterInLevel(Level& level) const
{
    constexpr int warmUpSteps = 20;

    WaveEngine* water = waveEngineOf(level);
    if (!water)
        return;

    // The water is set up for what camera 0 shows, so create and placeAt must have run before.
    const SpriteToScreen view = getView(0);
    water->initialize(view.getMatrix());
    for (int i = 0; i < warmUpSteps; ++i)
        water->update(view.getMatrix(), cameras.front().getPos());
}

void PlayCameras::updateCameras(const Players& players, const MultiLevel& levels)
{
    for (int i = 0; i < size(); ++i) {
        updateCamera(i, getFollowed(players, i), levels);

        WaveEngine* water = waveEngineOf(*levels.getCurrentLevel());
        // The water advances once a frame, not once for each view. With a single camera, front and
        // back are the same and the midpoint is its own position.
        if (i == 0 && water)
            water->update(getView(0).getMatrix(),
                          (cameras.front().getPos() + cameras.back().getPos()) / 2);
    }
}

void PlayCameras::updateCamera(int index, Followed followed, const MultiLevel& levels)
{
    constexpr double followRate = 16; // a second
    constexpr double tinyOffset = 0.001;

    SpriteCamera& camera = cameras[index];
    const Vector2d offset = getAverageElementPos(followed) - camera.getPos();
    const double grip = levels.getTransitioningLevel() ? levels.getTransitionPosition() : 1;
    // An offset of at most 0.001 is also scaled by its own length, so the camera settles instead
    // of chasing tiny differences.
    const double damping = offset.getR() > tinyOffset ? 1 : offset.getR();
    camera.setDesiredZoom(getWantedZoom(camera, followed));
    // An offset of 50 gives a speed of 800, so the camera slows down as it closes in. Halfway
    // through a move, at a transition position of 0.5, it is 400.
    camera.setVel(offset * (followRate * grip * damping));
    step(index, *levels.getCurrentLevel(), followed.size() == 1 ? followed[0].get() : nullptr);

    if (followed.size() > 1) {
        // Taken after the step, so the creatures are held inside the view as it now stands.
        const SpriteToScreen view = getView(index);
        for (const Players::Creature& creature : followed)
            holdInView(*creature, view);
    }
    // Gives up the acceleration that convertOldToCurrentLevel set after a move.
    if (camera.getZoomingIn())
        camera.resetZoomOutAccel();
}

double PlayCameras::getWantedZoom(const SpriteCamera& camera, Followed followed) const
{
    constexpr double speedForOneZoom = 500;
    constexpr double margin = 200; // around two players

    if (camera.getZoomOutAccel() >= leastZoomAccelAfterMove)
        return minZoomOut;
    // With limits of 0.8 and 1.2, a speed of 100 asks for 1.0, and from 200 upward the zoom stays
    // at 1.2.
    if (followed.size() == 1)
        return std::min(followed[0]->getVel().getR() / speedForOneZoom + minZoomOut, maxZoomOut);

    const WorldBox box = getGooIntersectionExtents(followed);
    const host::Size view = splitScreen.getViewSize();
    // A centred box 700 wide needs 2 * (350 + 200) = 1100 units, which in a view of 1000 pixels is
    // a zoom of 1.1. The axis that needs more decides.
    const double width = 2 * (halfSpan(box.left, box.right, camera.getPos().x) + margin);
    const double height = 2 * (halfSpan(box.top, box.bottom, camera.getPos().y) + margin);
    return std::clamp(std::max(width / view.width, height / view.height), minZoomOut, maxZoomOut);
}

void PlayCameras::convertOldToCurrentLevel(const MultiLevel& levels, bool resetZoom)
{
    for (SpriteCamera& camera : cameras) {
        camera.setPos(levels.oldToCurrentLevelPoint(camera.getPos()));
        // Zoom is world units for each pixel, so it converts like a distance.
        camera.setZoom(resetZoom ? 1 : levels.oldToCurrentLevelDistance(camera.getZoom()));
        camera.setZoomOutAccel(zoomAccelAfterMove);
    }
}

void PlayCameras::skipZooming()
{
    // Jumps to the zoom that create or the latest updateCamera asked for.
    for (SpriteCamera& camera : cameras)
        camera.setZoom(camera.getDesiredZoom());
}
