#pragma once

#include <string>
#include <string_view>

namespace BGUI {

// Returns a UTF-8 version of untrusted text that is safe for the XML parser. The parser recurses
// for each level of elements and trusts character references, so the text is cut off where it nests
// too deeply or has a malformed reference. A text that was cut off then fails to parse.
std::string makeSafeXmlText(std::string_view text);

}
