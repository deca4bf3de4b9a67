/*
 * Builds, moves and draws an eyeball that is attached to a bone of the entity's skeleton. A ring
 * of corners around the eye's centre bounds the pupil. lookAt turns a world target into an angle
 * in the eye's own space, finds the place for that angle just inside the ring and moves the pupil
 * towards it at a limited speed. Blinking runs on a timer of its own, so it goes on without a
 * target or a bone. The corners must be added before allEyeCornersAdded, which prepares them for
 * use.
 */
#include "entities/look/EntityEyeball.h"

#include "core/math/Angles.h"
#include "core/math/RandomNumbers.h"
#include "core/time/Timer.h"
#include "entities/ElementEntity.h"
#include "entities/EntityHost.h"
#include "entities/look/Cells.h"
#include "graphics/skeleton/SkeletonBoneState.h"

#include <algorithm>

using BGUI::Matrix2d;
using BGUI::Vector2d;

namespace {

double getRandomBlinkInterval()
{
    return BGUI::randomDouble(1, 4);
}

// Both corners and targets get their angles here, in the same range, so that they can be compared.
double angleOf(const Vector2d& point)
{
    return BGUI::wrapAngle(point.getTheta());
}

struct EyeLook {
    const char* front;
    const char* pupil;
    const char* blink;
    double pupilDistFromEdge;
    Vector2d frontCenter;
    Vector2d frontSize;
    std::vector<Vector2d> corners;
};

// In the order of ElementEntity::EYEBALL_TYPE.
// clang-format off
const EyeLook eyeLooks[] = {
    {"shark_eyecutout", "shark_pupil", "shark_eyelid", 5, {72.5, 52}, {140, 104},
     {{12, 0}, {8, 5.4}, {0, 7.7}, {-8.9, 6.6}, {-15.2, 0}, {-9.9, -7.1}, {0, -9.1}, {7.5, -6.3}}},
    {"dolphin_eyecutout", "dolphin_pupil", "dolphin_eyelid", 4, {20.5, 22}, {41, 42},
     {{10, 0}, {8, 8}, {0, 11.5}, {-8, 9}, {-12, 0}, {-9, -6}, {0, -10}, {6, -7}}},
    {"", "goldfish_pupil", "goldfish_eyelid", 18, {20.5, 22}, {41, 42},
     {{56, 0}, {43, 36}, {23, 52}, {0, 57}, {-23, 53}, {-44, 36}, {-53, 19}, {-55, 0}, {-50, -21},
      {-33, -43}, {-20, -50}, {0, -54}, {24, -48}, {43, -34}, {52, -18}}},
};
// clang-format on

}

EntityEyeball& ElementEntity::createEntityEyeball(EYEBALL_TYPE type)
{
    // The former eyeball is destroyed here, so references from an earlier call are no longer
    // valid.
    eyeball = std::make_unique<EntityEyeball>();
    // A type outside the table gives an eyeball without corners or pictures, which the caller can
    // fill in.
    if (type < 0 || type >= std::ssize(eyeLooks))
        return *eyeball;

    const EyeLook& chosen = eyeLooks[type];
    eyeball->setFront(chosen.front);
    eyeball->setPupil(chosen.pupil);
    eyeball->setBlink(chosen.blink);
    for (const Vector2d& corner : chosen.corners)
        eyeball->addEyeCorner(corner.x, corner.y);
    eyeball->allEyeCornersAdded();
    eyeball->setPupilDistFromEdge(chosen.pupilDistFromEdge);
    eyeball->setFrontCenter(chosen.frontCenter.x, chosen.frontCenter.y);
    eyeball->setFrontSize(chosen.frontSize.x, chosen.frontSize.y);
    eyeball->allVariablesSet();
    return *eyeball;
}

EntityEyeball::EntityEyeball() : blinkInterval(getRandomBlinkInterval()) {}

// The copy takes over the look and the present state of pupil and lid, but draws its own interval,
// so that copied entities do not go on blinking in step.
EntityEyeball::EntityEyeball(const EntityEyeball& other)
    : eye(other.eye),
      blinkInterval(getRandomBlinkInterval())
{}

void EntityEyeball::setBack(const std::string& cellName)
{
    eye.back = findCell(cellName);
}

void EntityEyeball::setFront(const std::string& cellName)
{
    eye.front = findCell(cellName);
}

void EntityEyeball::setPupil(const std::string& cellName)
{
    eye.pupil = findCell(cellName);
}

void EntityEyeball::setBlink(const std::string& cellName)
{
    eye.blink = findCell(cellName);
}

void EntityEyeball::addEyeCorner(double x, double y)
{
    eye.corners.emplace_back(x, y);
}

void EntityEyeball::allEyeCornersAdded()
{
    // An empty list has no smallest or largest corner, and minmax must not be called on one.
    if (eye.corners.empty())
        return;

    // The corners are turned over in place, so a second call would turn them back.
    for (Vector2d& corner : eye.corners)
        corner.y = -corner.y;
    const auto [left, right] = std::ranges::minmax(eye.corners, {}, &Vector2d::x);
    const auto [top, bottom] = std::ranges::minmax(eye.corners, {}, &Vector2d::y);
    // The diagonal of the box around the corners sets the pupil's speed in lookAt. The shark's
    // corners span 27.2 by 16.8, which gives about 32.
    eye.diagonal = std::hypot(right.x - left.x, bottom.y - top.y);
}

void EntityEyeball::setDefaultEyeballPos()
{
    // The corners and the pupil's distance from the edge have to be set first, since both enter
    // into this position.
    eye.pupilPos = getLocalPupilPosFromLocalAngle(0);
}

void EntityEyeball::setNeededImages() const
{
    for (const BGUI::ImageMapCellPair* cell : {eye.back, eye.front, eye.pupil, eye.blink})
        setCellNeeded(cell);
}

Vector2d EntityEyeball::getLocalPupilPosFromLocalAngle(double angle) const
{
    if (eye.corners.empty())
        return {};

    // The edge starts at the last corner that lies at or before the angle.
    const std::size_t count = eye.corners.size();
    // If no corner lies at or before the angle, the edge from the last corner round to the first
    // is used.
    std::size_t start = count - 1;
    for (std::size_t i = 0; i < count; ++i)
        if (angleOf(eye.corners[i]) <= angle)
            start = i;
    const Vector2d& from = eye.corners[start];
    const Vector2d& to = eye.corners[(start + 1) % count];

    const double span = BGUI::angleDifference(angleOf(to), angleOf(from));
    // The share tells how far along the edge the angle lies: for an edge from 40 to 80 degrees, an
    // angle of 50 gives 0.25. A single corner makes an edge with no span, which must not be
    // divided by.
    const double share = span != 0 ? BGUI::angleDifference(angle, angleOf(from)) / span : 0;
    Vector2d point = from + (to - from) * share;
    // Draws the point in towards the centre so that the pupil stays clear of the edge: 10 from the
    // centre with a distance of 4 becomes 6.
    point.setR(point.getR() - eye.pupilDistFromEdge);
    return point;
}

void EntityEyeball::update(const ElementEntity& entity)
{
    // Without a host or a target the pupil stays where it is.
    if (const auto target = entityHost ? entityHost->getEyeBallTarget(entity) : std::nullopt)
        lookAt(entity, *target);
    updateBlink();
}

// Works as update does, but the caller supplies the target, so no host is needed.
void EntityEyeball::updateRandomLook(const ElementEntity& entity, const Vector2d& worldTarget)
{
    lookAt(entity, worldTarget);
    updateBlink();
}

void EntityEyeball::lookAt(const ElementEntity& entity, const Vector2d& worldTarget)
{
    constexpr double secondsAcross = 0.3;

    const SkeletonBoneState* const bone = entity.getEyeballBone();
    if (!bone)
        return;

    const Matrix2d eyeToWorld = entity.getEntityTransform() * bone->getTotalTransform();
    // Only the direction of the target counts. However near it is, the pupil heads for the edge.
    const double angle = angleOf(eyeToWorld.getInverse() * worldTarget);
    Vector2d step = getLocalPupilPosFromLocalAngle(angle) - eye.pupilPos;
    // Limits the step to a speed that crosses the diagonal in 0.3 seconds: a diagonal of 30 and a
    // dt of 0.02 allow 2 units. The pupil moves straight across the eye and not round its edge.
    step.boundR(0, eye.diagonal / secondsAcross * BGUI::Timer::dt);
    eye.pupilPos += step;
}

void EntityEyeball::updateBlink()
{
    constexpr double blinkSeconds = 0.05;

    eye.blinkTimer += BGUI::Timer::dt;
    // One timer serves both states, measuring the closed time while blinking and the open time
    // otherwise.
    if (eye.blinkTimer < (eye.blinking ? blinkSeconds : blinkInterval))
        return;

    // A new interval is drawn only as the lid opens, so each wait between blinks has its own
    // length.
    if (eye.blinking)
        blinkInterval = getRandomBlinkInterval();
    eye.blinking = !eye.blinking;
    eye.blinkTimer = 0;
}

void EntityEyeball::draw(const ElementEntity& entity, const Matrix2d& entityToScreen,
                         float opacity) const
{
    const SkeletonBoneState* const bone = entity.getEyeballBone();
    if (!bone)
        return;

    const Matrix2d eyeToScreen = entityToScreen * bone->getTotalTransform();
    // The order matters: the front covers the edges of the pupil, and the lid covers them both.
    drawCell(eye.back, eyeToScreen, {}, opacity);
    drawPupil(eyeToScreen, opacity);
    drawCell(eye.front, eyeToScreen, {}, opacity);
    if (eye.blinking)
        drawCell(eye.blink, eyeToScreen, {}, opacity);
}

// The pupil's picture neither turns nor mirrors with the eye, so that its highlight stays in place.
void EntityEyeball::drawPupil(const Matrix2d& eyeToScreen, float opacity) const
{
    Matrix2d pupilToScreen = eyeToScreen;
    // Moves to the pupil's place, corrected by how far frontCenter lies from the middle of the
    // front picture: for the shark, (72.5, 52) less (70, 52) is (2.5, 0).
    pupilToScreen.translate(eye.pupilPos + eye.frontCenter - eye.frontSize / 2);
    // A negative determinant means that the eye is mirrored, and a second mirroring cancels it.
    if (eyeToScreen.getDeterminant() < 0)
        pupilToScreen.scaleY(-1);
    // Turning back after the translation turns the picture about the pupil's own place. Done
    // before it, the turn would swing the pupil round the eye.
    pupilToScreen.rotate(-eyeToScreen.getAngle());
    drawCell(eye.pupil, pupilToScreen, {}, opacity);
}
