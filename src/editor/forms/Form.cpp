/*
 * Shows bound values in widgets and carries the user's changes back. Adding fields creates a
 * widget and a row for each; loading runs the getters and notes what each widget then holds, and
 * storing compares against that note to decide which setters to call. "Ok" stores before it runs
 * the accept action, so the action works with the new values. Opening, closing and the activation
 * messages pass the keyboard between the form, its fields and its siblings.
 */
#include "editor/forms/Form.h"

#include "core/text/Text.h"
#include "gui/input/DEvent.h"
#include "gui/widgets/Slider.h"
#include "platform/KInput.h"

#include <cmath>

using namespace BGUI;

namespace {

constexpr int labelHeight = 18; // pixels from a label's top to its widget

// The number kinds need a binding that holds a double, and text needs one that holds a string;
// std::get throws on a mismatch.
std::string toText(Field::Kind kind, const Binding::Value& value)
{
    switch (kind) {
    case Field::integer:
        return intToString(roundToInt(std::get<double>(value)));
    case Field::decimal:
        return doubleToString(std::get<double>(value));
    case Field::shortDecimal:
        return doubleToStringRemoveZeros(std::get<double>(value));
    case Field::scientific:
        return doubleToStringScientific(std::get<double>(value));
    default:
        return std::get<std::string>(value);
    }
}

// The casts are unchecked, so the kinds here, in read and in addWidget have to agree on the
// widget's class. A new kind needs a look at all three.
void show(Field::Kind kind, Window& widget, const Binding::Value& value)
{
    if (kind == Field::checkBox) {
        static_cast<CheckBox&>(widget).setSelected(std::get<double>(value) != 0);
    } else if (kind == Field::choice) {
        auto& list = static_cast<ListBox&>(widget);
        list.setMustBeSelected(false); // a value that is no row marks none
        list.setSelected(roundToInt(std::get<double>(value)));
        list.setMustBeSelected(true);
    } else if (kind == Field::slider) {
        static_cast<Slider&>(widget).setSliderValue(std::get<double>(value));
    } else {
        auto& input = static_cast<TextInput&>(widget);
        input.setText(toText(kind, value));
        input.moveCursorToEnd();
    }
}

// Returns the text of a text input, whatever its kind, and a number for the other widgets.
Binding::Value read(Field::Kind kind, const Window& widget)
{
    if (kind == Field::checkBox)
        return double(static_cast<const CheckBox&>(widget).getSelected());
    if (kind == Field::choice)
        return double(static_cast<const ListBox&>(widget).getSelected());
    if (kind == Field::slider)
        return static_cast<const Slider&>(widget).getSliderValue();
    return static_cast<const TextInput&>(widget).getText();
}

void write(const Field& field, const Binding::Value& entered)
{
    if (field.kind == Field::text)
        return field.value.set(entered);

    // The number kinds of text input still deliver text, which is converted here. The other
    // widgets deliver a number already.
    const auto* text = std::get_if<std::string>(&entered);
    const double number = text ? stringToDouble(*text) : std::get<double>(entered);
    // A negative number is refused only for a list, where it is no row; a decimal field may well
    // store -3.
    if (std::isfinite(number) && !(field.kind == Field::choice && number < 0))
        field.value.set(number);
}

}

Form::Form(Window& parent, const std::string& name, const std::string& title, int width, int height)
    : FancyWindow(small, false, "")
{
    setName(name);
    setTitle(title);
    setTitleTopMargin(12);
    setPixSize(width, height);
    setCenterX();
    setCenterY();
    setDraggable(true);
    setFullScreenContains(true);
    setVisible(false);
    parent.addWindow(this);
}

void Form::open()
{
    load();
    // The loop runs over a copy, so it stays valid even if a sibling reacts by changing the
    // parent's children.
    for (Window* sibling : std::vector(getParent()->getChildren()))
        sibling->setActive(false);
    // This form is one of those siblings, so the loop may have made it remember a field.
    // Forgetting it after the loop and before the activation keeps an old field from getting the
    // keys back.
    lastActive = {};
    setVisible(true);
    setActive(true);
    getParent()->moveChildToTop(this);
    if (rows.size() == 1 && rows[0].field.kind == Field::text)
        rows[0].widget->setActive(true);
}

void Form::close()
{
    setVisible(false);
    setActive(false); // or the shortcut that opens it again would be typed into its field
    // The search counts visible forms only, so this form has to be hidden first or it could find
    // itself.
    if (Form* below = topmostDialog(*getParent()))
        below->setActive(true);
}

Form* Form::topmostDialog(const Window& parent)
{
    for (Window* child : parent.getChildren()) // topmost first
        if (auto* form = dynamic_cast<Form*>(child); form && form->isVisible() && !form->isPanel())
            return form;
    return nullptr;
}

void Form::messageCallback(DEvent& event)
{
    FancyWindow::messageCallback(event);
    if (event.type != DEvent::keyPressed)
        return;
    if (event.key == keyEnter && enterAction)
        enterAction();
    else if (event.key == keyEscape && escapeAction)
        escapeAction();
}

// Menus and other dialogs take the keys while they are in use. Then the user goes on typing in the same
// field.
void Form::messageActivate()
{
    // A child that is already active keeps the keys, for instance when the user has clicked
    // another field.
    if (lastActive && std::ranges::none_of(getChildren(), &Window::isActive))
        lastActive->setActive(true);
}

void Form::messageDeactivate()
{
    // If no child is active, nothing is remembered, and the next activation leaves the fields
    // alone.
    const auto active = std::ranges::find_if(getChildren(), &Window::isActive);
    lastActive = active != getChildren().end() ? *active : nullptr;
}

void Form::closeAndRun(Widgets::Action action)
{
    // Closing comes first, because an action that opens this form again would otherwise see it
    // hidden right afterwards.
    close();
    if (action)
        action();
}

void Form::makePanel(int x, int y)
{
    panel = true;
    setFullScreenContains(false);
    setPixAlPos(x, y);
}

void Form::addFields(std::vector<Field> table)
{
    for (Field& field : table) {
        Window& widget = addWidget(field);
        // This gives the row something to compare with before the first load, so a store without a
        // load leaves untouched fields alone.
        const Binding::Value initial = read(field.kind, widget);
        rows.push_back({std::move(field), &widget, initial});
    }
}

Window& Form::addWidget(const Field& field)
{
    // A field at y 40 has its label there and its widget at 58. Without a label the widget moves
    // up to 40, and a check box draws its own caption.
    Place place = {field.place.x, field.place.y};
    if (field.kind == Field::checkBox)
        return fieldWidgets.addCheckBox(field.label, place);

    if (!field.label.empty()) {
        fieldWidgets.addLabel(field.label, place);
        place.y += labelHeight;
    }
    if (field.kind == Field::slider) {
        auto& slider = fieldWidgets.add<Slider>(place, Slider::small);
        slider.setName(field.label);
        slider.setPixWidth(field.place.width);
        return slider;
    }
    if (field.kind == Field::choice) {
        auto& list =
            fieldWidgets.addList(field.label, place, field.place.width, field.place.height);
        for (const std::string& choice : field.choices)
            list.addItem(choice);
        return list;
    }
    auto& input = fieldWidgets.addInput(field.label, place, field.place.width);
    // Text and scientific fields accept any characters, so write has to cope with input that is no
    // number.
    input.setIntsOnly(field.kind == Field::integer);
    input.setFloatsOnly(field.kind == Field::decimal || field.kind == Field::shortDecimal);
    return input;
}

void Form::clearFields()
{
    // The rows point to the widgets, so the two are cleared together. Buttons and other widgets
    // outside the table stay.
    rows.clear();
    fieldWidgets.clear();
}

void Form::addOkCancel(std::function<bool()> accept, const std::string& okCaption,
                       Widgets::Action onCancel)
{
    // The setters have already run when accept is asked. If it returns false the form stays open,
    // but the bound values keep what was entered.
    enterAction = [this, accept] {
        store();
        if (accept())
            close();
    };
    escapeAction = [this, onCancel] { closeAndRun(onCancel); };
    widgets.addButton(okCaption, Place::bottomRight(100, 20), 70, enterAction);
    widgets.addButton("Cancel", Place::bottomRight(20, 20), 70, escapeAction);
}

void Form::load()
{
    for (Row& row : rows) {
        show(row.field.kind, *row.widget, row.field.value.get());
        // Reading the widget back catches the rounding of the display. If 0.12345678 is shown as
        // "0.123457", that text is what later counts as unchanged, and the exact value survives.
        row.loaded = read(row.field.kind, *row.widget);
        row.changed = false;
    }
}

bool Form::store()
{
    bool anyChanged = false;
    for (Row& row : rows) {
        const Binding::Value entered = read(row.field.kind, *row.widget);
        row.changed |= entered != row.loaded; // stays set, so that typing the old text back counts
        // The flag falls only in load, so a changed field is written again by each further store.
        if (row.changed)
            write(row.field, entered);
        anyChanged |= row.changed;
    }
    return anyChanged;
}
