/*
 * Formats counts for display, with the separator and the money phrases taken from the string
 * table.
 */
#include "core/text/StringTable.h"
#include "core/text/Text.h"

namespace BGUI {

std::string intToCommaString(int n)
{
    const std::string separator = StringTable::instance().getString("digitgroupseparator");
    std::string text = intToString(n);
    // Positions count from the end of the text, so earlier inserts don't disturb later ones:
    // 1234567 becomes 1,234567 and then 1,234,567.
    if (n >= 1000000000)
        text.insert(text.size() - 9, separator);
    if (n >= 1000000)
        text.insert(text.size() - 6, separator);
    if (n >= 1000)
        text.insert(text.size() - 3, separator);
    return text;
}

std::string intToFrancs(int n)
{
    return StringTable::instance().getString(n == 1 ? "numfrancssingular" : "numfrancsplural",
                                             intToCommaString(n));
}

}
