/*
 * Works out what a sprite shows and draws it. A sprite can hold a fixed cell and an animation at
 * once; drawing and the size queries use the animation when there is one, while the usage counts
 * look at the fixed cell alone. For each draw, getLook combines the sprite's own place, turn, flip
 * and colour with those of the current animation frame into screen values, and draw hands them to
 * the image map. The animation moves on only in update, so drawing for several cameras shows the
 * same frame.
 */
#include "graphics/sprites/Sprite.h"

#include "graphics/SpriteToScreen.h"
#include "graphics/images/ImageMaps.h"
#include "graphics/sprites/AnimationDefs.h"

#include <algorithm>
#include <utility>

namespace BGUI {

void Sprite::setImageMap(std::string_view name)
{
    imageMap = ImageMaps::get(name);
}

void Sprite::playAnimation(std::shared_ptr<AnimationDef> definition, double speedMult,
                           AnimationListener* listener)
{
    // Other methods use the animation's definition without a null check, so a null definition must
    // leave no Animation behind. The fixed cell is kept and shows again once the animation is
    // gone.
    if (definition)
        animation.emplace(listener, std::move(definition), speedMult);
    else
        animation.reset();
}

void Sprite::setScaleDraw(double scale)
{
    scaleDraw = scale;
    useScaleDraw = true;
}

void Sprite::setFlip(bool newFlipX, bool newFlipY)
{
    flipX = newFlipX;
    flipY = newFlipY;
}

void Sprite::setBlitColour(float r, float g, float b, float a)
{
    if (!lockColour) {
        colour.r = r;
        colour.g = g;
        colour.b = b;
    }
    colour.a = a;
}

void Sprite::getBlitColour(float& r, float& g, float& b, float& a) const
{
    r = colour.r;
    g = colour.g;
    b = colour.b;
    a = colour.a;
}

void Sprite::setShadow(bool on, int offsetX, int offsetY)
{
    if (on)
        shadow = {offsetX, offsetY};
    else
        shadow.reset();
}

void Sprite::setClipSource(bool on, int left, int top, int right, int bottom)
{
    clipSource = on ? ImageMap::Trim{left, top, right, bottom} : ImageMap::Trim{};
}

void Sprite::getImageMapAndCell(ImageMap*& map, int& cellNum, bool& flippedX, bool& flippedY) const
{
    map = animation ? animation->getImageMap() : imageMap;
    cellNum = animation ? animation->getCellNum() : cell;
    // Two flips cancel out: a flipped sprite that plays a flipped frame shows it unflipped.
    flippedX = flipX != (animation && animation->getFlipX());
    flippedY = flipY != (animation && animation->getFlipY());
}

const Cell* Sprite::fixedCell() const
{
    return imageMap ? imageMap->getCell(cell) : nullptr;
}

int Sprite::getLargestSourceWidth() const
{
    if (animation)
        return animation->getAnimationDef()->getLargestSourceWidth();
    return fixedCell() ? fixedCell()->origWidth : 0;
}

int Sprite::getLargestSourceHeight() const
{
    if (animation)
        return animation->getAnimationDef()->getLargestSourceHeight();
    return fixedCell() ? fixedCell()->origHeight : 0;
}

int Sprite::getNaturalExtentX1() const
{
    // The animation brings its own box; a fixed cell gets one centred on the position. Halves are
    // whole pixels, so a picture 101 wide reaches from -50 to 50.
    return animation ? animation->getAnimationDef()->getExtentX1() : -(getLargestSourceWidth() / 2);
}

int Sprite::getNaturalExtentX2() const
{
    return animation ? animation->getAnimationDef()->getExtentX2() : getLargestSourceWidth() / 2;
}

int Sprite::getNaturalExtentY1() const
{
    return animation ? animation->getAnimationDef()->getExtentY1()
                     : -(getLargestSourceHeight() / 2);
}

int Sprite::getNaturalExtentY2() const
{
    return animation ? animation->getAnimationDef()->getExtentY2() : getLargestSourceHeight() / 2;
}

double Sprite::getAreaCoverage() const
{
    if (animation)
        return animation->getAnimationDef()->getAreaCoverage();
    return imageMap ? imageMap->getAreaCoverage() : 0;
}

std::string Sprite::getOneNeededImage() const
{
    // The fixed map comes first here, even while an animation hides it.
    if (imageMap)
        return imageMap->getFilename();
    return animation ? animation->getAnimationDef()->getOneNeededImage() : std::string();
}

void Sprite::setNeededImages() const
{
    // Both are marked, since removing the animation brings the fixed cell back into view.
    if (imageMap)
        imageMap->setNeeded(true);
    if (animation)
        animation->setNeededImages();
}

const ImageMapCellPair* Sprite::fixedPair() const
{
    return imageMap ? ImageMaps::instance().getPairFromImageAndCell(imageMap, cell) : nullptr;
}

void Sprite::countPairUse(CellPairCounts& counts) const
{
    if (const ImageMapCellPair* pair = fixedPair())
        ++counts[pair];
}

void Sprite::countPairMaxWidth(CellPairWidths& widths) const
{
    if (const ImageMapCellPair* pair = fixedPair()) {
        double& widest = widths[pair];
        // The reference writes the result back into the map: an entry of 25 stays for a width of
        // 15 and becomes 30 for a width of 30.
        widest = std::max(widest, width);
    }
}

CellOrAnimation Sprite::getCellOrAnimation() const
{
    CellOrAnimation shown;
    // A fixed cell wins over the animation here, the reverse of what getLook does. For an
    // animation, getName also finds a definition that has been deleted.
    if (imageMap)
        shown.setCellPairName(ImageMaps::instance().getPairName(fixedPair()));
    else if (animation)
        shown.setAnimationDefName(
            AnimationDefs::instance().getName(animation->getAnimationDef().get()));
    return shown;
}

void Sprite::update()
{
    if (animation)
        animation->update();
}

namespace {

// A flip mirrors the pivot and turns the other way round.
void mirror(bool x, bool y, Vector2d& centre, float& angle)
{
    // With a flip in x only, a pivot at 0.25 moves to 0.75 and an angle of 30 becomes -30. Flips
    // in both directions amount to a half turn, which keeps the sense of rotation, so the angle
    // then stays.
    if (x)
        centre.x = 1 - centre.x;
    if (y)
        centre.y = 1 - centre.y;
    if (x != y)
        angle = -angle;
}

}

Sprite::Look Sprite::getLook(const SpriteToScreen& mapping) const
{
    Look look;
    AnimationVars frame;
    Vector2d centre(0.5, 0.5); // the pivot, as fractions of the full artwork
    if (animation) {
        const AnimationDef& definition = *animation->getAnimationDef();
        look.map = animation->getImageMap();
        look.cell = animation->getCellNum();
        frame = animation->getCurrentVars();
        centre = {definition.getCustomCenterX(), definition.getCustomCenterY()};
        // The frame's flip is applied to its own angle and pivot first. The sprite's flip comes
        // later and acts on the result, together with the sprite's angle.
        mirror(frame.flipX, frame.flipY, centre, frame.angle);
    } else {
        look.map = imageMap;
        look.cell = cell;
    }
    const Cell* shown = look.map ? look.map->getCell(look.cell) : nullptr;
    // The check also protects the division by origWidth below. The empty Look has a null map,
    // which tells draw to stop.
    if (!shown || shown->origWidth <= 0 || shown->origHeight <= 0)
        return {};

    double pixelScale = 1; // screen pixels for each pixel of the picture
    // Natural size wins over scaleDraw, and scaleDraw over width. If the width maps to 200 screen
    // pixels and the artwork is 100 pixels wide, the scale is 2.
    if (!naturalSize)
        pixelScale = useScaleDraw ? mapping.spriteToScreenWidth(scaleDraw)
                                  : mapping.spriteToScreenWidth(width) / shown->origWidth;

    // The offset grows with the sprite's scale but not with the frame's. It turns with the sprite
    // and is mirrored afterwards, in the same order as the picture itself.
    Vector2d offset = frame.offset * pixelScale;
    offset.rotatePoint(angle);
    look.x = mapping.spriteToScreenX(pos.x) + (flipX ? -offset.x : offset.x);
    look.y = mapping.spriteToScreenY(pos.y) + (flipY ? -offset.y : offset.y);

    look.flipX = frame.flipX != flipX;
    look.flipY = frame.flipY != flipY;
    look.angle = frame.angle + angle;
    // With a frame angle of 10, a sprite angle of 30 and both flipped in x, the frame's angle
    // became -10 above, the sum is 20 and the result here is -20. The pivot has been mirrored
    // twice and is back where it began.
    mirror(flipX, flipY, centre, look.angle);

    look.pivotX = centre.x * shown->origWidth;
    look.pivotY = centre.y * shown->origHeight;
    look.scale = pixelScale * frame.scale;
    look.alpha = colour.a * frame.opacity;
    return look;
}

void Sprite::draw(const SpriteToScreen& mapping) const
{
    const Look look = getLook(mapping);
    if (!look.map)
        return;

    ImageMap& map = *look.map;
    // Clip, cell, blending and colour are set on the map itself, which other sprites may use too,
    // so each draw sets them anew.
    map.setClip(false, 0, 0, 0, 0);
    map.setCell(look.cell);
    if (additiveColour)
        map.setAdditiveBlending();
    else
        map.setNormalBlending();

    // Drawn before the picture so that it lies underneath. It fades with the sprite: an alpha of
    // 0.8 gives a shadow of 0.28.
    if (shadow) {
        constexpr float shadowOpacity = 0.35f;
        map.setBlitColour(0, 0, 0, look.alpha * shadowOpacity);
        map.blitAlphaFxFCenter(look.x + shadow->x, look.y + shadow->y, look.angle, look.scale, 1,
                               look.flipX, look.flipY);
    }

    map.setBlitColour(colour.r, colour.g, colour.b, look.alpha);
    map.blitAlphaFxFCustomCenterClipSource(look.x, look.y, look.pivotX, look.pivotY, look.angle,
                                           look.scale, 1, look.flipX, look.flipY, clipSource);

    // Leaves the shared map in normal blending for whoever draws with it next.
    if (additiveColour)
        map.setNormalBlending();
}

void Sprite::drawForceColour(const SpriteToScreen& mapping, const Colour& forced)
{
    const Colour own = colour;
    // The colour has to go into the member, because draw takes it from there.
    colour = forced;
    draw(mapping);
    if (lockColour)
        colour = own;
}

void Sprite::drawHighlight(const SpriteToScreen& mapping, float amount)
{
    draw(mapping);

    const Colour own = colour;
    const bool wasAdditive = additiveColour;
    // The second pass adds light over the normal picture, in white or, if locked, in the sprite's
    // own colour. With an alpha of 0.8 and an amount of 0.5 it is drawn at 0.4.
    if (!lockColour)
        colour = Colour(1, 1, 1, own.a);
    colour.a = own.a * amount;
    additiveColour = true;
    draw(mapping);
    // Both members were changed only for the second pass and must be put back, or later draws
    // would keep the highlight.
    colour = own;
    additiveColour = wasAdditive;
}

}
