#pragma once

#include "core/math/Matrix2d.h"

class Level;
class SkeletonState;

// An entity, as far as its splashes, foam and air bubbles need it.
class Swimmer {
public:
    virtual BGUI::Vector2d getPos() const = 0;
    virtual BGUI::Vector2d getVel() const = 0; // world units a second
    virtual double getActualArea() const = 0;
    virtual bool isUnderwater() const = 0;
    virtual Level* getLevel() const = 0; // may be null

    virtual BGUI::Matrix2d getEntityTransform() const = 0; // from its own frame to the level
    virtual int getNaturalWidth() const = 0;               // in its own frame
    virtual SkeletonState* getSkeletonState() const = 0;   // null without a skeleton

    virtual void getVolumePanSplash(float& volume, float& pan) const = 0;

protected:
    Swimmer() = default;
    Swimmer(const Swimmer&) = default;
    Swimmer& operator=(const Swimmer&) = default;
    ~Swimmer() = default;
};
