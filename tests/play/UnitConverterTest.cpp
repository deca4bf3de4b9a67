/*
 * Turns lengths in metres into texts through the shared converter and checks the number and the
 * unit, including lengths that can't exist and units whose text might be missing. The expected
 * unit names come from the string table, so the tests don't depend on their wording.
 */
#include "play/UnitConverter.h"

#include "core/text/StringTable.h"

#include <gtest/gtest.h>

#include <cmath>
#include <set>

namespace {

std::string display(double metres, bool abbreviated = true)
{
    return UnitConverter::instance().metersToDisplay(metres, abbreviated);
}

}

TEST(UnitConverterTest, ChoosesTheUnitThatGivesAShortNumber)
{
    // Rounding decides the unit: 999.4 gives 999 metres, but 999.6 would round to 1000 and becomes
    // 1 kilometre.
    const struct {
        double metres;
        bool abbreviated;
        const char* number;
        const char* unit; // its text key
    } cases[] = {
        {0.2189, true, "21.9", "centimeters_abr"},
        {999.4, false, "999 ", "meters_full"},
        {999.6, true, "1", "kilometers_abr"},
        {1e13, false, "66.8 ", "astronomicalunit_full"},
        {1e40, false, "3.24e+05 ", "exaparsec_full"},
    };
    for (const auto& [metres, abbreviated, number, unit] : cases)
        EXPECT_EQ(display(metres, abbreviated),
                  number + BGUI::StringTable::instance().getString(unit));
}

// The level editor's ruler has no length before its first use.
TEST(UnitConverterTest, AnImpossibleLengthIsShownAsZero)
{
    // NaN is neither above nor below zero, so a mere `metres <= 0` wouldn't catch it.
    for (const double metres : {0.0, -1.0, double(NAN)})
        EXPECT_EQ(display(metres), "0");
}

TEST(UnitConverterTest, ALengthAThousandTimesAsLongHasTheSameNumberOfAnotherUnit)
{
    constexpr double picometre = 1e-12;
    constexpr double parsec = 3.086e16;
    for (const double least :
         {2 * picometre, 2 * parsec}) { // the units between are other steps apart
        std::set<std::string> texts;
        for (int step = 0; step < 7; ++step) {
            const std::string text = display(least * std::pow(1000, step));
            EXPECT_TRUE(text.starts_with('2')) << text;
            // `second` is false if an earlier step gave the same text.
            EXPECT_TRUE(texts.insert(text).second) << text << " stands for two lengths";
        }
    }
}

TEST(UnitConverterTest, EveryUnitHasBothTexts)
{
    for (double metres = 1e-12; metres < 1e36; metres *= 5) {
        // A missing text shows up as number signs.
        for (const bool abbreviated : {false, true})
            EXPECT_EQ(display(metres, abbreviated).find('#'), std::string::npos)
                << "a text is missing for the unit of " << metres << " metres";
    }
}
