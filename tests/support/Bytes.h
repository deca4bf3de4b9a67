#pragma once

#include <bit>
#include <cstdint>
#include <string>

namespace support {

// A number as files hold it, its lowest byte first.
inline std::string little(std::uint64_t value, int size = 4)
{
    std::string bytes;
    for (int i = 0; i < size; ++i)
        bytes += static_cast<char>(value >> (8 * i));
    return bytes;
}

// The content of a binary file, written out by hand.
class Bytes {
public:
    Bytes& integer(std::int32_t value) { return add(static_cast<std::uint32_t>(value), 4); }
    Bytes& real(double value) { return add(std::bit_cast<std::uint64_t>(value), 8); }
    Bytes& real32(float value) { return add(std::bit_cast<std::uint32_t>(value), 4); }
    Bytes& byte(int value) { return add(static_cast<std::uint64_t>(value), 1); }
    Bytes& name(const std::string& value)
    {
        integer(static_cast<int>(value.size()) + 1);
        text += value + '\0';
        return *this;
    }

    std::string text;

private:
    Bytes& add(std::uint64_t value, int size)
    {
        text += little(value, size);
        return *this;
    }
};

}
