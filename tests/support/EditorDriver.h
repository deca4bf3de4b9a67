#pragma once

#include "editor/forms/Form.h"
#include "screens/Player.h"
#include "support/Labels.h"

#include <bit>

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
        step(2);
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

    // Checks the layout of an open form and that all of it is in sight, and keeps a picture.
    void inspect(const std::string& formName)
    {
        look("editor_" + formName);
        Form& form = shown<Form>(formName);
        EXPECT_TRUE(isInside(form, root())) << formName << " sticks out of the screen";
        EXPECT_TRUE(isInFront(form)) << formName << " is covered, or shows what lies behind it";
    }

    using Values = std::vector<std::pair<std::string, double>>; // by the fields' names

    void expectValues(const std::string& formName, const Values& entered)
    {
        const Values kept = valuesIn(formName);
        ASSERT_EQ(kept.size(), entered.size());
        for (std::size_t i = 0; i < kept.size(); ++i)
            EXPECT_EQ(kept[i].second, entered[i].second)
                << formName << " loses what is entered into \"" << kept[i].first << "\"";
    }

    // Enters numbers into a form, and checks that they are there when it opens again. The first field
    // gets the largest number. Each box is ticked in some rounds only, and no two in the same ones, so
    // two fields that share a value are noticed. Returns what was entered last.
    Values checkForm(const std::string& formName, const std::function<void()>& open)
    {
        open();
        inspect(formName);
        Values entered = valuesIn(formName);
        for (int round = std::bit_width(entered.size() + 1); round-- > 0;) {
            enterNumbers(shown(formName), round);
            entered = valuesIn(formName);
            hit(formName, "Ok");
            open();
            expectValues(formName, entered);
        }
        hit(formName, "Ok");
        return entered;
    }

    // Checks that each background which an editor offers has the colour that its name promises.
    void checkBackgrounds(const std::function<void(const char*)>& choose)
    {
        const auto colourOf = [&](const char* name) {
            choose(name);
            return draw().pixel(700, 600); // beside what is edited
        };
        for (const auto& [name, channel] : {std::pair("Red", 0), {"Green", 1}, {"Blue", 2}}) {
            const Pixel colour = colourOf(name);
            const auto strongest = std::max_element(colour.begin(), colour.begin() + 3);
            EXPECT_EQ(strongest - colour.begin(), channel) << "the background isn't " << name;
        }
        EXPECT_GT(colourOf("White"), colourOf("Grey"));
        EXPECT_GT(colourOf("Grey"), colourOf("Black"));
    }

    // Whether some label in sight has this text in it.
    bool says(const std::string& text)
    {
        return std::ranges::any_of(labelsIn(root()), [&](const BGUI::Label* label) {
            return label->getText().find(text) != std::string::npos;
        });
    }

    // Draws the editor, and returns the middle of the screen, which no panel covers.
    std::vector<Pixel> middle()
    {
        draw();
        return pixelsIn({430, 300, 600, 460});
    }

private:
    Values valuesIn(const std::string& formName)
    {
        Values values;
        for (const BGUI::Window* widget : shown(formName).getChildren())
            if (const auto* input = dynamic_cast<const BGUI::TextInput*>(widget))
                values.emplace_back(input->getName(), input->getTextDouble());
            else if (const auto* box = dynamic_cast<const BGUI::CheckBox*>(widget))
                values.emplace_back(box->getName(), box->getSelected());
            else if (const auto* slider = dynamic_cast<const BGUI::Slider*>(widget))
                values.emplace_back(slider->getName(), slider->getSliderValue());
            else if (const auto* list = dynamic_cast<const BGUI::ListBox*>(widget))
                values.emplace_back(list->getName(), list->getSelected());
        return values;
    }

    // Enters another number into each field, and ticks each box in other rounds than the rest.
    static void enterNumbers(const BGUI::Window& form, int round)
    {
        int number = 0;
        for (BGUI::Window* widget : form.getChildren()) {
            if (auto* input = dynamic_cast<BGUI::TextInput*>(widget))
                input->setText(++number + round);
            else if (auto* box = dynamic_cast<BGUI::CheckBox*>(widget))
                box->setSelected((++number >> round) & 1);
            else if (auto* slider = dynamic_cast<BGUI::Slider*>(widget))
                slider->setSliderValue((++number >> round) & 1 ? 0.25 : 0.75);
            else if (auto* list = dynamic_cast<BGUI::ListBox*>(widget))
                list->setSelected((list->getSelected() + 1) % list->getNumItems());
        }
    }
};

}
