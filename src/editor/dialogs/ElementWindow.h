#pragma once

#include "editor/forms/Form.h"
#include "world/elements/ElementLayerPair.h"

class LevelEditor;

// The base of the property dialogs of elements. The fields edit a copy, which is drawn in the
// element's place; "Ok" replaces the element by it through the command history.
class ElementWindow : public Form {
public:
    void setVars(const ElementLayerPair& target); // opens the dialog
    const std::shared_ptr<Element>& getElement() const { return original.element; }

    void drawEditedCopy(); // called with the level's drawing, so that it covers no widget

    void updateSelf() override;
    void messageBecomeInvisible() override;

protected:
    ElementWindow(LevelEditor& editor, const std::string& name, const std::string& title, int width,
                  int height);

    void addSubDialog(Form& dialog); // it closes with this one

private:
    virtual void startEditing(std::shared_ptr<Element> copy) = 0;
    virtual std::shared_ptr<Element> makeResult() = 0;

    LevelEditor& editor;
    ElementLayerPair original;
    std::vector<Form*> subDialogs;
};

// Derived dialogs bind their fields to `edited`, or to variables of their own, which the two hooks
// carry from and to the element.
template <class Kind>
class ElementWindowOf : public ElementWindow {
protected:
    using ElementWindow::ElementWindow;

    virtual void getElementVars() {}
    virtual void setElementVars(Kind& result) {} // for the preview too

    std::shared_ptr<Kind> edited;

private:
    void startEditing(std::shared_ptr<Element> copy) final
    {
        edited = std::static_pointer_cast<Kind>(std::move(copy));
        getElementVars();
    }

    std::shared_ptr<Element> makeResult() final
    {
        std::shared_ptr<Element> result = edited->clone();
        setElementVars(static_cast<Kind&>(*result));
        return result;
    }
};
