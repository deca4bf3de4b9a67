/*
 * Chooses by the current language which strings file to load and whether titles get a translation.
 */
#include "core/text/Languages.h"

#include <array>

namespace BGUI {

const char* Languages::getStringsFile() const
{
    // In the order of the Language enum, which indexes it: german is 2 and selects the third name.
    static constexpr std::array files = {
        "english_strings.xml",  "french_strings.xml", "german_strings.xml",  "italian_strings.xml",
        "japanese_strings.xml", "polish_strings.xml", "russian_strings.xml", "spanish_strings.xml",
    };
    // The setter accepts any int, so an index outside the enum falls back to the English file.
    const bool isKnown = language >= english && language <= spanish;
    return files[isKnown ? language : english];
}

bool Languages::showTitleTranslation() const
{
    return language == german || language == japanese || language == polish || language == spanish;
}

}
