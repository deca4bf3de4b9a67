/*
 * Checks how a colour is made from hex digits, numbers and hue, and how it is stored as an int, as
 * XML and in binary files. Constructors and operators keep the channels within 0 to 1, but the
 * fields are open and XML may set them beyond it. The packed and the byte forms therefore have to
 * clamp again, while floats keep the value as it is.
 */
#include "core/math/Colour.h"
#include "core/files/BinaryFile.h"
#include "core/files/XmlElement.h"
#include "support/GameFolders.h"

#include <gtest/gtest.h>

using namespace BGUI;

namespace {

void expectColour(const Colour& got, float r, float g, float b, float a)
{
    EXPECT_NEAR(got.r, r, 1e-5);
    EXPECT_NEAR(got.g, g, 1e-5);
    EXPECT_NEAR(got.b, b, 1e-5);
    EXPECT_NEAR(got.a, a, 1e-5);
}

}

TEST(Colour, ReadsLowerCaseHexOnly)
{
    // The digits 80 are 128 of 255, a little more than 0.5, and the tolerance of expectColour() is
    // fine enough to tell them apart.
    const float half = 128 / 255.0f;
    expectColour(Colour("ff8000"), 1, half, 0, 1);
    expectColour(Colour("FF8000"), 0, half, 0, 1); // F counts as 0
    expectColour(Colour("ff8"), 1, half, 0, 1);    // missing digits count as 0
    expectColour(Colour(""), 0, 0, 0, 1);
}

TEST(Colour, ClampsWhatIsSetAndCalculated)
{
    expectColour(Colour(1.5, -0.2f, 0.5, 2), 1, 0, 0.5, 1);
    // Alpha is doubled and clamped like the other channels: 0.8 * 2 gives 1.
    expectColour(Colour(0.2f, 0.4f, 0.6f, 0.8f) * 2, 0.4f, 0.8f, 1, 1);
    expectColour(Colour(1, 0.4f, 0.2f, 0.5) * Colour(0.5, 0.5, 1, 0.5), 0.5, 0.2f, 0.2f, 0.25);
    expectColour(Colour(1, 0.5, 0, 1) + Colour(1, 0.25, 0, 0), 1, 0.75, 0, 1);
}

// Six colours have a number; green is 4.
TEST(Colour, AnUnknownNumberIsWhiteAndChangesNoOtherColour)
{
    expectColour(Colour(99), 1, 1, 1, 1);

    Colour green(4);
    green.setColourType(99);
    expectColour(green, 0, 1, 0, 1);
}

TEST(Colour, PacksIntoAnInt)
{
    // Red takes the highest byte and alpha the lowest; 0.5 * 255 = 127.5 is rounded up to 0x80.
    EXPECT_EQ(static_cast<std::uint32_t>(Colour(1, 0.5, 0, 1).getIntRepresentation()), 0xff8000ffu);

    Colour colour;
    colour.setIntRepresentation(static_cast<std::int32_t>(0xff000080));
    expectColour(colour, 1, 0, 0, 128 / 255.0f);

    colour.r = 0;
    // Unclamped, 3 * 255 = 765 is 0x2fd, whose upper digit would spill into the byte of red.
    colour.g = 3; // as a file may have it; the neighbours must not suffer
    EXPECT_EQ(colour.getIntRepresentation(), 0x00ff0080);
}

TEST(Colour, ConvertsHueAndBack)
{
    // Hue is a part of a full turn: 330 degrees are 11 / 12. A grey has no hue and gets 0.
    const struct {
        double r, g, b, h, s, v;
    } cases[] = {
        {1, 0, 0, 0, 1, 1},         {0, 1, 0, 1 / 3.0, 1, 1},     {0, 0, 1, 2 / 3.0, 1, 1},
        {0.5, 0.5, 0.5, 0, 0, 0.5}, {1, 0, 0.5, 11 / 12.0, 1, 1}, {0.4, 0.8, 0.8, 0.5, 0.5, 0.8},
    };
    for (const auto& c : cases) {
        double h, s, v, r, g, b;
        RGBToHSV(c.r, c.g, c.b, h, s, v);
        EXPECT_NEAR(h, c.h, 1e-9);
        EXPECT_NEAR(s, c.s, 1e-9);
        EXPECT_NEAR(v, c.v, 1e-9);
        HSVToRGB(c.h, c.s, c.v, r, g, b);
        EXPECT_NEAR(r, c.r, 1e-9);
        EXPECT_NEAR(g, c.g, 1e-9);
        EXPECT_NEAR(b, c.b, 1e-9);
    }

    double r, g, b;
    HSVToRGB(1, 1, 1, r, g, b); // a full turn is red again
    expectColour(Colour(r, g, b, 1), 1, 0, 0, 1);
}

TEST(Colour, KeepsAMissingXmlChannel)
{
    XmlElement element("colour");
    // Only red is given, so the other three have to keep what the colour had before.
    element.setFloatAttribute("r", 2.5);
    Colour colour(0, 0.25, 0.5, 0.75);
    colour.readXML(element);
    expectColour(colour, 2.5, 0.25, 0.5, 0.75); // what a file says isn't clamped

    XmlElement copy("colour");
    colour.writeXML(copy);
    std::string text;
    copy.queryStringAttribute("g", text);
    EXPECT_EQ(text, "0.250000");
}

TEST(Colour, IsStoredInBytesOrFloats)
{
    support::GameFolders folders;
    const std::string path = folders.prefs.path() + "colour.bin";
    Colour colour(0.5, 1, 0, 0.25);
    colour.g = 7; // kept by the floats only

    BinaryFile file;
    ASSERT_TRUE(file.openWriteFile(path));
    colour.writeBinary(file);
    colour.writeBinaryFloat(file);
    ASSERT_TRUE(file.close());
    // The length is passed because the text holds a zero byte, which would otherwise end it. The 7
    // has become 0xff, and 0.25 * 255 = 63.75 has become 0x40.
    EXPECT_EQ(host::files::read(path).substr(0, 4), std::string("\x80\xff\x00\x40", 4));

    ASSERT_TRUE(file.openReadFile(path));
    Colour read;
    read.readBinary(file);
    expectColour(read, 128 / 255.0f, 1, 0, 64 / 255.0f);
    read.readBinaryFloat(file);
    EXPECT_EQ(read, colour);
    EXPECT_TRUE(file.close());
}
