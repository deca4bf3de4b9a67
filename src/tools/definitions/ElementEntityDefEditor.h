#pragma once

#include "editor/dialogs/IntersectionEditor.h"
#include "tools/AssetEditor.h"
#include "tools/definitions/EntityReticleWindow.h"
#include "tools/definitions/EntityShadowWindow.h"

#include <map>

// Edits the geometry of the entity definitions: their shapes, stomach, mouth entry, shadow and reticle.
//
// It shows and edits a copy of the definition, so that its size, place and animation here never reach
// play. The copy shares the definition's shapes; saving hands over the rest.
class ElementEntityDefEditor : public AssetEditor {
public:
    ElementEntityDefEditor();

    const ElementEntity::Pointer& getShown() const { return shown; } // or null

    // Converts screen pixels to widths of the shown entity, from its middle.
    BGUI::Vector2d pixParToIntersection(int x, int y) const;

    void updateSelf() override;
    void draw() override;
    void messageBecomeVisible() override;
    void messageMousePressed(int x, int y, int button) override;
    void messageMouseDrag(int x, int y, int button, bool moved) override;
    void messageMouseReleased(int x, int y, int button) override;
    void messageMouseReleasedOut(int x, int y, int button) override;
    void messageCallback(BGUI::DEvent& event) override;

private:
    enum ShapeSet { collisionShapes, mouthShapes, helperArrowShapes };
    static constexpr double fitSize = 500; // of the larger side of the shown entity

    void setSelectedEntity();
    void setActiveIntersectionEditor();
    void fitShown();
    void animateShown();
    void drawShown(const SpriteToScreen& view);
    void placePoint(const BGUI::Vector2d& point);
    double getDisplayWidth() const { return shown ? shown->getWidth() : fitSize; }
    SpriteToScreen getView() const { return centredView(previewZoom(zoomSlider)); }
    bool write() override;
    void goToMainMenu() override;

    BGUI::ListBox& definitionList;
    BGUI::ToggleButtonGroup& shapeSetGroup;
    BGUI::MenuButton& stomachButton;
    BGUI::MenuButton& mouthEntryButton;
    BGUI::CheckBox& flipBox;
    BGUI::Slider& rotationSlider;
    BGUI::Slider& zoomSlider;
    IntersectionEditor shapePanel{*this, 66, [this] { markChanged(); }};
    EntityShadowWindow shadowWindow{*this, [this] { markChanged(); }};
    EntityReticleWindow reticleWindow{*this, [this] { markChanged(); }};

    ElementEntity::Pointer shown;
    std::map<std::string, ElementEntity::Pointer>
        touchedDefs; // the copies shown since the last save
    int animIndex = -1;
};
