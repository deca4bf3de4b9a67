/*
 * Hands over from one screen to the next with three sets of effects, and looks at both screens in
 * the middle of the effects and long after them. The table holds what should be visible each time.
 */
#include "gui/HandOver.h"

#include "support/Toolkit.h"

#include <gtest/gtest.h>

using BGUI::Transition;
using BGUI::Window;

TEST(HandOverTest, BringsInTheNextScreenAfterBesideOrAboveTheLeavingOne)
{
    constexpr int middleOfTheEffects = 8;
    constexpr int longAfter = 50;

    support::Toolkit toolkit;
    const struct {
        const char* name;
        HandOver effects;
        bool isNextThereAtOnce;
        bool doesTheFirstStay;
    } cases[] = {
        {"after", {}, false, false},
        {"beside",
         {.out = Transition::opacityOut, .isTogether = true, .onTop = HandOver::leaving},
         true,
         false},
        {"above", HandOver::opening(0.25), true, true},
    };
    for (const auto& c : cases) {
        Window first;
        Window next;
        Window other;
        next.setName(c.name);
        for (Window* screen : {&next, &first, &other}) {
            screen->setPixSize(100, 100);
            toolkit.root().addWindow(screen);
        }
        // The next screen starts hidden and the first one active, so that what is seen and who is
        // active later is the work of the hand-over, which finds the next screen by its name.
        next.setVisible(false);
        first.setAlwaysActive(true);
        toolkit.step();

        EXPECT_EQ(handOver(first, c.name, c.effects), &next);
        toolkit.step(middleOfTheEffects);
        EXPECT_EQ(next.isVisible(), c.isNextThereAtOnce) << c.name;
        EXPECT_TRUE(first.isVisible()) << c.name;

        toolkit.step(longAfter);
        EXPECT_TRUE(next.isVisible()) << c.name;
        EXPECT_EQ(first.isVisible(), c.doesTheFirstStay) << c.name;
        EXPECT_FALSE(first.isAlwaysActive()) << c.name << ": the first screen is still active";
        EXPECT_TRUE(next.isAlwaysActive()) << c.name << ": the next screen hears no keys";

        // The value of onTop is the index here, so the order must match the enumeration. The first
        // entry is the bystander, which was added last.
        const Window* const tops[] = {&other, &first, &next}; // by HandOver::Top
        const auto& screens = toolkit.root().getChildren();
        // The children are listed from the front. Windows that are always on top don't count.
        EXPECT_EQ(*std::ranges::find_if_not(screens, &Window::isAlwaysOnTop), tops[c.effects.onTop])
            << c.name << ": the wrong screen is in front";
    }
}
