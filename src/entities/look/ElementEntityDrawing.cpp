/*
 * Places an entity on the screen and draws it in layers. draw puts the shadow beneath the body and
 * drawNormal1 the highlight ring instead; both leave emitters out and end in drawBase. Sprites and
 * visual reps get the camera mapping and hold their own position, which must be set beforehand,
 * while skeleton, wavy image and simple image share one matrix from getTotalEntityTransform.
 * drawToScreen reuses the same steps for a picture at a fixed place on the screen.
 */
#include "entities/ElementEntity.h"

#include "entities/look/BloodyMouth.h"
#include "entities/look/Cells.h"
#include "entities/look/EntityEyeball.h"
#include "entities/look/VisualRep.h"
#include "entities/look/WavyImage.h"
#include "graphics/Shapes.h"
#include "graphics/SpriteCamera.h"
#include "graphics/SpriteToScreen.h"
#include "graphics/TransferLevelInfo.h"
#include "graphics/images/ImageMap.h"
#include "graphics/skeleton/SkeletonState.h"
#include "graphics/sprites/Sprite.h"
#include "profile/DeveloperSwitches.h"
#include "profile/Options.h"
#include "world/physics/ShapeDefs.h"

#include <algorithm>

using BGUI::Colour;
using BGUI::Matrix2d;
using BGUI::Vector2d;

namespace {

BGUI::Vector2df onScreen(const SpriteToScreen& mapping, const Vector2d& point)
{
    return Vector2d(mapping.spriteToScreenX(point.x), mapping.spriteToScreenY(point.y));
}

}

// The step written last acts first on a point: mirror, spin flip, rotation, turn flip, scale and
// then the move to the entity's position. The spin flip therefore works along the body's own axes
// and the turn flip along the world's, so swapping lines changes the picture.
Matrix2d ElementEntity::getEntityTransform() const
{
    Matrix2d transform;
    transform.translate(placement.pos);
    transform.scale(size.scale);
    steering.turnFlip.drawUpdate(transform);
    transform.rotate(-placement.angle);
    steering.spinFlip.drawUpdate(transform);
    if (placement.flipY)
        transform.scaleY(-1);
    return transform;
}

Matrix2d ElementEntity::createWorldView(const SpriteToScreen& mapping)
{
    Matrix2d view;
    // Read from the bottom up: the middle of the visible world moves to the origin, is scaled, and
    // lands in the middle of the display. With a view from 0 to 200 on a display 800 wide, x = 150
    // becomes (150 - 100) * 4 + 400 = 600.
    view.translate((mapping.getDisplayRight() - mapping.getDisplayLeft()) / 2,
                   (mapping.getDisplayBottom() - mapping.getDisplayTop()) / 2);
    view.scale(mapping.spriteToScreenWidth(1));
    view.translate(-(mapping.getSpriteLeft() + mapping.getSpriteRight()) / 2,
                   -(mapping.getSpriteTop() + mapping.getSpriteBottom()) / 2);
    return view;
}

Matrix2d ElementEntity::getTotalEntityTransform(const SpriteToScreen& mapping) const
{
    return createWorldView(mapping) * getEntityTransform();
}

void ElementEntity::draw(const SpriteToScreen& mapping)
{
    if (emitter)
        return;

    drawShadow1(mapping);
    drawBase(mapping);
}

void ElementEntity::drawShadow1(const SpriteToScreen& mapping)
{
    constexpr double narrowestInLowDetail = 25;

    // The emitter test is repeated here because this method can also be called without draw. In
    // low detail an entity of width 25 or less goes without a shadow.
    if (!emitter && (size.width > narrowestInLowDetail || Options::instance().getHighDetail()))
        drawShadow(mapping);
}

void ElementEntity::drawNormal1(const SpriteToScreen& mapping)
{
    if (emitter)
        return;

    drawHighlightSmall(mapping);
    drawBase(mapping);
}

void ElementEntity::drawBase(const SpriteToScreen& mapping)
{
    // Prey that is being swallowed is drawn first, so that the eater's body covers it.
    for (const Pointer& prey : swallowing)
        prey->drawForceBatchShadowBase(mapping);

    // In a move between sub-levels the new one fades in over the old one. The players are in both and
    // stay opaque.
    const float opacity = isPlayer() ? 1 : static_cast<float>(mapping.getOpacity());
    const Colour& colour = look.colour;
    if (sprite) {
        // The sprite must be placed again for each draw, since drawShadowSelf leaves it at the
        // shadow's position.
        placeSprite(placement.pos);
        sprite->setBlitColour(colour.r, colour.g, colour.b, colour.a * opacity);
        sprite->draw(mapping);
    }
    if (VisualRep* const rep = getActiveVisualRep()) {
        rep->setBlitColour(colour.r, colour.g, colour.b, colour.a * opacity);
        rep->draw(mapping);
    }

    const Matrix2d toScreen = getTotalEntityTransform(mapping);
    if (skeletonState)
        drawSkeleton(toScreen, opacity);
    if (wavyImage)
        wavyImage->draw(toScreen, opacity);
    drawCell(look.simpleImage, toScreen, colour, opacity);

    if (developerSwitches.showCollisionInfo && mapping.getIsLevelEditor())
        drawShapes(mapping);
    if (developerSwitches.showPaths)
        BGUI::Shapes::instance().drawCircleEdge(&mapping, placement.pos.x, placement.pos.y,
                                                size.width * animation.feetDistFromCenter, 1, 1, 0,
                                                0.5);
}

// Needs a sprite. The position is a parameter so that the shadow can use the same sprite at an
// offset.
void ElementEntity::placeSprite(const Vector2d& pos) const
{
    sprite->setPos(pos);
    // The vertical flip mirrors the sense of rotation, so the angle changes its sign with it.
    sprite->angle = placement.flipY ? -placement.angle : placement.angle;
    sprite->setClipSource(true, look.clipLeft, look.clipTop, look.clipRight, look.clipBottom);
    sprite->setFlip(false, placement.flipY);
    // Brings the picture to the entity's width: a natural width of 200 and an entity width of 50
    // give 0.25.
    sprite->setScaleDraw(size.width / geometry.naturalWidth);
}

void ElementEntity::drawSkeleton(const Matrix2d& toScreen, float opacity)
{
    const BGUI::Matrix2df bonesToScreen = toScreen;
    const std::vector<ImageBoneLinkState*>& links = skeletonState->getOrderedBoneLinks();
    // The links come in drawing order, and blood is drawn between them, so a picture later in the
    // order covers the smears of earlier bones. The eyeball follows after the loop and lies on
    // top.
    for (const ImageBoneLinkState* link : links) {
        link->drawFromBone(bonesToScreen, look.colour, opacity);
        if (bloodyMouth)
            bloodyMouth->boneJustDrawn(links, bonesToScreen, *link, opacity);
    }
    if (eyeball)
        eyeball->draw(*this, toScreen, opacity);
}

void ElementEntity::drawShadow(const SpriteToScreen& mapping)
{
    // A shape shadow without a cell draws nothing, as does a type other than these two.
    if (shadow.type == selfShadow)
        drawShadowSelf(mapping);
    else if (shadow.type == shapeShadow && shadow.pair)
        drawShadowShape(mapping);
}

void ElementEntity::drawShadowSelf(const SpriteToScreen& mapping)
{
    Colour black = {0, 0, 0, 1};
    black.a = static_cast<float>(shadow.opacity * mapping.getOpacity());
    // Shadow offsets are in entity widths, so they grow with the entity: 0.1 at a width of 200 is
    // 20 units.
    const Vector2d offset = shadow.offset * size.width;
    if (sprite) {
        placeSprite(placement.pos + offset);
        sprite->drawForceColour(mapping, black);
    }
    // The rep already has its place from the last placeVisualRep, so it gets the offset alone
    // rather than a position.
    if (VisualRep* const rep = getActiveVisualRep())
        rep->drawForceAllColour(mapping, black, offset);
}

void ElementEntity::drawShadowShape(const SpriteToScreen& mapping) const
{
    // Mirrors before it rotates, so that the offset follows a flipped body.
    const auto turned = [this](Vector2d offset) {
        offset.y *= placement.flipY ? -1 : 1;
        offset.rotatePoint(placement.angle);
        return offset;
    };
    // The source offset turns with the body in both cases: here, or below together with the
    // shadow's own offset. The flag thus decides whether shadow.offset turns too or keeps its
    // direction in the world, as under a fixed light.
    const Vector2d source =
        shadow.rotateWithEntity ? shadow.sourceOffset : turned(shadow.sourceOffset);
    const Vector2d offset = source + shadow.offset;
    const Vector2d centre =
        placement.pos + (shadow.rotateWithEntity ? turned(offset) : offset) * size.width;

    BGUI::ImageMap& map = selectCell(*shadow.pair);
    if (map.getCellWidth() > 0 && map.getCellHeight() > 0) {
        const BGUI::Vector2df place = onScreen(mapping, centre);
        const double width = mapping.spriteToScreenWidth(shadow.width * size.width);
        const double height = mapping.spriteToScreenHeight(shadow.height * size.height);
        // The two sides stretch on their own. A shadow.width of 1.2 on an entity 100 wide at two
        // pixels a unit takes 240 pixels; with a cell originally 120 wide the factor is 2.
        map.blitAlphaFxFCenterStretch(place.x, place.y, static_cast<float>(placement.angle),
                                      static_cast<float>(width / map.getCellOrigWidth()),
                                      static_cast<float>(height / map.getCellOrigHeight()),
                                      static_cast<float>(shadow.opacity * mapping.getOpacity()));
    }

    if (developerSwitches.showCollisionInfo) {
        const Vector2d from = placement.pos + source * size.width;
        BGUI::Shapes::instance().addDelayDrawFillCircle(true, from.x, from.y, 2, 1, 1, 0, 0.7);
        BGUI::Shapes::instance().addDelayDrawFillCircle(true, centre.x, centre.y, 2, 0, 1, 1, 0.7);
    }
}

void ElementEntity::drawHighlightSmall(const SpriteToScreen& mapping) const
{
    struct Ring {
        double showsBelow; // the entity's larger side
        double leastPixels;
        double opacity;
    };
    constexpr Ring onPhone = {100, 80, 0.25};
    constexpr Ring onTablet = {80, 60, 0.085};

    const Ring& ring = Options::isIPodIPhone() ? onPhone : onTablet;
    if (!look.highlight || getBiggerDim() >= ring.showsBelow)
        return;

    BGUI::ImageMap& map = selectCell(*look.highlight);
    const BGUI::Vector2df place = onScreen(mapping, placement.pos);
    // The ring is 2.5 times the larger side but doesn't shrink below leastPixels, so that tiny
    // entities can be found. On a phone at one pixel a unit, a side of 20 would give 50 and gets
    // 80, while a side of 60 gives 150.
    const double pixels =
        std::max(mapping.spriteToScreenWidth(getBiggerDim()) * 2.5, ring.leastPixels);
    // The lower bound of 1 keeps a map without a cell width from causing a division by zero.
    map.blitAlphaFxFCenter(place.x, place.y, 0,
                           static_cast<float>(pixels / std::max(map.getCellWidth(), 1)),
                           static_cast<float>(ring.opacity * look.colour.a * mapping.getOpacity()));
}

void ElementEntity::drawShapes(const SpriteToScreen& mapping) const
{
    const auto drawShape = [&](const ShapeDef& shape, const Colour& colour) {
        shape.draw(mapping, placement.pos, placement.angle, size.width, placement.flipY, colour,
                   false);
    };
    for (const std::shared_ptr<ShapeDef>& shape : getCollisionShapes().getShapes())
        drawShape(*shape, {1, 1, 1, 1});
    // The small shape comes last, in blue, so the white ones don't hide it.
    if (const std::shared_ptr<ShapeDef>& small = getCollisionShapes().getSmallShape())
        drawShape(*small, {0, 0, 1, 1});
}

void ElementEntity::drawToScreen(const Vector2d& screenPos, double angle, double pixels,
                                 double opacity, bool shadowOnly)
{
    const int screenWidth = Options::instance().getWidth();
    const int screenHeight = Options::instance().getHeight();
    SpriteCamera camera;
    camera.setOpacity(opacity);
    SpriteToScreen mapping; // the world's origin lies in the middle of the screen
    mapping.setToCamera(camera, 1, 1, 0, 0, screenWidth, screenHeight, false, {});

    // The entity itself is moved for the drawing, so its placement and dontUseMini are kept here
    // and put back at the end.
    const Placement ownPlacement = placement;
    const bool ownDontUseMini = std::exchange(look.dontUseMini, true);
    // One unit is one pixel here, counted from the middle: on a screen of 1000 by 600 the point
    // (600, 100) becomes (100, -200).
    placement.pos = screenPos - Vector2d(screenWidth / 2, screenHeight / 2);
    placement.angle = angle;
    size.width = pixels / std::max(geometry.aspectRatio, 1.0);
    // The order matters: the derived sizes follow from the new width, and the rep then copies them
    // along with the placement.
    calcOtherVars();
    initActiveVisualRep();

    // Calls drawShadow directly, so the width limit of drawShadow1 doesn't apply.
    if (shadowOnly)
        drawShadow(mapping);
    else
        drawBase(mapping);

    placement = ownPlacement;
    look.dontUseMini = ownDontUseMini;
}

std::string ElementEntity::shadowTypeIntToString(int type)
{
    return type == shapeShadow ? "shape" : type == selfShadow ? "self" : "none";
}

// Reads the names that shadowTypeIntToString writes; an unknown name means no shadow.
int ElementEntity::shadowTypeStringToInt(const std::string& name)
{
    return name == "shape" ? shapeShadow : name == "self" ? selfShadow : noShadow;
}
