#pragma once

#include "gui/Window.h"
#include "gui/widgets/CellImage.h"

#include <memory>
#include <string>

class ElementEntity;

// One eatable kind in the gallery: its picture, name and count once the player has eaten it, and a
// question mark until then.
class GalleryItem : public BGUI::Window {
public:
    // The window is named after the kind. The entity may be null.
    GalleryItem(const std::string& kindName, std::shared_ptr<ElementEntity> entity);

    void setCount(int eaten);
    int getCount() const { return count; }

    // When this is off, the item is small and has no caption until the pointer is over it; then it
    // grows, wobbles and animates.
    void setAlwaysShow(bool on) { alwaysShow = on; }

    void updateSelf() override;
    void draw() override;

private:
    void wobble();
    void straighten();
    void drawEntity();
    void drawQuestionMark();
    void drawCaption(const std::string& text, int belowCentre);

    BGUI::Vector2d getCentre() const;
    int getPictureSize() const;
    double getPictureOpacity() const { return (highlight * 0.25 + 0.75) * getOpacity(); }

    const std::shared_ptr<ElementEntity> entity;
    int count = 0;
    std::string countText;
    std::string unknownText;
    BGUI::CellImage questionMark{"questionmark"};

    bool alwaysShow = true;
    bool isAnimationStarted = false;
    double highlight = 0;          // 0 to 1
    double angle = 0;              // degrees, -180 to 180
    double turnSpeed = 0;          // degrees a second
    double turnAcceleration = 200; // degrees a second squared
};
