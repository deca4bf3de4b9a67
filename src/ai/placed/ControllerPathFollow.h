#pragma once

#include "entities/control/ControllerRecords.h"
#include "entities/control/EntityController.h"

namespace BGUI {
class Path;
}
class ElementPath;

// Follows a path of the level. Near the end of a path that does not loop it gives up control.
// By default it has a priority only in first mode.
class ControllerPathFollow : public EntityController {
public:
    explicit ControllerPathFollow(std::shared_ptr<const ElementPath> route); // longer than 0

    Type getType() const override { return Type::pathFollow; }
    std::shared_ptr<EntityController> clone() const override;
    void postAddElement() override;
    double getPriority() const override;
    void doControl() override;

    void setPath(std::shared_ptr<const ElementPath> route) { path = std::move(route); }
    void setLoop(bool on) { loop = on; }
    void setType(int type) { followType = type; } // a ContVarPathFollow::Type
    void setAimAheadOfEntity(double widths) { aimAheadOfEntity = widths; }
    double getAimAheadOfEntity() const { return aimAheadOfEntity; }

    // The place on the path that is nearest to the entity. The first searches the whole path; the
    // second starts from a hint, and so does not jump where the path crosses itself.
    double findClosestPosOnPath() const;
    double findClosestPosOnPath2(double hint) const;

private:
    const BGUI::Path& spline() const;
    double wrapIfLooping(double pos) const;
    void advanceTo(double pos);
    void moveAlong();
    void steerAhead();

    std::shared_ptr<const ElementPath> path;
    bool loop = false;
    int followType = ContVarPathFollow::moveAlong;
    double aimAheadOfEntity = 1;

    double pathPos = 0;    // from 0 at the start to 1 at the end
    double sideOffset = 0; // world units to the right of the path
    bool finished = false;
};
