#pragma once

#include "play/hud/TutArrow.h"

#include <map>
#include <string>

// The arrows that level scripts show, by name. An unknown name does nothing.
class TutArrowEngine {
public:
    // Replaces an arrow of that name. Without a path no arrow is made.
    void createTutArrow(const std::string& name, std::shared_ptr<ElementPath> path);
    // Creates an arrow, or moves the one of that name, which comes back if it was fading out.
    // It shows only in that player's picture, if one is given.
    void layTutArrow(const std::string& name, std::shared_ptr<ElementPath> path,
                     std::optional<int> player = {});
    void removeTutArrow(const std::string& name); // fades it out
    void addTutArrowPoint(const std::string& name, const BGUI::Vector2d& point);
    bool hasTutArrow(const std::string& name) const { return arrows.contains(name); }
    void clear() { arrows.clear(); }

    void update();
    void draw(const SpriteToScreen& mapping, int player);

private:
    std::map<std::string, TutArrow> arrows;
};
