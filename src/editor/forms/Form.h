#pragma once

#include "editor/forms/Field.h"
#include "editor/forms/Widgets.h"
#include "gui/widgets/FancyWindow.h"

// The base of the editors' dialogs: a small, draggable frame with a table of fields. It starts hidden
// in the middle of the screen, and takes every press while it is open.
//
//     GridWindow::GridWindow(Window& editor) : Form(editor, "grid", "Grid", 300, 200)
//     {
//         addFields({
//             {"Size", Field::integer, {20, 40}, bindTo(grid.size)},
//             {"Name", Field::text, {20, 90}, bindTo(level, &Level::getName, &Level::setName)},
//         });
//         addOkCancel([this] { return apply(grid); });
//     }
//
// `open` fills the widgets through the getters. "Ok" calls the setters and then the action.
class Form : public BGUI::FancyWindow {
public:
    using Place = BGUI::Placement;

    Form(BGUI::Window& parent, const std::string& name, const std::string& title, int width,
         int height);

    // Loads the fields, shows the form above its siblings and gives it the keys. A text that is the only
    // field can be typed at once.
    void open();
    void close(); // hides the form and gives the keys to the dialog below it

    // A panel stays open beside the work, and takes only the presses that hit it.
    void makePanel(int x, int y);
    bool isPanel() const { return panel; }
    static Form*
    topmostDialog(const BGUI::Window& parent); // null if none is open; panels don't count

    void addFields(std::vector<Field> table);
    void clearFields();

    // Enter and Escape act as these buttons. The form stays open if `accept` returns false.
    void addOkCancel(std::function<bool()> accept, const std::string& okCaption = "Ok",
                     Widgets::Action onCancel = {});

    void load();

    // Calls the setters of the fields that the user has changed since `load`, in table order, so a
    // value is never rounded by being shown. A list without a selection and a number that is not
    // finite keep the old value. Returns whether any field has been changed.
    bool store();

    void messageCallback(BGUI::DEvent& event) override;
    void messageActivate() override;
    void messageDeactivate() override;

protected:
    void closeAndRun(Widgets::Action action); // the action may open the form again

    Widgets widgets{*this};      // for everything that is not a field
    Widgets::Action enterAction; // these two may be empty
    Widgets::Action escapeAction;

private:
    struct Row {
        Field field;
        BGUI::Window* widget = nullptr;
        Binding::Value loaded; // what the widget held after `load`
        bool changed = false;
    };

    BGUI::Window& addWidget(const Field& field);

    Widgets fieldWidgets{*this};
    std::vector<Row> rows;
    BGUI::Watch<BGUI::Window> lastActive; // the field that had the keys when the form lost them
    bool panel = false;
};
