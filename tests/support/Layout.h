#pragma once

#include "graphics/text/Font.h"
#include "gui/buttons/MenuButton.h"
#include "gui/buttons/TextButton.h"
#include "gui/buttons/ToggleButtonGroup.h"
#include "gui/scrolling/TextBox.h"
#include "gui/widgets/Dialog.h"
#include "gui/widgets/GroupBox.h"
#include "gui/widgets/Label.h"
#include "gui/widgets/Slider.h"
#include "gui/widgets/WidgetDrawing.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

namespace support {

inline bool isInside(const BGUI::Window& part, const BGUI::Window& whole)
{
    return part.getLeft() >= whole.getLeft() && part.getTop() >= whole.getTop() &&
           part.getRight() <= whole.getRight() && part.getBottom() <= whole.getBottom();
}

// Returns the width or the height of what two areas have in common, whichever is less.
inline int overlap(const BGUI::ClipRect& a, const BGUI::ClipRect& b)
{
    return std::min(std::min(a.right, b.right) - std::max(a.left, b.left),
                    std::min(a.bottom, b.bottom) - std::max(a.top, b.top));
}
inline int overlap(const BGUI::Window& a, const BGUI::Window& b)
{
    return overlap(BGUI::screenRect(a), BGUI::screenRect(b));
}

// Returns where the letters of a window's title end; its top if it has none.
inline int titleBottom(const BGUI::Window& window)
{
    const auto* titled = dynamic_cast<const BGUI::FancyWindow*>(&window);
    if (!titled || titled->getTitleRight() <= (titled->getLeft() + titled->getRight()) / 2)
        return window.getTop();
    return titled->getTitleTop() + titled->getTitleFont()->getHeightPix();
}

// A slider has space above its ends for words.
inline bool isOnSlider(const BGUI::Window& label, const BGUI::Window& slider)
{
    return dynamic_cast<const BGUI::Label*>(&label) && dynamic_cast<const BGUI::Slider*>(&slider);
}

// Checks that the visible parts of a window lie inside it, below its title, and beside each other. They
// may overlap by a quarter of their height, because texts and pictures have some space around them.
// Panels, groups that fill the window, and dialogs may cover other parts.
inline void checkParts(const BGUI::Window& window)
{
    std::vector<const BGUI::Window*> parts;
    for (const BGUI::Window* part : window.getChildren()) {
        if (!part->isVisible() || part->getTransition() || isInside(window, *part) ||
            dynamic_cast<const BGUI::GroupBox*>(part) || dynamic_cast<const BGUI::Dialog*>(part))
            continue;
        SCOPED_TRACE(testing::Message() << window.getName() << ": " << part->getName() << " at "
                                        << part->getPixPosX() << ", " << part->getPixPosY());
        EXPECT_TRUE(isInside(*part, window)) << "sticks out of its window";
        EXPECT_LE(titleBottom(window) - part->getTop(), std::max(part->getPixHeight() / 4, 12))
            << "covers the title";
        for (const BGUI::Window* other : parts) {
            if (isOnSlider(*part, *other) || isOnSlider(*other, *part))
                continue;
            EXPECT_LE(4 * overlap(*part, *other),
                      std::min(part->getPixHeight(), other->getPixHeight()))
                << "covers " << other->getName();
        }
        parts.push_back(part);
    }
    const BGUI::Window* yes = window.getChild("yes");
    const BGUI::Window* no = window.getChild("no");
    if (yes && no) {
        EXPECT_LT(yes->getLeft(), no->getLeft())
            << "\"yes\" is not on the left, as in other questions";
    }
}

// Checks that a screen or dialog stands in the middle of the display.
inline void checkIsCentred(const BGUI::Window& window)
{
    EXPECT_NEAR(window.getLeft() + window.getRight(), BGUI::display.width, 4)
        << window.getName() << " is not in the middle";
    EXPECT_NEAR(window.getTop() + window.getBottom(), BGUI::display.height, 4)
        << window.getName() << " is not in the middle";
}

// Checks that a text is there, and that it doesn't lack the name or number with which it begins or ends.
inline void checkText(const std::string& text)
{
    EXPECT_NE(text, "#####") << "a text is missing in the game's strings";
    EXPECT_FALSE(text.starts_with('\n') || text.ends_with(' '))
        << "a name or a number is missing in \"" << text << '"';
}

// Checks the parts of every visible dialog and form, and that every text box and button holds its
// whole text.
inline void checkLayout(const BGUI::Window& window)
{
    if (!window.isVisible())
        return;
    if (const auto* box = dynamic_cast<const BGUI::TextBox*>(&window)) {
        EXPECT_LE(box->getContentHeight(), box->getPixHeight())
            << "its box is too small for: " << box->getText();
        checkText(box->getText());
    }
    if (const auto* label = dynamic_cast<const BGUI::Label*>(&window))
        checkText(label->getText());
    if (const auto* button = dynamic_cast<const BGUI::TextButton*>(&window)) {
        const BGUI::Font& font = *button->getFont();
        const int room = button->getPixWidth() - 20;
        if (button->getDrawUsingMultiline())
            EXPECT_LT(font.getMultilineHeight(button->getText(), 0, room, 0, 2, 1, -1),
                      button->getPixHeight())
                << "its button is too small for: " << button->getText();
        else
            EXPECT_LT(font.getStringWidth(button->getText()), room)
                << "its button is too small for: " << button->getText();
        checkText(button->getText());
    }
    if (const auto* button = dynamic_cast<const BGUI::MenuButton*>(&window)) {
        EXPECT_LE(button->getFont()->getStringWidth(button->getText()), button->getPixWidth())
            << "its button is too small for: " << button->getText();
    }
    if (dynamic_cast<const BGUI::FancyWindow*>(&window) ||
        dynamic_cast<const BGUI::ToggleButtonGroup*>(&window))
        checkParts(window);
    if (dynamic_cast<const BGUI::GroupBox*>(&window)) {
        for (const BGUI::Window* part : window.getChildren().front()->getChildren())
            EXPECT_TRUE(isInside(*part, window)) << part->getName() << " sticks out of its panel";
    }
    for (const BGUI::Window* child : window.getChildren())
        checkLayout(*child);
}

}
