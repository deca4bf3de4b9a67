#pragma once

#include "editor/forms/Form.h"
#include "screens/Player.h"
#include "support/Labels.h"

namespace support {

// The whole game in developer mode, with the moves that a developer makes in an editor.
class EditorDriver : public Player {
public:
    using Key = host::Key;

    // Opens the editor of that screen name from the main menu.
    void openEditor(const std::string& screenName)
    {
        if (!findShown(screenName))
            type("wunplax");
        settle();
        choose(screenName);
    }

    // Clicks the topmost visible widget of that name, or that of a window.
    void hit(const std::string& name)
    {
        tap(shown(name));
        step(2);
    }

    void hit(const std::string& window, const std::string& name)
    {
        const BGUI::Window* widget = shown(window).getChild(name);
        if (!widget)
            throw std::runtime_error(window + " has no widget " + name);
        tap(*widget);
        step(2);
    }

    // Replaces the text of an input.
    void fill(BGUI::TextInput& input, const std::string& text)
    {
        tap(input);
        input.moveCursorToEnd();
        for (std::size_t left = input.getText().size(); left > 0; --left)
            key(Key::backspace);
        type(text);
        step();
    }

    void fill(const std::string& name, const std::string& text)
    {
        fill(shown<BGUI::TextInput>(name), text);
    }

    // Selects a row without scrolling to it first.
    void pickRow(const std::string& list, const std::string& row)
    {
        shown<BGUI::ListBox>(list).setSelected(row);
        step();
    }

    void stroke(int x1, int y1, int x2, int y2)
    {
        press(x1, y1);
        drag(x2, y2);
        release(x2, y2);
    }

    static Key letter(char capital) { return Key(int(Key::a) + capital - 'A'); }

    void holding(Key held, const std::function<void()>& moves)
    {
        input().key(held, true);
        moves();
        input().key(held, false);
        step();
    }

    void control(char capital)
    {
        holding(Key::leftControl, [&] { key(letter(capital)); });
        step();
    }

    // Keeps a picture of an open form, and checks its layout and that all of it is in sight.
    void inspect(const std::string& formName)
    {
        look("editor_" + formName);
        Form& form = shown<Form>(formName);
        EXPECT_TRUE(isInside(form, root()) && isInFront(form)) << formName;
        checkLabels(form);
        const BGUI::Window* ok = form.getChild("Ok");
        const BGUI::Window* cancel = form.getChild("Cancel");
        if (ok && cancel) {
            EXPECT_LT(ok->getLeft(), cancel->getLeft()) << formName;
        }
    }

    using Values = std::vector<std::pair<std::string, double>>; // by the fields' names

    // Inspects the form that `open` opens, and enters something else into every field. All of it must be
    // there when the form opens again. Neighbouring check boxes are changed one after the other, to see
    // that each has a value of its own. Returns what was entered last.
    Values checkForm(const std::string& formName, const std::function<void()>& open)
    {
        Values entered;
        for (int round = 0; round < 3; ++round) {
            open();
            if (round == 0)
                inspect(formName);
            else
                EXPECT_EQ(valuesIn(shown(formName)), entered) << formName;

            int field = 0;
            int boxes = 0;
            for (BGUI::Window* widget : shown(formName).getChildren()) {
                if (auto* box = dynamic_cast<BGUI::CheckBox*>(widget)) {
                    box->setSelected(box->getSelected() != (boxes++ % 2 == round));
                } else if (round > 0) {
                    continue;
                } else if (auto* input = dynamic_cast<BGUI::TextInput*>(widget)) {
                    if (++field == input->getTextDouble())
                        ++field;
                    input->setText(field);
                } else if (auto* list = dynamic_cast<BGUI::ListBox*>(widget)) {
                    EXPECT_GT(list->getPixHeight(), 2 * list->getFont()->getHeightPix());
                    list->setSelected((list->getSelected() + 1) % list->getNumItems());
                }
            }
            entered = valuesIn(shown(formName));
            hit(formName, "Ok");
        }
        return entered;
    }

    // Chooses every background of an editor, the red one last, and checks that each is as it is called.
    void checkBackgrounds(const std::function<void(const char*)>& choose)
    {
        choose("Grey");
        const Pixel grey = draw().pixel(700, 600);
        EXPECT_TRUE(grey[0] == grey[1] && grey[1] == grey[2] && grey[0] > 50 && grey[0] < 200);
        for (const auto& [name, colour] : {std::pair{"White", Pixel{255, 255, 255, 255}},
                                           {"Black", {0, 0, 0, 255}},
                                           {"Blue", {0, 0, 255, 255}},
                                           {"Green", {0, 255, 0, 255}},
                                           {"Red", {255, 0, 0, 255}}}) {
            choose(name);
            EXPECT_EQ(draw().pixel(700, 600), colour) << name;
        }
    }

    bool says(const std::string& text) // on some label
    {
        return std::ranges::count(labelsIn(root()), text, &BGUI::Label::getText) > 0;
    }

    // Draws the editor, and returns the middle of the screen, which no panel covers.
    std::vector<Pixel> middle()
    {
        draw();
        return pixelsIn({430, 300, 600, 460});
    }

    // Checks that the name of each widget stands above it or on its left.
    static void checkLabels(const BGUI::Window& form)
    {
        const std::vector<BGUI::Label*> labels = labelsIn(form);
        for (const BGUI::Window* widget : form.getChildren()) {
            const auto isItsName = [&](const BGUI::Label* label) {
                return label->getText() == widget->getName();
            };
            const auto isBeside = [&](const BGUI::Label* label) {
                const int height = label->getPixHeight();
                const int drop = widget->getTop() - label->getTop();
                const bool isAbove = std::abs(drop - height) <= height / 2 &&
                                     std::abs(widget->getLeft() - label->getLeft()) <= height;
                const bool isLeft =
                    std::abs(drop) <= height / 2 && label->getLeft() < widget->getLeft();
                return isItsName(label) && (isAbove || isLeft);
            };
            if (widget->isVisible() && !widget->getName().empty() &&
                std::ranges::any_of(labels, isItsName)) {
                EXPECT_TRUE(std::ranges::any_of(labels, isBeside))
                    << form.getName() << ": " << widget->getName();
            }
        }
    }

private:
    static Values valuesIn(const BGUI::Window& form)
    {
        Values values;
        for (const BGUI::Window* widget : form.getChildren())
            if (const auto* input = dynamic_cast<const BGUI::TextInput*>(widget))
                values.emplace_back(input->getName(), input->getTextDouble());
            else if (const auto* box = dynamic_cast<const BGUI::CheckBox*>(widget))
                values.emplace_back(box->getName(), box->getSelected());
            else if (const auto* list = dynamic_cast<const BGUI::ListBox*>(widget))
                values.emplace_back(list->getName(), list->getSelected());
        return values;
    }
};

}
