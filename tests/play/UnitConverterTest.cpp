#include "play/UnitConverter.h"

#include <gtest/gtest.h>

#include <cmath>

TEST(UnitConverterTest, ChoosesTheUnitThatGivesAShortNumber)
{
    const struct {
        double metres;
        bool abbreviated;
        const char* text;
    } cases[] = {
        {0.2189, true, "21.9cm"},
        {999.4, false, "999 metres"},
        {999.6, true, "1km"},
        {2e-9, true, "2nm"},
        {2e-3, true, "2mm"},
        {2e6, true, "2Mm"},
        {2e9, true, "2Gm"},
        {3.086e19, true, "1kpc"},
        {1e13, false, "66.8 astronomical units"},
        {1e40, false, "3.24e+05 exaparsecs"},
        {0, true, "0"},
        {-1, true, "0"},
        {NAN, false, "0"},
    };
    for (const auto& [metres, abbreviated, text] : cases)
        EXPECT_EQ(UnitConverter::instance().metersToDisplay(metres, abbreviated), text);
}

TEST(UnitConverterTest, EveryUnitHasBothTexts)
{
    for (double metres = 1e-12; metres < 1e36; metres *= 5) {
        for (const bool abbreviated : {false, true})
            EXPECT_EQ(UnitConverter::instance().metersToDisplay(metres, abbreviated).find('#'),
                      std::string::npos)
                << metres;
    }
}
