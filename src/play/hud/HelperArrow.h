#pragma once

#include "core/math/Colour.h"
#include "core/math/Vector2d.h"
#include "graphics/sprites/Sprite.h"
#include "gui/widgets/CellImage.h"
#include "world/WorldBox.h"

#include <memory>
#include <optional>
#include <vector>

class ElementEntity;
class SpriteToScreen;

// Points a player to the best meal nearby: an arrow at the edge of the player's creature and a
// reticle around the meal. It fades out on one target before it fades in on the next. It also tells
// the creature's eyes where to look.
class HelperArrow {
public:
    HelperArrow();

    void initZodiDed(const std::shared_ptr<ElementEntity>& player); // for each sub-level

    void update(); // after the entities have moved
    void draw(const SpriteToScreen& mapping);

    const BGUI::Vector2d& getEyeBallTarget() const { return eyeTarget; }
    const ElementEntity* getShownTarget() const { return state.target.get(); } // may be null
    double getFade() const { return state.fade; }

private:
    // The target as it was last seen. A swallowed one shrinks, but its reticle keeps its size.
    struct Snapshot {
        BGUI::Vector2d pos;
        double angle = 0;
        double area = 0;
        double radius = 0;
        BGUI::Colour colour;
        WorldBox reticle = {-5, -5, 5, 5}; // around the position, before it is turned
    };

    struct State {
        std::shared_ptr<ElementEntity> candidate; // the best meal of the last search
        std::shared_ptr<ElementEntity> target;    // the one that is shown
        Snapshot seen;
        double fade = 0;
        double arrowStrength = 0;
        double searchTimer = 1000; // seconds, as the next two
        double wanderTimer = 0;
        double wanderPeriod = 1;
        std::optional<double> edgeDistance; // of the arrow from the creature's centre, smoothed
    };

    void setPlayerCorners();
    void search();
    void followTarget();
    void updateEyeTarget();
    BGUI::Vector2d getOutlinePoint(double angle) const;
    BGUI::Vector2d getPosOnEdge(double angle, double arrowWidth);
    void drawReticle(const SpriteToScreen& mapping, double alpha);

    std::shared_ptr<ElementEntity> creature;
    std::vector<BGUI::Vector2d> corners; // of its outline, in widths, sorted by angle
    State state;
    BGUI::Vector2d eyeTarget;
    BGUI::Vector2d wanderPoint;

    BGUI::CellImage arrowImage{"helperarrow"};
    BGUI::CellImage arrowBackImage{"helperarrowback"};
    BGUI::Sprite reticle;
};
