#pragma once

#include "editor/forms/Form.h"
#include "screens/Player.h"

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

    // Keeps a picture of an open form, and checks that it is on the screen and that its widgets
    // lie inside it without covering each other.
    void inspect(const std::string& formName)
    {
        look("editor_" + formName);
        const Form& form = shown<Form>(formName);
        EXPECT_TRUE(isInside(form, root())) << formName;
        for (const BGUI::Window* a : form.getChildren()) {
            EXPECT_TRUE(!a->isVisible() || isInside(*a, form)) << formName << ": " << a->getName();
            for (const BGUI::Window* b : form.getChildren())
                EXPECT_FALSE(a < b && overlap(*a, *b))
                    << formName << ": " << a->getName() << " and " << b->getName() << " at "
                    << a->getPixPosX() << ", " << a->getPixPosY();
        }
    }

private:
    static bool isInside(const BGUI::Window& a, const BGUI::Window& b)
    {
        return a.getLeft() >= b.getLeft() && a.getTop() >= b.getTop() &&
               a.getRight() <= b.getRight() && a.getBottom() <= b.getBottom();
    }

    static bool overlap(const BGUI::Window& a, const BGUI::Window& b)
    {
        return a.isVisible() && b.isVisible() && a.getLeft() < b.getRight() &&
               b.getLeft() < a.getRight() && a.getTop() < b.getBottom() &&
               b.getTop() < a.getBottom();
    }
};

}
