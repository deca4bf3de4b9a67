#pragma once

#include "editor/tools/Tool.h"
#include "world/WorldBox.h"

class BoxElement;

// The base of the tools that edit the inside of one selected element in place: a path, water, or the
// shapes of a wall or an area. Such edits can't be undone. The button "Set Entity Size" fits the
// element's box to its content, by a command.
class ElementTool : public Tool {
public:
    void activate() override;
    void newLevelLoaded() override;
    void update() override; // follows the selection

protected:
    ElementTool(LevelEditor& editor, BGUI::Placement fitButtonPlace);

    virtual bool canEdit(const Element& element) const = 0;
    virtual bool fit(BoxElement& copy) const = 0; // false if there is no content
    virtual void pressed() = 0;                   // only with a current element
    virtual void currentChanged() {}

    void setCurrent(std::shared_ptr<BoxElement> element);
    static void setFittedSize(BoxElement& element, const BGUI::Vector2d& size); // within limits

    std::shared_ptr<BoxElement> current; // in the level, or null

private:
    void dragStarted() final;
    void fitCurrent();
};
