#pragma once

#include <string>
#include <string_view>

namespace BGUI {

// Returns a UTF-8 version of untrusted text that is safe for the XML parser. The parser recurses
// for each level of elements, compares each attribute with all others of its element and trusts
// character references. So the text is cut off where it nests too deeply, has too many attributes or a
// malformed reference. A text that was cut off then fails to parse.
std::string makeSafeXmlText(std::string_view text);

}
