#pragma once

#include "editor/forms/Form.h"

class ElementEntity;

// Edits an entity's shadow while it is shown. "Cancel" restores the values that it had at the start.
class EntityShadowWindow : public Form {
public:
    // `onChanged` runs when "Ok" keeps a change.
    EntityShadowWindow(BGUI::Window& parent, Widgets::Action onChanged);

    void edit(std::shared_ptr<ElementEntity> shown);
    void updateSelf() override;

    static void copyShadow(const ElementEntity& from, ElementEntity& to);

private:
    std::shared_ptr<ElementEntity> entity;
    std::shared_ptr<const ElementEntity> atStart; // a copy
};
