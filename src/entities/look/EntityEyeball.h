#pragma once

#include "core/math/Matrix2d.h"
#include "core/math/Vector2d.h"

#include <string>
#include <vector>

namespace BGUI {
struct ImageMapCellPair;
}
class ElementEntity;

// A living eye on the bone "eyeball" of a skeleton: its pupil slides inside the eye's outline
// towards what the creature looks at, and it blinks. Without that bone it is not drawn.
class EntityEyeball {
public:
    EntityEyeball();
    EntityEyeball(const EntityEyeball& other); // blinks out of step with the original
    EntityEyeball& operator=(const EntityEyeball&) = delete;

    // Set-up, in this order. An empty or unknown cell name leaves that picture out.
    void setBack(const std::string& cellName);
    void setFront(const std::string& cellName);
    void setPupil(const std::string& cellName);
    void setBlink(const std::string& cellName);
    void addEyeCorner(double x, double y); // y upward; counter-clockwise from the x axis
    void allEyeCornersAdded();
    void setPupilDistFromEdge(double distance) { eye.pupilDistFromEdge = distance; }
    void setFrontCenter(double x, double y) { eye.frontCenter = {x, y}; }
    void setFrontSize(double width, double height) { eye.frontSize = {width, height}; }
    void allVariablesSet() { setDefaultEyeballPos(); }

    void setDefaultEyeballPos(); // looks straight ahead
    void setNeededImages() const;

    void update(const ElementEntity& entity); // looks at the target of the entity's helper arrow
    void updateRandomLook(const ElementEntity& entity, const BGUI::Vector2d& worldTarget);

    // In the eye's own frame. The angle is in degrees, 0 to 360.
    BGUI::Vector2d getLocalPupilPosFromLocalAngle(double angle) const;
    const BGUI::Vector2d& getPupilPos() const { return eye.pupilPos; }
    bool isBlinking() const { return eye.blinking; }

    void draw(const ElementEntity& entity, const BGUI::Matrix2d& entityToScreen,
              float opacity) const;

private:
    void lookAt(const ElementEntity& entity, const BGUI::Vector2d& worldTarget);
    void updateBlink();
    void drawPupil(const BGUI::Matrix2d& eyeToScreen, float opacity) const;

    struct Eye {
        const BGUI::ImageMapCellPair* back = nullptr;
        const BGUI::ImageMapCellPair* front = nullptr; // the skin around the eye, over the pupil
        const BGUI::ImageMapCellPair* pupil = nullptr;
        const BGUI::ImageMapCellPair* blink = nullptr;
        std::vector<BGUI::Vector2d> corners;
        double diagonal = 0; // of the box around the corners
        double pupilDistFromEdge = 0;
        BGUI::Vector2d frontCenter;
        BGUI::Vector2d frontSize;

        BGUI::Vector2d pupilPos;
        bool blinking = false;
        double blinkTimer = 0; // seconds since the eye last closed or opened
    };

    Eye eye;
    double blinkInterval; // seconds
};
