#pragma once

#include "core/math/Vector2d.h"
#include "gui/widgets/CellImage.h"

#include <optional>
#include <span>
#include <vector>

class Element;
class SpriteCamera;
class SpriteToScreen;

// Signs at the edge of a view that point to entities outside it which could eat a player. The list
// lasts for one frame: the entities refill it in their update.
class GooEatWarnings {
public:
    struct Sign {
        int left; // pixels of the view
        int top;
        double alpha;
    };

    // Ignores an entity that is far from every camera.
    void add(const Element& entity, std::span<const SpriteCamera* const> cameras);
    void clear() { positions.clear(); }
    int size() const { return static_cast<int>(positions.size()); }

    // Returns nothing for a point inside the view.
    std::optional<Sign> getSign(const BGUI::Vector2d& pos, const SpriteToScreen& view) const;
    void draw(const SpriteToScreen& view) const;

private:
    BGUI::CellImage image{"deadlywarning"};
    std::vector<BGUI::Vector2d> positions;
};
