#pragma once

namespace BGUI {

// Returns whether the byte continues a UTF-8 character rather than starting one.
constexpr bool isContinuation(char byte)
{
    return (static_cast<unsigned char>(byte) & 0xc0) == 0x80;
}

}
