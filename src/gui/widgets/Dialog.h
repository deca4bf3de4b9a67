#pragma once

#include "gui/Listener.h"
#include "gui/widgets/FancyWindow.h"

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace BGUI {

class Label;
class TextBox;
class TextButton;

// Where a widget stands: pixels counted inwards from the edges that the alignment names.
struct Placement {
    int x = 0;
    int y = 0;
    int horizontal = Window::alignLeft;
    int vertical = Window::alignTop;

    static constexpr Placement topLeft(int x, int y) { return {x, y}; }
    static constexpr Placement topRight(int x, int y) { return {x, y, Window::alignRight}; }
    static constexpr Placement top(int y) { return {0, y, Window::alignCentre}; }
    static constexpr Placement bottomLeft(int x, int y)
    {
        return {x, y, Window::alignLeft, Window::alignBottom};
    }
    static constexpr Placement bottomRight(int x, int y)
    {
        return {x, y, Window::alignRight, Window::alignBottom};
    }
    static constexpr Placement bottom(int y)
    {
        return {0, y, Window::alignCentre, Window::alignBottom};
    }

    void apply(Window& window) const;
};

// A modal window in the big frame: it is centred in its parent, starts hidden, dims the screen behind
// it and takes every press while it shows. It owns the widgets that it makes:
//
//     Question::Question() : Dialog("question", 420, 220)
//     {
//         addText(localText("confirmexit"), Placement::top(16), 370, 96);
//         addButton("yes", Placement::bottomLeft(26, 26), 180, [this] { yesAction(); });
//     }
class Dialog : public FancyWindow, public Listener {
public:
    // How much of the screen behind the dialog is hidden, from 0 to 1.
    static constexpr double undimmed = 0;
    static constexpr double dimmed = 0.75;
    static constexpr double blackedOut = 1;

    Dialog(const std::string& name, int width, int height, double dimming = dimmed);
    ~Dialog() override;

    void setDimming(double newDimming) { dimming = newDimming; }

    // A dialog that another one hides completely is not drawn.
    void setCoveredInfront(bool on) { covered = on; }
    bool isCoveredInfront() const { return covered; }

    // Sub-windows slide in from above. A sub-window covers its opener from the end of that
    // transition until it is closed. Returns null if there is no screen of that name.
    Window* openSubWindow(const std::string& name);
    void closeSubWindow(); // called on the sub-window; its opener becomes active again

    void draw() override;
    void transitionFinished(bool isIn) override;
    void buttonReleased(Button* button) override; // runs the button's action

protected:
    // Makes a widget and adds it to `holder`, which is the dialog or a window inside it.
    template <class Widget, class... Arguments>
    Widget& addTo(Window& holder, Placement place, Arguments&&... arguments)
    {
        auto widget = std::make_unique<Widget>(std::forward<Arguments>(arguments)...);
        Widget& result = *widget;
        place.apply(result);
        holder.addWindow(&result);
        widgets.push_back(std::move(widget));
        return result;
    }

    template <class Widget, class... Arguments>
    Widget& add(Placement place, Arguments&&... arguments)
    {
        return addTo<Widget>(*this, place, std::forward<Arguments>(arguments)...);
    }

    // The key of the caption is also the button's window name.
    TextButton& addButton(const std::string& key, Placement place, int width,
                          std::function<void()> action, const std::string& tooltipKey = {});
    Label& addLabel(const std::string& text, Placement place);
    TextBox& addText(const std::string& text, Placement place, int width, int height); // centred

    void setAction(Button& button, std::function<void()> action); // runs on a release

private:
    double dimming;
    bool covered = false;
    Watch<Window> opener; // of a sub-window; always a Dialog
    std::vector<std::unique_ptr<Window>> widgets;
    std::vector<std::pair<const Button*, std::function<void()>>> actions;
};

// Covers the whole screen with the overlay colour.
void dimScreen(double opacity);

// Short for StringTable::instance().getString.
std::string localText(const std::string& key, const std::string& first = {},
                      const std::string& second = {});

}
