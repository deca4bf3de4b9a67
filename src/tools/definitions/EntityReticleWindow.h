#pragma once

#include "editor/forms/Form.h"
#include "entities/ElementEntity.h"
#include "graphics/SpriteToScreen.h"

// Shows an entity with its reticle, whose corners the pointer drags. "Cancel" restores the reticle
// that it had at the start.
class EntityReticleWindow : public Form {
public:
    // `onChanged` runs when "Ok" keeps a change.
    EntityReticleWindow(BGUI::Window& parent, Widgets::Action onChanged);

    void edit(ElementEntity::Pointer shown);

    void draw() override;
    void messageMousePressed(int x, int y, int button) override;
    void messageMouseDrag(int x, int y, int button, bool moved) override;

private:
    BGUI::CheckBox& overrideBox;
    SpriteToScreen view;
    ElementEntity::Pointer entity;
    bool savedOverride = false;
    WorldBox savedBox;
    bool dragged = false; // since the start
    std::optional<ElementEntity::ReticleCorner> dragCorner;
};
