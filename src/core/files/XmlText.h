#pragma once

#include <string>
#include <string_view>

namespace BGUI {

// A text from outside as the XML parser can safely take it, byte for byte in UTF-8. The parser
// calls itself for each level of elements, so a text that nests too deep ends where it does, and it
// trusts character references, so those that it would misread end the text too. What is cut short
// then fails to parse.
std::string makeSafeXmlText(std::string_view text);

}
