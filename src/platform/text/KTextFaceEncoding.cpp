/*
 * Converts between character codes and the units of six text encodings, and edits zero-terminated
 * buffers in place. Decoding and encoding are built on readUnit and writeUnit, which handle unit
 * size and byte order; the layer above joins and splits UTF-8 sequences and surrogate pairs. The
 * editing methods turn a character index into a unit position by decoding from the start, then
 * move the tail together with its zero.
 */
#include "platform/text/KTextFace.h"

#include <cstdint>
#include <cstring>

namespace {

constexpr bool isHighSurrogate(unsigned long unit)
{
    return unit >= 0xd800 && unit < 0xdc00;
}

constexpr bool isLowSurrogate(unsigned long unit)
{
    return unit >= 0xdc00 && unit < 0xe000;
}

constexpr bool isContinuation(unsigned long byte)
{
    return (byte & 0xc0) == 0x80;
}

int unitSize(long encoding)
{
    switch (encoding) {
    case KTextFace::encoding32Bit:
        return 4;
    case KTextFace::encodingUtf16:
    case KTextFace::encodingUtf16Be:
        return 2;
    case KTextFace::encoding64Bit:
        return 8;
    }
    return 1;
}

// Copies the bytes because the text pointer need not be aligned for the unit. The position counts
// units, not bytes.
template <class Unit>
unsigned long readAs(const char* text, long position)
{
    Unit unit;
    std::memcpy(&unit, text + position * sizeof unit, sizeof unit);
    return unit;
}

unsigned long swapped(unsigned long unit)
{
    return (unit & 0xff) << 8 | unit >> 8;
}

unsigned long readUnit(long encoding, const char* text, long position)
{
    switch (encoding) {
    case KTextFace::encoding32Bit:
        return readAs<std::uint32_t>(text, position);
    case KTextFace::encodingUtf16:
        return readAs<std::uint16_t>(text, position);
    case KTextFace::encodingUtf16Be:
        return swapped(readAs<std::uint16_t>(text, position));
    case KTextFace::encoding64Bit:
        return readAs<std::uint64_t>(text, position);
    }
    return readAs<std::uint8_t>(text, position);
}

// Copies the low bytes of the value, which come first in little-endian memory. The 64-bit encoding
// copies 8 bytes and so needs an unsigned long of that size.
void writeUnit(long encoding, char* buffer, long& position, unsigned long unit)
{
    if (encoding == KTextFace::encodingUtf16Be)
        unit = swapped(unit);
    const int size = unitSize(encoding); // the machine is little-endian
    std::memcpy(buffer + position * size, &unit, size);
    ++position;
}

// A sequence that is cut off by the end of the text ends there.
unsigned long decodeUtf8(const char* text, long& position)
{
    const unsigned long lead = readAs<std::uint8_t>(text, position++);
    const int more = (lead & 0xe0) == 0xc0   ? 1
                     : (lead & 0xf0) == 0xe0 ? 2
                     : (lead & 0xf8) == 0xf0 ? 3
                                             : 0;
    // A stray continuation byte, or a byte that can't lead a sequence, stands for itself as a
    // code.
    if (more == 0)
        return lead;

    // The mask keeps the lead byte's payload, 5, 4 or 3 bits. For E2 82 AC it leaves 2, and the
    // next bytes make it 0x82 and then 0x20ac.
    unsigned long code = lead & (0x3f >> more);
    for (int i = 0; i < more; ++i, ++position) {
        const unsigned long byte = readAs<std::uint8_t>(text, position);
        if (byte == 0)
            return 0;
        code = code << 6 | (byte & 0x3f);
    }
    return code;
}

bool hasSurrogates(long encoding)
{
    return encoding == KTextFace::encoding32Bit || encoding == KTextFace::encodingUtf16 ||
           encoding == KTextFace::encodingUtf16Be;
}

unsigned long decodeForward(long encoding, const char* text, long& position)
{
    if (encoding == KTextFace::encodingUtf8)
        return decodeUtf8(text, position);

    const unsigned long unit = readUnit(encoding, text, position++);
    if (!hasSurrogates(encoding) || !isHighSurrogate(unit))
        return unit;
    // The unit after a high surrogate is at worst the terminating zero, so it can be read. D83D
    // DE00 gives 0x1f600; without a low surrogate the high one is returned alone and the next unit
    // stays unread.
    const unsigned long low = readUnit(encoding, text, position);
    if (!isLowSurrogate(low))
        return unit;
    ++position;
    return ((unit - 0xd800) << 10 | (low - 0xdc00)) + 0x10000;
}

// Whether the unit belongs to the character that began before it.
bool continues(long encoding, const char* text, long position)
{
    // The position must be above 0, since the unit before it may be read.
    const unsigned long unit = readUnit(encoding, text, position);
    if (encoding == KTextFace::encodingUtf8)
        return isContinuation(unit);
    return hasSurrogates(encoding) && isLowSurrogate(unit) &&
           isHighSurrogate(readUnit(encoding, text, position - 1));
}

}

bool KTextFace::detectEncoding(const char* data, long size, long& encoding)
{
    if (!data || size < 1)
        return false;

    const auto startsWith = [&](const char* mark, long least) {
        return size >= least && std::memcmp(data, mark, std::strlen(mark)) == 0;
    };
    // A mark counts only if at least one more byte follows it; otherwise the data is taken as
    // 8-bit.
    encoding = startsWith("\xff\xfe", 3)       ? encodingUtf16
               : startsWith("\xfe\xff", 3)     ? encodingUtf16Be
               : startsWith("\xef\xbb\xbf", 4) ? encodingUtf8
                                               : encoding8Bit;
    return true;
}

// Forward, the position ends after the character, and even after the terminating zero, so callers
// must stop at 0. Backward, it ends at the start of the character before it, and the start of the
// text gives 0.
unsigned long KTextFace::decodeChar(long encoding, const char* text, long& position, bool forward)
{
    if (forward)
        return decodeForward(encoding, text, position);
    if (position <= 0)
        return 0;

    --position;
    while (position > 0 && continues(encoding, text, position))
        --position;
    // Decodes with a copy, so that position stays at the character's first unit.
    long end = position;
    return decodeForward(encoding, text, end);
}

// Writes one character and moves position past its units, without a terminating zero. A code that
// the encoding can't hold becomes a question mark, except in the 64-bit encoding, which takes any
// value.
void KTextFace::encodeChar(long encoding, char* buffer, long& position, unsigned long code)
{
    const auto write = [&](unsigned long unit) { writeUnit(encoding, buffer, position, unit); };

    if (encoding == encoding64Bit)
        return write(code);
    if (code > lastCode)
        return write('?');

    if (hasSurrogates(encoding)) {
        if (code <= 0xffff)
            return write(code);
        // Code 0x1f600 leaves 0xf600, which splits into D83D and DE00.
        write(0xd800 | (code - 0x10000) >> 10);
        write(0xdc00 | ((code - 0x10000) & 0x3ff));
    } else if (encoding != encodingUtf8) {
        write(code <= 0xff ? code : '?');
    } else if (code < 0x80) {
        write(code);
    } else {
        const int more = code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
        // The shift yields the lead marks C0, E0 or F0 for 1, 2 or 3 further bytes, so 0x20ac
        // starts with E2.
        write((0xff80 >> more & 0xff) | code >> 6 * more);
        for (int i = more - 1; i >= 0; --i)
            write(0x80 | (code >> 6 * i & 0x3f));
    }
}

long KTextFace::countChars(long encoding, const char* text)
{
    long count = 0;
    for (long position = 0; const unsigned long unit = readUnit(encoding, text, position);
         ++position)
        count += encoding == encodingUtf8 ? !isContinuation(unit)
                                          : !(hasSurrogates(encoding) && isHighSurrogate(unit));
    return count;
}

long KTextFace::getStringLen(long encoding, const char* text)
{
    long length = 0;
    while (readUnit(encoding, text, length))
        ++length;
    return length;
}

// The index just after the last character is valid and gives the position of the terminating zero,
// which lets insertCharAtPos append.
long KTextFace::getIndexFromCharPos(long encoding, const char* text, long charPos)
{
    if (charPos < 0)
        return -1;

    long position = 0;
    for (; charPos > 0; --charPos)
        if (!decodeForward(encoding, text, position))
            return -1;
    return position;
}

void KTextFace::insertCharAtPos(long encoding, char* buffer, long charPos, long bufferSize,
                                unsigned long code)
{
    const long position = getIndexFromCharPos(encoding, buffer, charPos);
    if (position < 0)
        return;

    std::uint64_t encoded[4];
    long units = 0;
    encodeChar(encoding, reinterpret_cast<char*>(encoded), units, code);

    const long size = unitSize(encoding);
    const long textSize = (getStringLen(encoding, buffer) + 1) * size;
    // The new text with its zero must be smaller than the buffer: a fourth 8-bit letter makes 5
    // bytes and needs a buffer of at least 6.
    if (textSize + units * size >= bufferSize)
        return;
    char* place = buffer + position * size;
    std::memmove(place + units * size, place, textSize - position * size);
    std::memcpy(place, encoded, units * size);
}

void KTextFace::deleteCharAtPos(long encoding, char* buffer, long charPos)
{
    const long position = getIndexFromCharPos(encoding, buffer, charPos);
    if (position < 0)
        return;

    long next = position;
    // At the end of the text there is no character to remove, and the buffer stays as it is.
    if (!decodeForward(encoding, buffer, next))
        return;
    const long size = unitSize(encoding);
    const long textSize = (getStringLen(encoding, buffer) + 1) * size;
    std::memmove(buffer + position * size, buffer + next * size, textSize - next * size);
}
