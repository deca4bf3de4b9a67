/*
 * Holds what an entity is drawn with, picks the visual rep that shows, and reports the images in
 * use. The setters fill the sprite, the skeleton and the cells. On each update updateVisualReps
 * chooses a rep by speed, or lets a running action finish, and placeVisualRep copies the entity's
 * placement into it before it is updated. The last methods gather needed images, use counts and
 * widths from these same parts.
 */
#include "entities/ElementEntity.h"

#include "entities/control/EntityController.h"
#include "entities/look/Cells.h"
#include "entities/look/EntityEyeball.h"
#include "entities/look/VisualRepGoo.h"
#include "entities/look/WavyImage.h"
#include "graphics/skeleton/BoneAnimationsPlaying.h"
#include "graphics/skeleton/Skeleton.h"
#include "graphics/skeleton/SkeletonState.h"
#include "graphics/sprites/AnimationDefs.h"
#include "graphics/sprites/Sprite.h"

#include <algorithm>
#include <cstdint>
#include <numbers>

using BGUI::Sprite;

void ElementEntity::setSkeleton(std::shared_ptr<Skeleton> skeleton)
{
    look.skeleton = std::move(skeleton);
    // The player is made once and may come before the skeleton's state; its pointer is then null
    // until setSkeletonState fills it in.
    if (!boneAnimations) {
        boneAnimations = std::make_unique<BoneAnimationsPlaying>();
        boneAnimations->setSkeletonState(skeletonState.get());
    }
}

// Needs setSkeleton first. An existing state is kept, so a second call doesn't disturb the pose.
void ElementEntity::initializeSkeletonState()
{
    if (look.skeleton && !skeletonState)
        setSkeletonState(std::make_unique<SkeletonState>(look.skeleton));
}

void ElementEntity::setSkeletonState(std::unique_ptr<SkeletonState> state)
{
    skeletonState = std::move(state);
    // The player and the bone pointers below refer into the state that this entity owns. Replacing
    // the state destroys the old one, so they must be renewed in the same call; with a null state
    // the bones become null too.
    if (boneAnimations)
        boneAnimations->setSkeletonState(skeletonState.get());

    const auto bone = [this](std::string_view name) {
        return skeletonState ? skeletonState->getBoneState(name) : nullptr;
    };
    eyeballBone = bone("eyeball");
    jawBloodBones = {bone("jaw_blood_top_1"), bone("jaw_blood_top_2"), bone("jaw_blood_bottom_2"),
                     bone("jaw_blood_bottom_1")};
}

void ElementEntity::setSimpleImageName(const std::string& cellName)
{
    look.simpleImage = findCell(cellName);
}

void ElementEntity::setWavyImage(std::unique_ptr<WavyImage> image)
{
    wavyImage = std::move(image);
}

void ElementEntity::setHighlightSmall(bool on)
{
    look.highlight = on ? findCell("smallobjecthighlight") : nullptr;
}

void ElementEntity::setImageName(const std::string& cellName)
{
    // An unknown name still leaves a sprite, one that shows nothing, so a test for a sprite
    // doesn't tell whether the image was found.
    sprite = std::make_unique<Sprite>(spriteOfCell(findCell(cellName)));
}

void ElementEntity::setAnimationName(const std::string& animationName)
{
    sprite = std::make_unique<Sprite>(spriteOfAnimation(BGUI::AnimationDefs::get(animationName)));
}

void ElementEntity::setCellOrAnimation(const CellOrAnimation& shown)
{
    // With another type the present sprite stays.
    if (shown.getType() == CellOrAnimation::cellPair)
        setImageName(shown.getCellPairName());
    else if (shown.getType() == CellOrAnimation::animationDef)
        setAnimationName(shown.getAnimationDefName());
}

void ElementEntity::createSpriteFromVars()
{
    // The image goes before the animation, and with neither the old sprite is removed.
    if (look.spriteImage)
        sprite = std::make_unique<Sprite>(spriteOfCell(look.spriteImage));
    else if (look.spriteAnimation)
        sprite = std::make_unique<Sprite>(spriteOfAnimation(look.spriteAnimation));
    else
        sprite.reset();
}

CellOrAnimation ElementEntity::getCellOrAnimation() const
{
    return sprite ? sprite->getCellOrAnimation() : CellOrAnimation();
}

// Opposite sides that together cut away more than the picture are both dropped.
void ElementEntity::setClip(int left, int top, int right, int bottom)
{
    // The sum is formed in 64 bits so that large values can't overflow. On a picture 100 wide, 70
    // and 40 make 110 and both become 0, while 60 and 30 stay. Without a sprite there is no size
    // to check against, so set the sprite first.
    if (sprite && std::int64_t{left} + right > sprite->getLargestSourceWidth())
        left = right = 0;
    if (sprite && std::int64_t{top} + bottom > sprite->getLargestSourceHeight())
        top = bottom = 0;

    look.clipLeft = left;
    look.clipTop = top;
    look.clipRight = right;
    look.clipBottom = bottom;
}

BGUI::Colour ElementEntity::getSecondEffectColour() const
{
    return look.secondEffectColour.value_or(BGUI::Colour());
}

void ElementEntity::addVisualRep(std::unique_ptr<VisualRep> rep)
{
    visualReps.push_back(std::move(rep));
}

VisualRep* ElementEntity::getVisualRep(int index) const
{
    return index >= 0 && index < getNumVisualReps() ? visualReps[index].get() : nullptr;
}

VisualRepGoo* ElementEntity::getVisualRepGoo() const
{
    const auto found = std::ranges::find_if(visualReps, &VisualRep::isGooRep);
    // The cast is unchecked and relies on isGooRep being true for nothing but a VisualRepGoo.
    return found != visualReps.end() ? static_cast<VisualRepGoo*>(found->get()) : nullptr;
}

bool ElementEntity::getCurrentVisualRepIsAction() const
{
    const VisualRep* const rep = getActiveVisualRep();
    return rep && rep->getType() != VisualRep::movement;
}

void ElementEntity::playAttackAnimation()
{
    // A new attack doesn't restart or interrupt an action that is still the active rep.
    if (!getCurrentVisualRepIsAction())
        playActionRep(VisualRep::attack);
}

// Of several reps of that type the last one shows.
void ElementEntity::playActionRep(int type)
{
    for (int i = 0; i < getNumVisualReps(); ++i)
        if (visualReps[i]->getType() == type) {
            visualReps[i]->resetAnimation();
            look.activeVisualRep = i;
        }
}

void ElementEntity::updateVisualReps()
{
    if (visualReps.empty())
        return;
    // A dead entity keeps the rep it died with; it is still placed and updated, but no longer
    // chosen by speed.
    if (life.dead) {
        updateActiveVisualRep(0);
        return;
    }

    // Turning on the spot moves the feet too.
    const double feetSpeed =
        std::abs(getAngularVel() / 360 * animation.feetDistFromCenter * std::numbers::pi);
    const double speed = std::max(getVel().getR() / size.width, feetSpeed);
    spinIfNeeded();

    const VisualRep* const active = getActiveVisualRep();
    // An action stays until its animation is done, a movement as long as the speed is within its
    // own bounds. Where bounds overlap, this avoids flicker: with reps for 0 to 1 and 0.8 to 3, a
    // speed of 0.9 keeps whichever is showing.
    const bool staysActive = getCurrentVisualRepIsAction()
                                 ? !active->doneAnimation()
                                 : active && active->inMoveSpeedBounds(speed);
    if (!staysActive) {
        // The first rep that fits wins, so their order matters. If none fits, the old one goes on.
        const auto fitting = std::ranges::find_if(
            visualReps, [speed](const auto& rep) { return rep->inMoveSpeedBounds(speed); });
        if (fitting != visualReps.end())
            look.activeVisualRep = static_cast<int>(fitting - visualReps.begin());
    }
    updateActiveVisualRep(speed);
}

void ElementEntity::updateActiveVisualRep(double moveSpeed)
{
    VisualRep* const rep = getActiveVisualRep();
    if (!rep)
        return;

    if (animation.randomizePos)
        rep->randomizeAnimPos();
    // After death the rep keeps the last speed it was given.
    if (!life.dead)
        rep->setMoveSpeed(moveSpeed);
    placeVisualRep(*rep);
    rep->update(*this);
}

// Brings the rep to the entity's present place and size without the normal update, for a change
// outside the regular course such as in drawToScreen.
void ElementEntity::initActiveVisualRep()
{
    if (VisualRep* const rep = getActiveVisualRep()) {
        placeVisualRep(*rep);
        rep->updateDontAnim(*this);
    }
}

void ElementEntity::placeVisualRep(VisualRep& rep) const
{
    constexpr double tooWideForMini = 1000;

    rep.setPos(placement.pos);
    rep.setAngle(placement.flipY ? -placement.angle : placement.angle);
    // The clip of setClip applies to the sprite alone; reps show their whole picture.
    rep.setClipSource(false, 0, 0, 0, 0);
    rep.setFlip(false, placement.flipY);
    rep.setScaleDraw(size.scale);
    if (look.dontUseMini)
        rep.setMiniVars(tooWideForMini, false);
    else
        rep.setMiniVars(size.width, swallow.beingEaten);
}

// Covers the controllers' images as well as the entity's own. A part added to the entity that
// draws images has to be added here too.
void ElementEntity::setNeededImages()
{
    if (sprite)
        sprite->setNeededImages();
    for (const std::unique_ptr<VisualRep>& rep : visualReps)
        rep->setNeededImages();
    for (const std::shared_ptr<EntityController>& controller : controllers)
        controller->setNeededImages();
    if (look.skeleton)
        look.skeleton->setNeededImages();
    if (eyeball)
        eyeball->setNeededImages();
    // Cells that aren't set are null here, and setCellNeeded skips them.
    for (const auto* cell : {look.simpleImage, getWavyCell(), look.highlight, shadow.pair})
        setCellNeeded(cell);
}

const BGUI::ImageMapCellPair* ElementEntity::getWavyCell() const
{
    return wavyImage ? wavyImage->getCellPair() : nullptr;
}

std::string ElementEntity::getOneNeededImage() const
{
    std::string name = sprite ? sprite->getOneNeededImage() : std::string();
    // Stops at the first name found, with the sprite before the reps; the result is empty if none
    // of them has one.
    for (int i = 0; name.empty() && i < getNumVisualReps(); ++i)
        name = visualReps[i]->getOneNeededImage();
    return name;
}

void ElementEntity::countPairUse(BGUI::CellPairCounts& counts) const
{
    if (look.skeleton)
        look.skeleton->countPairUse(counts);
    if (look.simpleImage)
        ++counts[look.simpleImage];
    if (sprite)
        sprite->countPairUse(counts);
    if (wavyImage)
        wavyImage->countPairUse(counts);
}

// Keeps the largest width for each cell over the entities that share the map: widths of 80, 200
// and 120 leave 200.
void ElementEntity::countPairMaxWidth(BGUI::CellPairWidths& widths) const
{
    for (const auto* cell : {getWavyCell(), look.simpleImage})
        if (cell)
            widths[cell] = std::max(widths[cell], size.width);
    if (look.skeleton)
        look.skeleton->countPairMaxWidth(widths, size.width);
    if (sprite)
        sprite->countPairMaxWidth(widths);
}
