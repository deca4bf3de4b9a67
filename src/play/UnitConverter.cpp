/*
 * Picks the largest unit that the length fills, going down a table, and joins the number, rounded
 * to three digits, to the unit's text from the string table.
 */
#include "play/UnitConverter.h"

#include "core/text/StringTable.h"

#include <cstdio>

namespace {

struct Unit {
    const char* name; // the text keys are this with "_abr" and "_full"
    double metres;
};
// Must stay in descending order, since the search takes the first unit that fits.
constexpr Unit unitsFromLargest[] = {
    {"exaparsec", 3.086e34},
    {"petaparsec", 3.086e31},
    {"teraparsec", 3.086e28},
    {"gigaparsec", 3.086e25},
    {"megaparsec", 3.086e22},
    {"kiloparsec", 3.086e19},
    {"parsec", 3.086e16},
    {"kiloastronomicalunit", 1.496e14},
    {"astronomicalunit", 1.496e11},
    {"gigameters", 1e9},
    {"megameters", 1e6},
    {"kilometers", 1000},
    {"meters", 1},
    {"centimeters", 0.01},
    {"millimeters", 0.001},
    {"micrometers", 1e-6},
    {"nanometers", 1e-9},
    {"picometers", 1e-12},
};

// A length that three digits would round to 1000 of a unit shows as 1 of the next unit.
constexpr double threshold = 0.9995;

}

std::string UnitConverter::metersToDisplay(double metres, bool abbreviated) const
{
    for (const Unit& unit : unitsFromLargest) {
        // 999.6 metres are 0.9996 of a kilometre and show as 1, while 999.4 stay 999 metres. Zero
        // and negative lengths match no unit.
        if (unit.metres * threshold <= metres)
            return metersUnitDisplay(metres, unit.metres, unit.name, abbreviated);
    }
    return "0";
}

std::string UnitConverter::metersUnitDisplay(double metres, double unitSize,
                                             const std::string& unitName, bool abbreviated) const
{
    char number[80];
    // The full name needs the space that the abbreviation goes without. From 999.5 of the largest
    // unit on, the format switches to an exponent, as in 1e+03.
    std::snprintf(number, sizeof number, abbreviated ? "%.3g" : "%.3g ", metres / unitSize);
    const std::string key = unitName + (abbreviated ? "_abr" : "_full");
    return number + BGUI::StringTable::instance().getString(key);
}
