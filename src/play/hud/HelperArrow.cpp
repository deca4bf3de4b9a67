/*
 * A search picks the candidate, the fade moves the shown target towards it, and draw places the
 * arrow and the reticle from the snapshot in the state. Candidate and target differ while the old
 * target fades out. The creature is used without a check, so initZodiDed has to run before update
 * or draw. Drawing changes state too: the smoothed edge distance and the arrow's strength carry
 * over from one call to the next.
 */
#include "play/hud/HelperArrow.h"

#include "core/math/RandomNumbers.h"
#include "core/math/Vectors.h"
#include "core/time/Timer.h"
#include "entities/ElementEntity.h"
#include "entities/control/EntityController.h"
#include "graphics/SpriteToScreen.h"
#include "graphics/images/ImageMap.h"
#include "profile/Options.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/physics/ShapeDefs.h"

#include <algorithm>

using BGUI::polar;
using BGUI::Timer;
using BGUI::Vector2d;

namespace {

// The sort of the corners and the lookup in getOutlinePoint must use this same key, or the binary
// search fails.
double cornerAngle(const Vector2d& point)
{
    return BGUI::wrapAngle(point.getTheta());
}

// Dark colours would not show in deep water. They become as bright as their hue allows, and paler
// where that is not enough.
BGUI::Colour lighten(const BGUI::Colour& colour)
{
    constexpr double leastBrightness = 0.8;

    const auto brightnessOf = [](const BGUI::Colour& c) {
        return BGUI::RGBToBrightness(c.r, c.g, c.b);
    };
    if (brightnessOf(colour) >= leastBrightness)
        return colour;

    BGUI::Colour light;
    light.setHSV(colour.getHue(), colour.getSaturation(), 1, colour.a);
    // If the full colour has a brightness of 0.6, this is 0.4 / 0.2 = 2 and the saturation is
    // halved. From 0.8 on it is 1 and the saturation stays.
    const double paler = std::max((1 - brightnessOf(light)) / (1 - leastBrightness), 1.0);
    light.setHSV(colour.getHue(), static_cast<float>(colour.getSaturation() / paler), 1, colour.a);
    return light;
}

// Moves two opposite sides of the reticle a little inward, but keeps room for both corners.
void fitSides(double& low, double& high, double cornerSize)
{
    const double middle = (low + high) / 2;
    // For a corner size of 10, sides at 0 and 50 move to 1 and 49. Sides at 0 and 6 are too close
    // for two corners and move apart to -2 and 8.
    const double half = std::max(high - low - 0.2 * cornerSize, cornerSize) / 2;
    low = middle - half;
    high = middle + half;
}

}

HelperArrow::HelperArrow()
{
    const BGUI::CellImage image("reticle");
    reticle.setImageMap(image.getImageMap());
    reticle.setCell(image.getCell());
    reticle.setNaturalSize(false);
    reticle.setShadow(false, 0, 0);
}

void HelperArrow::initZodiDed(const std::shared_ptr<ElementEntity>& player)
{
    creature = player;
    // The fresh search timer is far past its period, so the first update searches at once. The
    // empty edge distance lets the arrow start in place instead of gliding there.
    state = {};
    setPlayerCorners();
}

void HelperArrow::setPlayerCorners()
{
    const auto& shapes = creature->getRoundedHelperArrowShapes().getShapes();
    // Only the first shape counts as the outline. Without one the corners stay empty and draw
    // shows nothing.
    corners = shapes.empty() ? std::vector<Vector2d>() : shapes.front()->getCorners();
    std::ranges::sort(corners, {}, cornerAngle);
}

void HelperArrow::update()
{
    state.searchTimer += Timer::dt;
    state.wanderTimer += Timer::dt;
    // The search comes first, so that the fade and the eyes react to a new candidate in the same
    // frame.
    search();
    followTarget();
    updateEyeTarget();
}

void HelperArrow::search()
{
    constexpr double searchPeriod = 0.1;
    constexpr double reach = 300; // beyond the creature's radius

    EntityController* controller = creature->getActiveController();
    const Level* level = creature->getLevel();
    // A dead candidate is replaced without waiting for the period, so its marks begin to fade at
    // once.
    const bool isGone = state.candidate && state.candidate->isDead();
    if (!controller || !level || !(isGone || state.searchTimer > searchPeriod))
        return;

    // The cast is unchecked and relies on the engine to return an ElementEntity. A null result
    // makes the present target fade out.
    state.candidate =
        std::static_pointer_cast<ElementEntity>(level->getElementEngine()->getClosestEntityWithArea(
            *controller, creature->getRadius() + reach, *level, creature->getActualArea()));
    state.searchTimer = 0;
}

void HelperArrow::followTarget()
{
    constexpr double fadeRate = 6; // a second

    if (!state.target)
        state.target = state.candidate;
    if (!state.target)
        return;

    const double change = state.target == state.candidate ? fadeRate : -fadeRate;
    // A full fade takes a sixth of a second: at 60 frames a second the value changes by 0.1 a
    // frame.
    state.fade = std::clamp(state.fade + change * Timer::dt, 0.0, 1.0);
    // The switch happens only when nothing is visible. It comes before the snapshot is taken, so
    // the new target never appears with the old one's size or colour.
    if (state.fade == 0 && state.candidate)
        state.target = state.candidate;

    const ElementEntity& target = *state.target;
    state.seen.pos = target.getPos();
    state.seen.angle = target.getAngle();
    // A target that fades out is still followed in position and angle, but keeps its last size and
    // colour.
    if (state.target != state.candidate)
        return;

    state.seen.area = target.getActualArea();
    state.seen.radius = target.getRadius();
    state.seen.colour = lighten(target.getFinalEffectColour());
    state.seen.reticle = target.getReticleLocalPos();
}

// Without a meal in sight the eyes wander over the water ahead.
void HelperArrow::updateEyeTarget()
{
    if (state.candidate) {
        eyeTarget = state.candidate->getPos();
        return;
    }
    // The timer also runs while a meal is in sight, so the eyes usually get a new point as soon as
    // it is lost, not an old one.
    if (state.wanderTimer > state.wanderPeriod) {
        const double distance = BGUI::randomDouble(900, 1500);
        const double angle = creature->getAngle() + BGUI::randomDouble(-15, 15);
        wanderPoint = creature->getPos() + polar(distance, angle);
        state.wanderTimer = 0;
        state.wanderPeriod = BGUI::randomDouble(0.1, 0.4);
    }
    eyeTarget = wanderPoint;
}

// Returns the world point where a ray from the creature's centre leaves its outline.
Vector2d HelperArrow::getOutlinePoint(double angle) const
{
    const BGUI::Matrix2d toWorld = creature->getEntityTransform();
    // Takes a far point on the ray into the creature's own space, where the corners are stored, so
    // its turn and flip are accounted for.
    const double local =
        cornerAngle(toWorld.getInverse() * (creature->getPos() + polar(1000, angle)));

    const auto next = std::ranges::upper_bound(corners, local, {}, cornerAngle);
    // Past either end of the sorted list, the edge is the one that joins the last corner to the
    // first. The corners must not be empty here.
    const Vector2d& from = next == corners.begin() ? corners.back() : *(next - 1);
    const Vector2d& to = next == corners.end() ? corners.front() : *next;
    const double span = BGUI::angleDifference(to.getTheta(), from.getTheta());
    // Between corners at 30 and 90 degrees, a ray at 50 gives 20 / 60, a third of the way along
    // the edge.
    const double part = span == 0 ? 0 : BGUI::angleDifference(local, from.getTheta()) / span;
    return toWorld * ((from + (to - from) * part) * creature->getNaturalWidth());
}

// The distance changes at a limited speed, so the arrow does not jump when the creature flips.
Vector2d HelperArrow::getPosOnEdge(double angle, double arrowWidth)
{
    constexpr double speed = 300;

    Vector2d offset = getOutlinePoint(angle) - creature->getPos();
    // Half the arrow's width is added because the arrow is drawn around its centre and would
    // otherwise overlap the creature.
    double distance = offset.getR() + arrowWidth / 2;
    // At 60 frames a second the distance moves by at most 5 units a frame.
    if (state.edgeDistance)
        distance = std::clamp(distance, *state.edgeDistance - speed * Timer::dt,
                              *state.edgeDistance + speed * Timer::dt);
    state.edgeDistance = distance;
    offset.setR(distance);
    return creature->getPos() + offset;
}

void HelperArrow::draw(const SpriteToScreen& mapping)
{
    if (!state.target || creature->isDead() || corners.empty() || arrowImage.isMissing())
        return;

    // A larger meal has a larger arrow.
    const double ratio = std::sqrt(state.seen.area / creature->getActualArea());
    // The root of the areas compares lengths. Ratios of 0.4, 0.7 and 1 give weights of 0, 0.5 and
    // 1, which makes 15, 26 and 37 pixels outside the handheld case.
    const double weight = std::clamp(ratio - 0.4, 0.0, 1.0) / 0.6;
    const double pixels = Options::isIPodIPhone() ? 23 + 28 * weight : 15 + 22 * weight;

    // It fades as the creature closes in, and stays faded while the meal is swallowed.
    const Vector2d way = state.seen.pos - creature->getPos();
    const Vector2d pos = getPosOnEdge(way.getTheta(), mapping.screenToSpriteWidth(pixels));
    // The edge distance is set by getPosOnEdge, so that call has to come first.
    const double strength = (way.getR() - *state.edgeDistance) / (2 * pixels);
    if (strength < state.arrowStrength || !state.target->isDead())
        state.arrowStrength = std::clamp(strength, 0.0, 1.0);

    const double alpha = state.fade * state.arrowStrength;
    const auto drawArrow = [&](const BGUI::CellImage& image, const BGUI::Colour& colour) {
        image.select(colour)->blitAlphaFxFCenter(mapping.spriteToScreenX(pos.x),
                                                 mapping.spriteToScreenY(pos.y), way.getTheta(),
                                                 pixels / arrowImage.getWidth(), alpha);
    };
    // Both pictures are scaled by the width of the front one, so the back keeps its proportion to
    // it.
    if (!arrowBackImage.isMissing())
        drawArrow(arrowBackImage, {1, 1, 1, 0.15f});
    drawArrow(arrowImage, state.seen.colour);
    drawReticle(mapping, alpha);
}

void HelperArrow::drawReticle(const SpriteToScreen& mapping, double alpha)
{
    const Snapshot& seen = state.seen;
    // Radii up to 15 give 16 pixels, 32.5 gives 19, and 50 or more gives 22.
    const double pixels = std::clamp(16 + 6 * (2 * seen.radius - 30) / 70, 16.0, 22.0);
    const double cornerSize = mapping.screenToSpriteWidth(pixels);
    reticle.setBlitColour(seen.colour.r, seen.colour.g, seen.colour.b, seen.colour.a * alpha);
    reticle.setWidth(cornerSize);

    // Works on a copy, or the kept snapshot would shrink further with each frame.
    WorldBox box = seen.reticle;
    fitSides(box.left, box.right, cornerSize);
    fitSides(box.top, box.bottom, cornerSize);

    double turn = 0; // the picture is the top left corner
    // The order of the corners has to match the turn of 90 degrees added after each one.
    for (Vector2d corner : {Vector2d(box.left, box.top), Vector2d(box.left, box.bottom),
                            Vector2d(box.right, box.bottom), Vector2d(box.right, box.top)}) {
        // The corner is still relative to the target here, so it turns around the target's
        // position.
        corner.rotatePoint(seen.angle);
        reticle.setPos(seen.pos + corner);
        reticle.angle = seen.angle + turn;
        reticle.draw(mapping);
        turn += 90;
    }
}
