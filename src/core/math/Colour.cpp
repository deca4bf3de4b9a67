/*
 * Keeps a colour as four floats and converts it to and from packed integers, file data, XML
 * attributes, HSV and hex text. setColour() clamps to 0..1, and so do the operators, whose results
 * pass through the constructor that calls it. setHSV(), readBinaryFloat() and readXML() store
 * their values unclamped, so a channel may lie outside that range until toByte() limits it. The
 * free functions at the end do the HSV and hex arithmetic on plain numbers.
 */
#include "core/math/Colour.h"

#include "core/files/BinaryFile.h"
#include "core/files/XmlElement.h"
#include "core/math/Numbers.h"

#include <cmath>
#include <iterator>

namespace BGUI {

namespace {

float clamped(float channel)
{
    clampFloat(channel, 0, 1);
    return channel;
}

unsigned char toByte(float channel)
{
    // Adding 0.5 before truncating rounds to the nearest byte: 0.5 becomes 127.5 + 0.5 = 128.
    return static_cast<unsigned char>(truncateToInt(clamped(channel) * 255 + 0.5f));
}

constexpr double tolerance = 0.001; // components closer than this count as equal

bool same(double a, double b)
{
    return std::abs(a - b) < tolerance;
}

}

Colour::Colour(float r, float g, float b, float a)
{
    setColour(r, g, b, a);
}

Colour::Colour(int type)
{
    setColourType(type);
}

Colour::Colour(const std::string& hex)
{
    hexColourToFloat(hex, r, g, b);
}

void Colour::setColour(float newR, float newG, float newB, float newA)
{
    r = clamped(newR);
    g = clamped(newG);
    b = clamped(newB);
    a = clamped(newA);
}

void Colour::setColourType(int type)
{
    constexpr float types[][3] = {{1, 1, 1}, {0, 0, 0}, {0.5, 0.5, 0.5},
                                  {1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
    // An unknown type leaves the colour as it was.
    if (type < 0 || type >= static_cast<int>(std::size(types)))
        return;
    setColour(types[type][0], types[type][1], types[type][2], 1);
}

std::int32_t Colour::getIntRepresentation() const
{
    std::uint32_t packed = 0;
    // The first channel ends up in the highest byte, so opaque red is 0xff0000ff. The work is done
    // unsigned because that value doesn't fit a positive int32.
    for (float channel : {r, g, b, a})
        packed = packed << 8 | toByte(channel);
    return static_cast<std::int32_t>(packed);
}

void Colour::setIntRepresentation(std::int32_t packed)
{
    const auto channel = [bits = static_cast<std::uint32_t>(packed)](int shift) {
        return static_cast<float>(bits >> shift & 255) / 255;
    };
    // The shifts mirror the order in getIntRepresentation(). A byte n becomes n / 255, which
    // toByte() rounds to n again, so nothing drifts over repeated conversions.
    r = channel(24);
    g = channel(16);
    b = channel(8);
    a = channel(0);
}

void Colour::setHSV(float h, float s, float v, float newA)
{
    double red, green, blue;
    HSVToRGB(h, s, v, red, green, blue);
    r = static_cast<float>(red);
    g = static_cast<float>(green);
    b = static_cast<float>(blue);
    a = newA;
}

float Colour::getHue() const
{
    double h, s, v;
    RGBToHSV(r, g, b, h, s, v);
    return static_cast<float>(h);
}

float Colour::getSaturation() const
{
    double h, s, v;
    RGBToHSV(r, g, b, h, s, v);
    return static_cast<float>(s);
}

float Colour::getBrightness() const
{
    double h, s, v;
    RGBToHSV(r, g, b, h, s, v);
    return static_cast<float>(v);
}

void Colour::readBinary(BinaryFile& file)
{
    // One byte per channel, in the same order as writeBinary() uses; changing one alone would swap
    // channels in stored files.
    for (float* channel : {&r, &g, &b, &a})
        *channel = static_cast<float>(file.readUnsignedChar()) / 255;
}

void Colour::writeBinary(BinaryFile& file) const
{
    for (float channel : {r, g, b, a})
        file.writeUnsignedChar(toByte(channel));
}

void Colour::readBinaryFloat(BinaryFile& file)
{
    // Takes the floats as they are, without the rounding to 256 steps of the byte form.
    for (float* channel : {&r, &g, &b, &a})
        *channel = file.readFloat();
}

void Colour::writeBinaryFloat(BinaryFile& file) const
{
    for (float channel : {r, g, b, a})
        file.writeFloat(channel);
}

void Colour::readXML(const XmlElement& element)
{
    // A missing or unusable attribute leaves its channel unchanged, so the colour's present values
    // act as defaults.
    element.queryFloatAttribute("r", r);
    element.queryFloatAttribute("g", g);
    element.queryFloatAttribute("b", b);
    element.queryFloatAttribute("a", a);
}

void Colour::writeXML(XmlElement& element) const
{
    element.setFloatAttribute("r", r);
    element.setFloatAttribute("g", g);
    element.setFloatAttribute("b", b);
    element.setFloatAttribute("a", a);
}

Colour Colour::operator*(const Colour& other) const
{
    return {r * other.r, g * other.g, b * other.b, a * other.a};
}

Colour Colour::operator*(float f) const
{
    return {r * f, g * f, b * f, a * f};
}

Colour Colour::operator+(const Colour& other) const
{
    // Alpha is added too, and each sum is cut at 1: 0.7 + 0.6 gives 1.
    return {r + other.r, g + other.g, b + other.b, a + other.a};
}

void RGBToHSV(double r, double g, double b, double& h, double& s, double& v)
{
    const double largest = maximum(r, g, b);
    const double range = largest - minimum(r, g, b);
    v = largest;
    h = 0;
    s = 0;
    // A grey has no hue, and for black both divisions below would be by zero.
    if (range < tolerance)
        return;

    s = range / largest;
    // The range / 2 cancels out in the differences below. For (1, 0.5, 0) the distances of blue
    // and green are 0.667 and 0.583, so the hue is 0.083, a twelfth of the circle.
    const auto distance = [&](double part) { return ((largest - part) / 6 + range / 2) / range; };
    if (same(r, largest))
        h = distance(b) - distance(g);
    else if (same(g, largest))
        h = 1 / 3.0 + distance(r) - distance(b);
    else
        h = 2 / 3.0 + distance(g) - distance(r);

    // Reds that lean to blue come out negative: (1, 0, 0.5) gives -1/12, which becomes 11/12.
    if (h < 0)
        h += 1;
    if (h > 1)
        h -= 1;
}

void HSVToRGB(double h, double s, double v, double& r, double& g, double& b)
{
    const auto set = [&](double red, double green, double blue) {
        r = red;
        g = green;
        b = blue;
    };
    if (std::abs(s) < tolerance)
        return set(v, v, v);

    // Hue 1 is the same red as hue 0. Without this, a turn of 6 would reach the default case and
    // give magenta.
    const double turn = same(6 * h, 6) ? 0 : 6 * h;
    const int sector = truncateToInt(turn);
    const double within = turn - sector;
    // p is the lowest channel, q falls and t rises within the sector. With h = 1/12 and s = v = 1,
    // within is 0.5 and the result (1, 0.5, 0), the reverse of the example in RGBToHSV().
    const double p = v * (1 - s);
    const double q = v * (1 - s * within);
    const double t = v * (1 - s * (1 - within));

    switch (sector) {
    case 0:
        return set(v, t, p);
    case 1:
        return set(q, v, p);
    case 2:
        return set(p, v, t);
    case 3:
        return set(p, q, v);
    case 4:
        return set(t, p, v);
    default:
        return set(v, p, q);
    }
}

double RGBToBrightness(double r, double g, double b)
{
    // The weights add up to 1, so white has brightness 1, and green counts most.
    return 0.3 * r + 0.59 * g + 0.11 * b;
}

void hexColourToFloat(const std::string& text, float& r, float& g, float& b)
{
    // Digits beyond the end of the text count as 0, so "ff8" gives 255, 128 and 0 before the
    // division. Reading starts at the first character, which has to be a digit and not a "#".
    const auto digit = [&](std::size_t i) { return i < text.size() ? hexToDecimal(text[i]) : 0; };
    const auto channel = [&](std::size_t i) {
        return static_cast<float>(16 * digit(i) + digit(i + 1)) / 255;
    };
    r = channel(0);
    g = channel(2);
    b = channel(4);
}

int hexToDecimal(char c)
{
    if (c >= '1' && c <= '9')
        return c - '0';
    return c >= 'a' && c <= 'f' ? c - 'a' + 10 : 0;
}

}
