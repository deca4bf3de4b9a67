/*
 * Feeds small XML and binary files to the animation definitions and checks what comes out, what is
 * written back and how the set of named animations can be changed. Each test makes its data folder
 * before it touches AnimationDefs, whose one instance, like that of ImageMaps, is shared state.
 * The binary sample and expectSwims() belong together: the first writes the values that the second
 * expects, and the same check serves both file formats.
 */
#include "graphics/sprites/AnimationDefs.h"

#include "DataFolder.h"
#include "graphics/images/ImageMaps.h"
#include "graphics/sprites/Animation.h"
#include "support/Bytes.h"
#include "support/LogCapture.h"

#include <gtest/gtest.h>

// The game reads the XML file, and its animation editor writes it.

using namespace BGUI;
using support::Bytes;

namespace {

// The order gives the cells their numbers: "fin" is cell 0 and 10 by 10 large, "eye" is cell 1 and
// 4 by 4.
constexpr const char* fishCells = R"(<imagemaps><imagemap name="fish">
    <cell name="fin" x1="0" y1="0" x2="10" y2="10"/><cell name="eye" x1="0" y1="0" x2="4" y2="4"/>
</imagemap></imagemaps>)";

void addCommonFrameFields(Bytes& file)
{
    file.real(3).integer(1).integer(2); // its length, and whether it is mirrored; only a 1 is true
    file.real(5).real(6).real(45).real(2).real(0.5);  // offset, angle, scale and opacity
    // In the order of the checks in expectSwims(): interpolate, smoothIn, smoothOut and priority.
    file.integer(1).integer(0).integer(1).integer(7); // smooth only at its end; its priority
}

// One animation. Its frames name a cell, or the number of a cell and its image map; those of the others are unknown.
std::string binaryFile()
{
    Bytes file;
    // The second number is the count of animations.
    file.integer(0).integer(1);
    file.name("swim").real(2.5).integer(1).integer(9).real(0.25).real(0.75);
    // The extents x1, x2, y1 and y2, then the number of frames in the file, including the two that
    // the reader drops.
    file.integer(-1).integer(2).integer(-3).integer(4).integer(4);
    // A frame begins with its kind: 0 is followed by a cell's name, 1 by a cell's number and the
    // name of its image map, and 8 is unknown. The frame with the unknown cell still has all
    // common fields, which the reader must get past to find the third frame.
    addCommonFrameFields(file.integer(0).name("fin"));
    addCommonFrameFields(file.integer(0).name("no such cell"));
    addCommonFrameFields(file.integer(1).integer(1).name("fish"));
    addCommonFrameFields(file.integer(8));
    return file.text;
}

void expectSwims(const AnimationDef& def)
{
    EXPECT_EQ(def.getTime(), 2.5);
    EXPECT_TRUE(def.getLooping());
    EXPECT_EQ(def.getPriority(), 9);
    EXPECT_EQ(def.getCustomCenterX(), 0.25);
    EXPECT_EQ(def.getCustomCenterY(), 0.75);
    EXPECT_EQ(def.getExtentX1(), -1);
    EXPECT_EQ(def.getExtentX2(), 2);
    EXPECT_EQ(def.getExtentY1(), -3);
    EXPECT_EQ(def.getExtentY2(), 4);

    // Ends this function before it asks for frames that aren't there. The calling test goes on.
    ASSERT_EQ(def.getNumFrames(), 2);
    const ImageMapCellPair* fin = ImageMaps::instance().getPair("fin");
    for (int i = 0; i < 2; ++i) {
        const AnimationFrame& frame = *def.getFrame(i);
        // A frame given by name keeps its named cell, and one given by number has none, though
        // both know their image map and cell. Since this is checked again after writing, the files
        // must preserve the difference.
        EXPECT_EQ(frame.pair, i == 0 ? fin : nullptr);
        EXPECT_EQ(frame.imageMap, ImageMaps::get("fish"));
        EXPECT_EQ(frame.cell, i);
        EXPECT_EQ(frame.length, 3);
        // Both remaining frames have length 3, so each gets 3 / (3 + 3). The dropped ones don't
        // count.
        EXPECT_EQ(frame.share, 0.5);
        EXPECT_TRUE(frame.flipX);
        EXPECT_FALSE(frame.flipY);
        EXPECT_EQ(frame.offsetX, 5);
        EXPECT_EQ(frame.offsetY, 6);
        EXPECT_EQ(frame.angle, 45);
        EXPECT_EQ(frame.scale, 2);
        EXPECT_EQ(frame.opacity, 0.5f);
        EXPECT_TRUE(frame.interpolate);
        EXPECT_FALSE(frame.smoothIn);
        EXPECT_TRUE(frame.smoothOut);
        EXPECT_EQ(frame.priority, 7);
    }
}

}

TEST(AnimationDefs, ReadsTheXmlFileWithItsDefaults)
{
    const DataFolder data;
    data.write(DataFolder::imageMaps, fishCells);
    data.write(DataFolder::animations, R"(<defs>
        <animationdef name="blink" imagemap="fish">
            <frame cellname="eye"/>
            <frame cellname="no such cell" time="5"/> <!-- is left out -->
            <frame cell="1" imagemap="no such map"/> <!-- takes the animation's -->
            <frame time="2" flipx="true"/>
        </animationdef>
        <animationdef time="3"/>
        <animationdef name="twice" time="3"/><animationdef name="twice" time="4"/>
    </defs>)");

    const auto blink = AnimationDefs::get("blink");
    ASSERT_TRUE(blink);
    EXPECT_EQ(blink->getTime(), 1);
    ASSERT_EQ(blink->getNumFrames(), 3);
    // The remaining lengths are 1, 1 and 2, where 1 is the default, and the whole takes 1 second,
    // also by default: 1/4 and 2/4 of it. If the frame that is left out counted with its 5, the
    // first share would be 1/9.
    EXPECT_EQ(blink->getRealFrameTime(0), 0.25);
    EXPECT_EQ(blink->getRealFrameTime(2), 0.5);
    // This is the third frame in the file, which has moved up by one.
    EXPECT_EQ(blink->getFrame(1)->imageMap, ImageMaps::get("fish"));
    EXPECT_EQ(blink->getFrame(1)->cell, 1);
    EXPECT_EQ(blink->getFrame(1)->priority, -1);
    EXPECT_TRUE(blink->getFrame(2)->flipX);
    EXPECT_EQ(AnimationDefs::get("twice")->getTime(), 4)
        << "the later of two definitions doesn't count";
    EXPECT_EQ(AnimationDefs::get(""), nullptr);
}

TEST(AnimationDefs, ReadsTheBinaryFileAndWritesBothKindsBack)
{
    const DataFolder data;
    data.write(DataFolder::imageMaps, fishCells);
    data.write(DataFolder::binaryAnimations, binaryFile());

    AnimationDefs& defs = AnimationDefs::instance();
    ASSERT_TRUE(defs.readBinary());
    expectSwims(*defs["swim"]);

    ASSERT_TRUE(defs.writeXML());
    ASSERT_TRUE(defs.writeBinary());
    // Forgets everything in memory, so the next lookup must read the file that was just written.
    // The reference defs is no longer valid from here on, which is why the rest asks for the
    // instance anew.
    AnimationDefs::deleteInstance();
    expectSwims(*AnimationDefs::get("swim")); // from the XML file
    // Otherwise the animation from the XML file could pass for the one that the binary file should
    // bring.
    AnimationDefs::instance().deleteAnimation("swim");
    ASSERT_TRUE(AnimationDefs::instance().readBinary());
    expectSwims(*AnimationDefs::get("swim"));
}

TEST(AnimationDefs, ADamagedBinaryFileAddsNothing)
{
    const support::LogCapture quiet;
    const DataFolder data;
    data.write(DataFolder::imageMaps, fishCells);
    const std::string whole = binaryFile();

    AnimationDefs& defs = AnimationDefs::instance();
    EXPECT_FALSE(defs.readBinary()); // missing
    // The lengths 1, 8, 15 and so on stay below the full size, so each file breaks off early, be
    // it in the header or in a later frame.
    for (std::size_t length = 1; length < whole.size(); length += 7) {
        data.write(DataFolder::binaryAnimations, whole.substr(0, length));
        EXPECT_FALSE(defs.readBinary()) << length << " bytes";
        // Even if the name and some frames could be read before the break, no half-read animation
        // may remain.
        EXPECT_FALSE(defs.animationExists("swim"));
    }
    // Announces 2147483647 animations and then ends, so the count alone mustn't be relied on.
    data.write(DataFolder::binaryAnimations, Bytes().integer(0).integer(0x7fffffff).text);
    EXPECT_FALSE(defs.readBinary());
}

// Levels load all pictures anyway. The game only asks how large these are, to give scenery its shape.
TEST(AnimationDefs, KnowsThePicturesThatItNeeds)
{
    const DataFolder data;
    data.write(DataFolder::imageMaps, fishCells);
    ImageMap& fish = *ImageMaps::get("fish");
    // Becomes cell 2, which is 30 wide and 3 high.
    fish.addCell(0, 0, 30, 3, 0, 0, 30, 3, 1); // without a name

    AnimationDef def;
    EXPECT_EQ(def.getOneNeededImage(), "");
    // This frame has no picture at all, and the questions below must cope with it.
    def.addFrame({});
    def.addFrame("fin", {});
    def.addFrame({.imageMap = &fish, .cell = 2});
    def.addFrame({.imageMap = &fish, .cell = 1});

    std::vector<const ImageMapCellPair*> used;
    def.getUsedImageMapCellPairs(used);
    // In the order of the frames. The last one names its cell only by number, yet "eye" is found;
    // the empty frame and the nameless cell contribute nothing.
    EXPECT_EQ(used, (std::vector{ImageMaps::instance().getPair("fin"),
                                 ImageMaps::instance().getPair("eye")}));
    // Width and height may come from different cells: 30 from the nameless one, 10 from "fin".
    EXPECT_EQ(def.getLargestSourceWidth(), 30);
    EXPECT_EQ(def.getLargestSourceHeight(), 10);
    EXPECT_EQ(def.getOneNeededImage(), "fish");
    def.setNeededImages();
    EXPECT_TRUE(fish.getNeeded());
}

TEST(AnimationDefs, NoTwoAnimationsHaveTheSameName)
{
    const DataFolder data;
    AnimationDefs& defs = AnimationDefs::instance();
    defs.addAnimation("a");
    defs.addAnimation("b");
    const auto a = defs["a"];
    a->setTime(7);
    // Adding a name that exists changes nothing: the same object stays, with its content.
    defs.addAnimation("a");
    EXPECT_EQ(defs["a"], a);

    EXPECT_FALSE(defs.changeName(a, ""));
    EXPECT_FALSE(defs.changeName(a, "b"));
    // Its own name counts as taken too, so renaming to the same name is refused.
    EXPECT_FALSE(defs.changeName(a, "a"));
    EXPECT_FALSE(defs.changeName(nullptr, "c"));
    EXPECT_TRUE(defs.changeName(a, "c"));
    EXPECT_EQ(defs.getName(a.get()), "c");
    EXPECT_FALSE(defs.animationExists("a"));
}

TEST(AnimationDefs, ACopiedAnimationHasTheSameContentAndIsOneOfItsOwn)
{
    const DataFolder data;
    AnimationDefs& defs = AnimationDefs::instance();
    defs.addAnimation("a");
    defs["a"]->setTime(7);
    defs.addCopiedAnimation("copy", *defs["a"]);
    EXPECT_EQ(defs["copy"]->getTime(), 7);
    // Compares the pointers, so equal content isn't enough to fail here.
    EXPECT_NE(defs["copy"], defs["a"]);
}

TEST(AnimationDefs, AnAnimationThatIsDeletedInTheEditorPlaysOnWhereItIsShown)
{
    const DataFolder data;
    AnimationDefs& defs = AnimationDefs::instance();
    defs.addAnimation("a");
    const auto a = defs["a"];
    // The playing animation holds the definition itself and not its name, so deleting the name
    // takes nothing away from it.
    Animation playing(nullptr, a, 1);
    defs.deleteAnimation("a");
    playing.update();
    EXPECT_EQ(playing.getAnimationDef(), a);
}
