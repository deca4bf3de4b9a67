/*
 * Animates and draws one cell of the gallery. The value `highlight` ties it together: updateSelf
 * sets or advances it, and the drawing methods derive the picture's size and the opacity of
 * picture, shadow and caption from it. The count decides between the entity and a question mark.
 */
#include "screens/gallery/GalleryItem.h"

#include "core/math/Angles.h"
#include "core/math/Numbers.h"
#include "core/text/Text.h"
#include "core/time/Timer.h"
#include "entities/ElementEntity.h"
#include "graphics/images/ImageMap.h"
#include "graphics/text/Font.h"
#include "gui/widgets/Dialog.h"
#include "gui/widgets/WidgetDrawing.h"

#include <algorithm>
#include <cmath>

using namespace BGUI;

GalleryItem::GalleryItem(const std::string& kindName, std::shared_ptr<ElementEntity> entity)
    : entity(std::move(entity)),
      unknownText(localText("galleryunknownitem"))
{
    setName(kindName);
    setFont(FontSlot::smaller);
}

void GalleryItem::setCount(int eaten)
{
    count = eaten;
    countText = localText("gallerynumeaten", intToCommaString(count));
}

void GalleryItem::updateSelf()
{
    Window::updateSelf();

    const bool isHovered = mouseInside && !alwaysShow;
    if (entity) {
        entity->initializeSkeletonState();
        entity->playDefaultDrawToScreenAnim();
        // The exchange returns the old flag, so the first update advances the animation once even
        // without the pointer. Later updates do so only while hovered.
        if (!std::exchange(isAnimationStarted, true) || isHovered)
            entity->updateAnimOrWavyImage(true);
    }

    if (alwaysShow) {
        // A fixed size of 0.75 * 0.4 + 0.4 = 0.7 of the width, or 84 pixels in a cell of 120.
        highlight = 0.75;
        return;
    }
    if (isHovered)
        wobble();
    else
        straighten();
    // A full change takes a tenth of a second.
    highlight = std::clamp(highlight + (isHovered ? 10 : -10) * Timer::dt, 0.0, 1.0);
}

void GalleryItem::wobble()
{
    constexpr double turningPoint = 10; // degrees

    turnSpeed = std::clamp(turnSpeed + turnAcceleration * Timer::dt, -60.0, 60.0);
    angle = changeNeg180To180(angle + turnSpeed * Timer::dt);
    // Beyond 10 degrees the acceleration always points back to upright, however many updates the
    // item spends there. Inside that range it keeps its sign, so the item swings across to the
    // other side.
    if (std::abs(angle) > turningPoint)
        turnAcceleration = std::copysign(turnAcceleration, -angle);
}

void GalleryItem::straighten()
{
    // At 10 degrees this turns back at 5 * 10 + 10 = 60 degrees a second. The constant part keeps
    // the last degrees from dragging on, and the snap to 0 stops the angle from flipping around
    // zero.
    angle -= (5 * angle + std::copysign(10, angle)) * Timer::dt;
    if (std::abs(angle) < 1)
        angle = 0;
}

Vector2d GalleryItem::getCentre() const
{
    return Vector2d(getLeft() + getPixWidth() / 2, getTop() + getPixHeight() / 2);
}

int GalleryItem::getPictureSize() const
{
    return roundToInt((highlight * 0.4 + 0.4) * getPixWidth());
}

void GalleryItem::draw()
{
    Window::draw();
    // An eaten kind without an entity draws neither picture nor caption.
    if (count < 1)
        drawQuestionMark();
    else if (entity)
        drawEntity();
}

void GalleryItem::drawEntity()
{
    // The shadow goes first, so that the picture covers it.
    for (const bool isShadow : {true, false})
        entity->drawToScreen(getCentre(), angle, getPictureSize(), getPictureOpacity(), isShadow);
    drawCaption(entity->getDisplayName(), 45);
    drawCaption(countText, 60);
}

void GalleryItem::drawQuestionMark()
{
    constexpr int shadowOffset = 5;

    if (questionMark.isMissing())
        return;

    // Scaled by the longer side: a 50 by 100 picture at size 84 gets the zoom 0.84 and keeps its
    // proportions.
    const auto zoom = float(getPictureSize()) /
                      float(std::max(questionMark.getWidth(), questionMark.getHeight()));
    const auto drawMark = [&](const Colour& tint, int offset, double opacity) {
        const Vector2d centre = getCentre() + Vector2d(offset, offset);
        questionMark.select(tint)->blitAlphaFxFCenter(float(centre.x), float(centre.y),
                                                      float(angle), zoom, float(opacity));
    };
    // Fades out completely with `highlight`, whereas the mark itself keeps three quarters of the
    // window's opacity.
    drawMark(grey(0, 0.5), shadowOffset, highlight * getOpacity());
    drawMark(entity ? entity->getFinalEffectColour() : Colour(), 0, getPictureOpacity());
    drawCaption(unknownText, 45);
}

void GalleryItem::drawCaption(const std::string& text, int belowCentre)
{
    Font& font = *getFont();
    setColour(font, faded(textColour(), highlight * getOpacity()));
    font.drawStringCentered(text, getLeft(), getRight(), roundToInt(getCentre().y) + belowCentre);
}
