/*
 * Animates and draws a blob from eight sprites: a body, a head, and two each of eyes, pupils and
 * eyelids. An update turns the entity's velocity into a target angle for the head, swings the head
 * towards it, and places the eyes on the head. The pupils then turn towards the target that the
 * entity host supplies, and the eyelids follow the eyes and run on a random timer. Both kinds of
 * update share this path; the one without animation still turns head and pupils, but holds the
 * body's spin and the blinking.
 */
#include "entities/look/VisualRepGoo.h"

#include "core/math/Angles.h"
#include "core/math/RandomNumbers.h"
#include "core/math/Vectors.h"
#include "core/time/Timer.h"
#include "entities/ElementEntity.h"
#include "entities/EntityHost.h"
#include "entities/look/Cells.h"
#include "graphics/sprites/AnimationDefs.h"

#include <algorithm>
#include <numeric>

using BGUI::Sprite;
using BGUI::Timer;
using BGUI::Vector2d;
using BGUI::wrapAngle;

namespace {

constexpr double oneEyeScale = 1.5;

double getRandomBlobBlinkInterval()
{
    return BGUI::randomDouble(0.5, 3);
}

}

VisualRepGoo::VisualRepGoo()
    : eyelidAnimation(BGUI::AnimationDefs::get("eyelid")),
      blinkInterval(getRandomBlobBlinkInterval())
{
    sprites[body] = spriteOfAnimation(BGUI::AnimationDefs::get("goo"));
    sprites[head] = spriteOfCell(findCell("goohead"));
    sprites[eye] = sprites[eye + 1] = spriteOfCell(findCell("gooeyes"));
    sprites[pupil] = sprites[pupil + 1] = spriteOfCell(findCell("goopupils"));
    pose.bodyAngle = BGUI::randomDouble(0, 360);
    // Head and target start at the same angle, so a new blob doesn't swing its head round before
    // it has travelled.
    pose.headAngle = pose.targetHeadAngle = BGUI::randomDouble(0, 360);
}

std::unique_ptr<VisualRep> VisualRepGoo::clone() const
{
    auto copy = std::make_unique<VisualRepGoo>();
    // The qualified call assigns the base part alone. Pose, blink timing and sprites stay as the
    // constructor made them, with random angles of their own.
    copy->VisualRep::operator=(*this);
    return copy;
}

std::string VisualRepGoo::getOneNeededImage() const
{
    for (const Sprite& sprite : sprites)
        if (std::string name = sprite.getOneNeededImage(); !name.empty())
            return name;
    // Asked separately because the eyelid sprites get this animation only when a blink starts.
    return eyelidAnimation ? eyelidAnimation->getOneNeededImage() : std::string();
}

void VisualRepGoo::setNeededImages() const
{
    for (const Sprite& sprite : sprites)
        sprite.setNeededImages();
    if (eyelidAnimation)
        eyelidAnimation->setNeededImages();
}

void VisualRepGoo::setClipSource(bool on, int left, int top, int right, int bottom)
{
    for (const int piece : {body, head})
        sprites[piece].setClipSource(on, left, top, right, bottom);
}

void VisualRepGoo::setFlip(bool flipX, bool flipY)
{
    for (const int piece : {body, head})
        sprites[piece].setFlip(flipX, flipY);
}

void VisualRepGoo::setNaturalSize(bool natural)
{
    for (const int piece : {body, head})
        sprites[piece].setNaturalSize(natural);
}

void VisualRepGoo::setWidth(double width)
{
    for (Sprite& sprite : sprites)
        sprite.setWidth(width);
}

void VisualRepGoo::setScaleDraw(double scale)
{
    // The pieces from `eye` onwards are eyes, pupils and eyelids, so a single eye is enlarged
    // together with its pupil and lid.
    for (int piece = 0; piece < pieceCount; ++piece)
        sprites[piece].setScaleDraw(piece >= eye && pose.oneEye ? scale * oneEyeScale : scale);
}

void VisualRepGoo::setBlitColour(float r, float g, float b, float a)
{
    for (const int piece : skinPieces)
        sprites[piece].setBlitColour(r, g, b, a);
}

void VisualRepGoo::setScaleMultiplier(double multiplier)
{
    if (BGUI::Animation* const animation = sprites[body].getAnimation())
        animation->setSpeedMult(multiplier);
}

void VisualRepGoo::randomizeAnimPos()
{
    if (BGUI::Animation* const animation = sprites[body].getAnimation())
        animation->setTimePosition(BGUI::randomDouble(0, animation->getAnimationDef()->getTime()));
}

void VisualRepGoo::updateAnimPos(const ElementEntity& entity, bool animate)
{
    constexpr double bodySpin = 5; // degrees a second

    if (animate) {
        pose.bodyAngle = wrapAngle(pose.bodyAngle + bodySpin * Timer::dt);
        sprites[body].update();
    }
    // The order matters from here on: the head angle must be final before the eyes are placed, and
    // lookAt() measures from the eye positions, so the pupils come after it.
    followTravel(entity.getVel());
    turnHead();
    sprites[body].setPos(pos);
    sprites[body].angle = pose.bodyAngle;
    sprites[head].setPos(pos);
    // The extra 60 degrees apply to the picture alone; eyes, pupils and lids are placed by the
    // plain head angle.
    sprites[head].angle = pose.headAngle + 60;

    const double width = entity.getWidth();
    for (const int i : {0, 1})
        sprites[eye + i].setPos(onHead(getEyeOffset(i, width)));
    // Without a host or a target the pupils keep their last angles against the head and so turn
    // along with it.
    if (const auto target = entityHost ? entityHost->getEyeBallTarget(entity) : std::nullopt)
        lookAt(*target);

    for (const int i : {0, 1}) {
        // The pupil angle is relative to the head, so the glance is added to the eye's offset
        // before onHead() rotates both. At a width of 100 the pupil sits 6 units from the centre
        // of its eye, or 9 for a single eye.
        const Vector2d glance =
            BGUI::polar(0.06 * width * (pose.oneEye ? oneEyeScale : 1), pose.pupilAngles[i]);
        sprites[pupil + i].setPos(onHead(getEyeOffset(i, width) + glance));
        sprites[pupil + i].angle = 45;
    }
    updateEyelids(animate);
}

// The head aims at the mean of the last few directions of travel.
void VisualRepGoo::followTravel(const Vector2d& velocity)
{
    constexpr double leastSpeed = 5;

    // Slow drifting adds no heading, so a blob that comes to rest keeps its last target angle.
    if (velocity.getR() <= leastSpeed)
        return;

    // The eleventh heading overwrites the first. Dividing by the speed gives each heading the same
    // weight, and the threshold above rules out a division by zero.
    recentHeadings[headingCount++ % recentHeadings.size()] = velocity / velocity.getR();
    // Vectors average correctly across the wrap: headings of 350 and 10 degrees give 0, where the
    // mean of the plain angles would be 180.
    const Vector2d mean =
        std::accumulate(recentHeadings.begin(), recentHeadings.end(), Vector2d()) /
        static_cast<double>(std::min(headingCount, recentHeadings.size()));
    // Opposite headings cancel out and leave no usable direction; the old target then stays.
    if (mean.getR() > 0.01)
        pose.targetHeadAngle = mean.getTheta();
}

// Brakes harder than it speeds up, so that the head doesn't swing past its target.
void VisualRepGoo::turnHead()
{
    // The direction is decided anew in each small step, so a long frame doesn't push the head one
    // way for its whole length.
    constexpr int subSteps = 10;
    constexpr double acceleration = 2000; // degrees a second squared
    constexpr double fastest = 500;
    const double seconds = Timer::dt / subSteps;

    double& speed = pose.headTurnSpeed;
    for (int i = 0; i < subSteps; ++i) {
        // The angle at which the head would come to rest if it braked now, from speed squared over
        // twice the acceleration. At 400 degrees a second that is 40 degrees further on; the abs()
        // keeps the sign of the turn.
        const double stop = wrapAngle(pose.headAngle + speed * std::abs(speed) / acceleration / 2);
        // Steers by the resting point instead of the present angle, so braking begins before the
        // target is reached.
        const double direction = BGUI::angleDifference(pose.targetHeadAngle, stop) < 0 ? -1 : 1;
        // Pushing along with the motion gives 1600 degrees a second squared, pushing against it
        // 2500. Since the resting point assumes 2000, the real braking distance is shorter than
        // predicted.
        const double effort = speed * direction > 0 ? 0.8 : 1.25;
        speed = std::clamp(speed + direction * acceleration * seconds * effort, -fastest, fastest);
        pose.headAngle = wrapAngle(pose.headAngle + speed * seconds);
    }
}

Vector2d VisualRepGoo::getEyeOffset(int index, double width) const
{
    // In the head's frame, with x pointing forward: at a width of 100 the two eyes are at (17,
    // 9.5) and (17, -9.5), a single one at (11, 0).
    return (pose.oneEye ? Vector2d(0.11, 0) : Vector2d(0.17, index == 0 ? 0.095 : -0.095)) * width;
}

Vector2d VisualRepGoo::onHead(Vector2d offset) const
{
    return pos + rotated(offset, pose.headAngle);
}

void VisualRepGoo::lookAt(const Vector2d& target)
{
    constexpr double widest = 90;
    const double step = 600 * Timer::dt;

    std::array<double, 2> wanted;
    // Subtracting the head angle gives 0 for a target straight ahead; wrapping to -180 to 180
    // makes the sign tell the side.
    for (const int i : {0, 1})
        wanted[i] = BGUI::changeNeg180To180((target - sprites[eye + i].getPos()).getTheta() -
                                            pose.headAngle);
    // With the target behind the head, both eyes look past the same side.
    if (std::abs(wanted[0]) > widest && std::abs(wanted[1]) > widest)
        wanted[1] = wanted[0];

    // The inner clamp keeps the pupils within 90 degrees of straight ahead, the outer one limits
    // the turn to 600 degrees a second, such as 12 degrees in 0.02 seconds. Changing sides, a
    // pupil passes through the front, so the plain difference needs no wrapping.
    for (const int i : {0, 1})
        pose.pupilAngles[i] +=
            std::clamp(std::clamp(wanted[i], -widest, widest) - pose.pupilAngles[i], -step, step);
}

void VisualRepGoo::updateEyelids(bool animate)
{
    if (animate)
        blinkTimer += Timer::dt;
    // One timer serves both eyes, so they blink together, and each blink draws a new interval of
    // 0.5 to 3 seconds.
    const bool startsBlink = blinkTimer > blinkInterval;
    if (startsBlink) {
        blinkTimer = 0;
        blinkInterval = getRandomBlobBlinkInterval();
    }

    for (const int i : {0, 1}) {
        Sprite& lid = sprites[eyelid + i];
        if (startsBlink)
            lid.playAnimation(eyelidAnimation, 1, nullptr);
        // Taking the finished animation off leaves the lid without a picture, and the eye open,
        // until the next blink.
        if (lid.getAnimation() && lid.getAnimation()->isDone())
            lid.removeCurrentAnimation();
        lid.setPos(sprites[eye + i].getPos());
        lid.angle = pose.headAngle + 90;
        if (animate)
            lid.update();
    }
}

void VisualRepGoo::draw(const SpriteToScreen& mapping)
{
    for (int piece = 0; piece < pieceCount; ++piece) {
        // Counted from `eye`, the odd pieces belong to the second eye: 3, 5 and 7, which a
        // one-eyed blob leaves out.
        const bool isOfSecondEye = piece >= eye && (piece - eye) % 2 == 1;
        if (!pose.oneEye || !isOfSecondEye)
            sprites[piece].draw(mapping);
    }
}

void VisualRepGoo::drawForceAllColour(const SpriteToScreen& mapping, const BGUI::Colour& colour,
                                      const Vector2d& offset)
{
    for (const int piece : skinPieces)
        drawShadowOf(sprites[piece], mapping, colour, offset);
}
