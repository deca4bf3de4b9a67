/*
 * Builds records of level elements by hand, as bytes or XML text, reads them into elements, and
 * checks both the values that arrive and what is written back. Binary records pass through a real
 * file: the fixture writes it, the elements read it in turn, and they write themselves to a second
 * file whose bytes are compared. The fixture's list of pictures and the state that runs from one
 * decoration to the next are shared by reader and writer, so both start a new group before they
 * begin. Later tests feed in damaged, unknown or very large input.
 */
#include "ReefFolder.h"
#include "core/files/BinaryFile.h"
#include "core/files/XmlDocument.h"
#include "graphics/SpriteToScreen.h"
#include "graphics/images/ImageMaps.h"
#include "graphics/sprites/AnimationDefs.h"
#include "support/Bytes.h"
#include "support/LogCapture.h"
#include "support/RecordingGraphic.h"
#include "world/LevelRecords.h"
#include "world/Quadtree.h"
#include "world/elements/ElementDecoration.h"
#include "world/elements/ElementDefinedArea.h"
#include "world/elements/ElementGooStart.h"
#include "world/elements/ElementPath.h"
#include "world/elements/ElementWall.h"
#include "world/elements/ElementWater.h"
#include "world/physics/ShapeDefCircle.h"

#include <gtest/gtest.h>

#include <limits>
#include <random>

using BGUI::Vector2d;
using support::Bytes;

namespace {

// Single records of a level's files, as they lie on disk. In XML, the game has only those of players' starts.
class ElementRecords : public testing::Test {
protected:
    // The body runs after the members are built, so the data folder is in place when the pictures
    // are looked up.
    ElementRecords()
    {
        for (const char* name : {"coral", "rock"}) {
            // The name must get its number before the picture is appended, since the size is then
            // the index of the next cell. So coral is 0 and rock is 1, the numbers used in the
            // decoration records below.
            records.cellIndices[name] = static_cast<int>(records.cells.size());
            records.cells.push_back(BGUI::ImageMaps::instance().getPair(name));
        }
    }

    // True when the bytes are exactly these elements' records.
    bool read(std::initializer_list<Element*> elements, const std::string& bytes)
    {
        // Forgets the decoration read or written before. Without this, the first record could
        // refer to a picture or place from an earlier call.
        records.startGroup();
        data.write(path, bytes);
        BGUI::BinaryFile file;
        if (!file.openReadFile(path))
            return false;
        // The elements share one open file, so their order in the list must be the order of their
        // records.
        for (Element* element : elements)
            element->readBinary(file, records);
        // Must be asked while the file is still open. Bytes left over mean that the elements took
        // less than the record holds.
        const bool isAllRead = file.bytesLeft() == 0;
        // close() stands first because && would skip it, and leave the closing to the destructor,
        // if bytes were left over.
        return file.close() && isAllRead;
    }

    // Writes the elements as one group, in the order given, and returns the bytes of the file.
    std::string written(std::initializer_list<const Element*> elements)
    {
        records.startGroup();
        BGUI::BinaryFile file;
        // An ASSERT cannot stand here, because it returns without a value and this method must
        // return a string.
        EXPECT_TRUE(file.openWriteFile(writtenPath));
        for (const Element* element : elements)
            element->writeBinary(file, records);
        // The file is closed before it is read back, since buffered bytes might not be on disk
        // yet.
        EXPECT_TRUE(file.close());
        return host::files::read(writtenPath);
    }

    // The record is whole, is written back as it was, and is refused when any of its end is missing.
    template <class Kind>
    Kind expectWhole(const std::string& bytes)
    {
        Kind element;
        EXPECT_TRUE(read({&element}, bytes));
        EXPECT_EQ(written({&element}), bytes);
        // A field that clone() forgets shows up here if it is part of the record. The temporary
        // clone lives until the end of the whole expression, so the bare pointer stays valid
        // during the call.
        EXPECT_EQ(written({element.clone().get()}), bytes);
        // Tries each shorter beginning of the record from one byte up, with a fresh element, so
        // nothing is left over from a longer read.
        for (std::size_t length = 1; length < bytes.size(); ++length) {
            Kind cut;
            EXPECT_FALSE(read({&cut}, bytes.substr(0, length))) << "cut to " << length;
        }
        // Handed back so that the caller can check single values: a reader and a writer that swap
        // the same two fields would still give equal bytes.
        return element;
    }

    // Returns void because ASSERT_TRUE needs that. A failed ASSERT leaves only this helper, and
    // the calling test goes on.
    static void readXML(Element& element, const std::string& text)
    {
        BGUI::XmlDocument document;
        ASSERT_TRUE(document.loadString(text));
        BGUI::XmlElement root = document.getRoot();
        element.readXML(root);
    }

    // The caller picks the root's name, and the element adds its attributes and children. The text
    // goes through a saved file, so layout and number format are compared too.
    std::string writtenXML(const std::string& name, const Element& element) const
    {
        BGUI::XmlElement root(name);
        element.writeXML(root);
        BGUI::XmlDocument document;
        document.setRoot(root);
        EXPECT_TRUE(document.saveFile(writtenPath));
        return host::files::read(writtenPath);
    }

    // Members are built from top to bottom and destroyed in reverse, so this one is there before
    // the others and outlives them.
    const support::LogCapture quiet;
    const ReefFolder data;
    const std::string path = "record";
    // Made from path, which must therefore be declared above it.
    const std::string writtenPath = host::files::writableFolder() + path;
    LevelRecords records;
};

// Position and size, as they lie in the records of walls, areas, paths and water. It returns the
// builder so that a caller can append further fields.
Bytes boxAt(double x, double y, double width, double height)
{
    return Bytes().real(x).real(y).real(width).real(height);
}

// A circle and a box, in widths of their owner.
constexpr const char* twoShapes = R"(    <shapes>
        <shape type="circle" x="0.500000" y="0.000000" radius="0.250000" />
        <shape type="poly">
            <p x="-0.500000" y="-0.250000" />
            <p x="0.500000" y="-0.250000" />
            <p x="0.500000" y="0.250000" />
            <p x="-0.500000" y="0.250000" />
        </shape>
    </shapes>
)";

// Appends the binary form of the two shapes above. The leading 0 means that shapes follow; where a
// record has a 1 instead, its priority comes next.
void addTwoShapes(Bytes& record)
{
    record.byte(0); // there are some
    record.integer(2);
    record.name("circle").real(0.5).real(0).real(0.25);
    record.name("poly").integer(4);
    record.real(-0.5).real(-0.25).real(0.5).real(-0.25);
    record.real(0.5).real(0.25).real(-0.5).real(0.25);
    record.integer(0); // without a small one
}

// Box, type name, shapes, then the draw priority.
std::string wallRecord()
{
    Bytes record = boxAt(100.5, -20, 300, 40).name("edge");
    addTwoShapes(record);
    return record.integer(7).text;
}

// Here the name comes before the box, unlike in a wall, so the box is appended as finished bytes.
std::string areaRecord()
{
    Bytes record = Bytes().name("the deep");
    record.text += boxAt(100, 200, 40, 10).text;
    addTwoShapes(record);
    return record.integer(-2).text;
}

// After the box come a 1, the number of points, and six numbers for each: place, incoming and
// outgoing coefficients. The points are not relative to the path's position: 110, -200 is read
// back unchanged.
std::string pathRecord()
{
    Bytes record = Bytes().name("up");
    record.text += boxAt(100, 100, 40, 10).text;
    record.byte(1).integer(3);
    record.real(110).real(100).real(-1).real(-2).real(0).real(0);
    record.real(110).real(100).real(0).real(0).real(0).real(-50); // in the same place
    record.real(110).real(-200).real(5).real(60).real(-7).real(-8);
    return record.integer(12).text;
}

// The four corner values are relative to the position in the box: with a left of -400 and a
// position of 200, the water begins at -200 in the world. On and off are whole integers here, not
// bytes.
std::string waterRecord(double left, double top, double right, double bottom)
{
    Bytes record = Bytes().name("lagoon").integer(1).integer(0).real(-30).real(1800);
    record.integer(1).real(900).integer(0).integer(1).integer(1).real(0.5).real(2);
    record.integer(0).integer(1).integer(2).integer(1).integer(0).integer(1);
    record.text += boxAt(200, 300, 60, 70).text;
    return record.real(left).real(top).real(right).real(bottom).integer(5).text;
}

// Lengths and angles are integers in hundredths: 13 is 0.13, -4525 is -45.25 and 6400 is 64. Clips
// are not scaled. The byte before the mirroring says that mirroring and clips follow, and the
// colour is four bytes, with 51 of 255 giving 0.2.
std::string decorationRecord()
{
    Bytes record = Bytes().byte(1).integer(0).integer(13).integer(-12).integer(-4525);
    record.byte(1).integer(0).integer(1).integer(3).integer(4).integer(5).integer(6);
    record.byte(255).byte(0).byte(51).byte(204).integer(6400).integer(3200);
    return record.integer(9).text;
}

// An upright decoration of 1 x 1, which lies so far from the one before it. The picture is an index or a name.
std::string plainDecoration(Bytes picture, int dx, int dy, int dPriority)
{
    // The picture is taken by value, so appending here leaves the caller's copy ready for the next
    // record. The byte 0 leaves out mirroring and clips, and the integer -1 fills all four colour
    // bytes with 255, which is opaque white.
    picture.integer(dx).integer(dy).integer(0).byte(0).integer(-1);
    return picture.integer(100).integer(100).integer(dPriority).text;
}

// All of a decoration's record but its picture, with numbers beyond all sense.
std::string wildDecoration()
{
    // The negative values use -most, as the lowest int itself could not be negated without
    // overflow.
    constexpr int most = std::numeric_limits<int>::max();
    Bytes record;
    record.integer(most).integer(-most).integer(0);                  // place and angle
    record.byte(1).integer(0).integer(0);                            // not mirrored
    record.integer(most).integer(-most).integer(most).integer(most); // clips
    record.integer(0);                                               // colour
    return record.integer(-1).integer(-1).integer(most).text;        // size and priority
}

}

TEST_F(ElementRecords, OfWallsAreWrittenAsTheyWereRead)
{
    const ElementWall wall = expectWhole<ElementWall>(wallRecord());
    EXPECT_EQ(wall.getPos(), Vector2d(100.5, -20));
    EXPECT_EQ(wall.getWidth(), 300);
    EXPECT_EQ(wall.getHeight(), 40);
    EXPECT_EQ(wall.getWallType(), ElementWall::edge);
    EXPECT_EQ(wall.getDrawPriority(), 7);
    ASSERT_EQ(wall.getShapeDefs()->getShapes().size(), 2u);
    // Shapes are measured in widths of their owner, so this is 0.5 + 0.25 and not a distance in
    // the world.
    EXPECT_EQ(wall.getShapeDefs()->getShapes()[0]->getExtentX2(), 0.75);
    EXPECT_EQ(wall.getShapeDefs()->getShapes()[1]->getExtentY1(), -0.25);
}

// A name must match exactly, including case and underscore. Anything else but an empty name
// becomes type 1, which is "everything".
TEST_F(ElementRecords, AWallOfAnUnknownTypeStopsEverything)
{
    const struct {
        const char* name;
        int type;
    } types[] = {{"goo_only", 0}, {"everything", 1}, {"edge", 2}, {"Edge", 1},
                 {"goo only", 1}, {"edges", 1},      {"", 2}}; // an empty one changes nothing
    for (const auto& [name, type] : types) {
        ElementWall read;
        // Set beforehand so that the empty name can be seen to keep the old type.
        read.setWallType(ElementWall::edge);
        // The local wall is also called read and hides the method, hence the this. The byte 1 says
        // that there are no shapes.
        EXPECT_TRUE(this->read({&read}, boxAt(0, 0, 1, 1).name(name).byte(1).integer(3).text));
        EXPECT_EQ(read.getWallType(), type) << name;
        EXPECT_EQ(read.getDrawPriority(), 3);
        EXPECT_TRUE(read.getShapeDefs()->getShapes().empty());
    }
    EXPECT_EQ(ElementWall::wallTypeIntToString(3), "") << "an unknown type has a name";
}

TEST_F(ElementRecords, OfDefinedAreasAreWrittenAsTheyWereRead)
{
    const ElementDefinedArea area = expectWhole<ElementDefinedArea>(areaRecord());
    EXPECT_EQ(area.getName(), "the deep");
    EXPECT_EQ(area.getPos(), Vector2d(100, 200));
    EXPECT_EQ(area.getWidth(), 40);
    EXPECT_EQ(area.getHeight(), 10);
    EXPECT_EQ(area.getDrawPriority(), -2);
    EXPECT_EQ(area.getShapeDefs()->getShapes().size(), 2u);
}

TEST_F(ElementRecords, OfPathsAreWrittenAsTheyWereRead)
{
    const ElementPath path = expectWhole<ElementPath>(pathRecord());
    EXPECT_EQ(path.getName(), "up");
    EXPECT_EQ(path.getPos(), Vector2d(100, 100));
    EXPECT_EQ(path.getDrawPriority(), 12);
    // Stops the test here if points are missing, because the next lines ask for the third one.
    ASSERT_EQ(path.getPath().getNumSplinePoints(), 3);
    EXPECT_EQ(path.getPath().getSplinePoint(2).pos, Vector2d(110, -200));
    EXPECT_EQ(path.getPath().getSplinePoint(2).coefIn, Vector2d(5, 60));
    EXPECT_EQ(path.getPath().getSplinePoint(2).coefOut, Vector2d(-7, -8));
    // The first two points coincide and add nothing. From y = 100 to -200 is 300, and the
    // tolerance leaves room for the bend that the coefficients give.
    EXPECT_NEAR(path.getPath().getLength(), 300, 10);
}

TEST_F(ElementRecords, APathMayBeEmpty)
{
    // With a 2 in place of the 1, no count and no points follow, and the priority is read straight
    // away.
    ElementPath none;
    Bytes record = Bytes().name("none");
    record.text += boxAt(0, 0, 1, 1).text;
    EXPECT_TRUE(read({&none}, record.byte(2).integer(4).text)) << "only a 1 announces a path";
    EXPECT_EQ(none.getPath().getNumSplinePoints(), 0);
    EXPECT_EQ(none.getDrawPriority(), 4);
}

TEST_F(ElementRecords, OfWaterAreWrittenAsTheyWereRead)
{
    const ElementWater water = expectWhole<ElementWater>(waterRecord(-400, -100, 500, 250));
    EXPECT_EQ(water.getName(), "lagoon");
    EXPECT_TRUE(water.getDrawSkyBackground());
    EXPECT_FALSE(water.getDelayDrawBackground());
    EXPECT_EQ(water.getSkyBottomOffsetY(), -30);
    EXPECT_EQ(water.getSkyHeightWorld(), 1800);
    EXPECT_TRUE(water.getDrawWaterBackground());
    EXPECT_EQ(water.getWaterDepthWorld(), 900);
    EXPECT_FALSE(water.getDrawFrontWater());
    EXPECT_TRUE(water.getDrawBackWater());
    EXPECT_TRUE(water.getFadeEdges());
    EXPECT_EQ(water.getWaveSize(), 0.5);
    EXPECT_EQ(water.getDebrisScale(), 2);
    EXPECT_FALSE(water.getLightRay1());
    EXPECT_TRUE(water.getLightRay2());
    EXPECT_EQ(water.getWaterType(), 2);
    EXPECT_TRUE(water.getDebrisVisible(0));
    EXPECT_FALSE(water.getDebrisVisible(1));
    EXPECT_TRUE(water.getDebrisVisible(2));
    EXPECT_EQ(water.getPos(), Vector2d(200, 300));
    // The width comes from the box and is not worked out from the corners, which lie 900 apart.
    EXPECT_EQ(water.getWidth(), 60);
    // Position plus corner: 200 - 400 = -200 and 300 - 100 = 200.
    EXPECT_EQ(water.getWorldTopLeft(), Vector2d(-200, 200));
    EXPECT_EQ(water.getWorldBottomRight(), Vector2d(700, 550));
    EXPECT_EQ(water.getDrawPriority(), 5);
}

TEST_F(ElementRecords, WaterBetweenSwappedCornersIsPutRight)
{
    ElementWater turned;
    // Only left and right are swapped here. The top and bottom, already in order, must stay as
    // they are.
    EXPECT_TRUE(read({&turned}, waterRecord(500, -100, -400, 250)));
    EXPECT_EQ(turned.getTopLeft(), Vector2d(-400, -100));
    EXPECT_EQ(turned.getBottomRight(), Vector2d(500, 250));
}

TEST_F(ElementRecords, OfADecorationAreWrittenAsTheyWereRead)
{
    const ElementDecoration coral = expectWhole<ElementDecoration>(decorationRecord());
    EXPECT_EQ(coral.getCellOrAnimation().getCellPairName(), "coral");
    EXPECT_NEAR(coral.getPos().x, 0.13, 1e-9);
    EXPECT_NEAR(coral.getPos().y, -0.12, 1e-9);
    EXPECT_NEAR(coral.getAngle(), -45.25, 1e-9);
    EXPECT_FALSE(coral.getFlipX());
    EXPECT_TRUE(coral.getFlipY());
    EXPECT_EQ(coral.getClipLeft(), 3);
    EXPECT_EQ(coral.getClipRight(), 4);
    EXPECT_EQ(coral.getClipTop(), 5);
    EXPECT_EQ(coral.getClipBottom(), 6);
    EXPECT_EQ(coral.getColour(), BGUI::Colour(1, 0, 0.2f, 0.8f));
    EXPECT_EQ(coral.getWidth(), 64);
    EXPECT_EQ(coral.getHeight(), 32);
    // Half the diagonal of 64 x 32, about 35.8.
    EXPECT_NEAR(coral.getRadius(), std::hypot(32, 16), 1e-9);
    EXPECT_EQ(coral.getDrawPriority(), 9);
}

// Only the first of them names its picture, and all but the first tell only how they differ.
TEST_F(ElementRecords, OfARowOfDecorationsTellOnlyHowTheyDiffer)
{
    // The first byte tells how the picture is given: 0 is the one before, 1 an index, 2 an
    // animation's name, 3 none.
    const Bytes rock = Bytes().byte(1).integer(1), weed = Bytes().byte(2).name("weed"),
                sameAsBefore = Bytes().byte(0), nothing = Bytes().byte(3);
    // Places and priorities add up along the row: x runs 10, 12.5, 12.5, 10 and the priority 3, 4,
    // -1, -1, 0, 1. The last record gets rock although the one before it has no picture, so an
    // empty decoration does not replace the remembered cell.
    const std::string bytes =
        plainDecoration(rock, 1000, 500, 3) + plainDecoration(sameAsBefore, 250, -700, 1) +
        plainDecoration(weed, 0, 0, -5) + plainDecoration(rock, -250, 0, 0) +
        plainDecoration(nothing, 0, 0, 1) + plainDecoration(sameAsBefore, 0, 0, 1);
    ElementDecoration row[6];
    ASSERT_TRUE(read({&row[0], &row[1], &row[2], &row[3], &row[4], &row[5]}, bytes));

    const char* const names[] = {"rock", "rock", "weed", "rock", "", "rock"};
    for (int i = 0; i < 6; ++i)
        EXPECT_EQ(row[i].getDebugName(), std::string("Decoration ") + names[i]);
    EXPECT_FALSE(row[4].hasImage());
    EXPECT_NEAR(row[1].getPos().x, 12.5, 1e-9);
    EXPECT_NEAR(row[1].getPos().y, -2, 1e-9);
    EXPECT_NEAR(row[3].getPos().x, 10, 1e-9);
    EXPECT_EQ(row[2].getDrawPriority(), -1);
    EXPECT_EQ(row[5].getDrawPriority(), 1);
    // The writer must choose the same short forms as the reader expects: after the animation, rock
    // needs its index again, but after the empty decoration a 0 is enough.
    EXPECT_EQ(written({&row[0], &row[1], &row[2], &row[3], &row[4], &row[5]}), bytes);
}

TEST_F(ElementRecords, ADecorationAfterAnAnimationMustNameItsPicture)
{
    const Bytes rock = Bytes().byte(1).integer(1), weed = Bytes().byte(2).name("weed"),
                sameAsBefore = Bytes().byte(0);
    ElementDecoration row[3];
    ASSERT_TRUE(read({&row[0], &row[1], &row[2]}, plainDecoration(rock, 0, 0, 0) +
                                                      plainDecoration(weed, 0, 0, 0) +
                                                      plainDecoration(sameAsBefore, 0, 0, 0)));
    // Unlike an empty decoration, an animation clears the remembered cell, so rock does not come
    // back here.
    EXPECT_FALSE(row[2].hasImage());
}

TEST_F(ElementRecords, ADecorationWithoutAKnownPictureShowsNothing)
{
    constexpr char animation = 2, nothing = 3; // how a record begins
    // Each case gives the start of a record and the first byte expected when the decoration is
    // saved again.
    const struct {
        const char* what;
        Bytes picture;
        char isWrittenAs;
    } cases[] = {{"the same as before the first", Bytes().byte(0), nothing},
                 {"picture 2 of two", Bytes().byte(1).integer(2), nothing},
                 {"picture -1", Bytes().byte(1).integer(-1), nothing},
                 {"a senseless picture", Bytes().byte(1).integer(-2147483647), nothing},
                 {"an unknown animation", Bytes().byte(animation).name("?"), animation},
                 {"an unknown kind", Bytes().byte(255), nothing}};
    for (const auto& [what, picture, isWrittenAs] : cases) {
        SCOPED_TRACE(what);
        ElementDecoration decoration;
        // Gives it a picture first, so that one left standing by the reader would be noticed.
        decoration.setImageName("rock");
        // The picture is refused but the record is still read to its end, so the records after it
        // stay in step.
        EXPECT_TRUE(read({&decoration}, picture.text + wildDecoration()));
        EXPECT_FALSE(decoration.hasImage());
        // An unknown animation keeps its name and is saved with it. The other cases are saved as
        // having no picture.
        EXPECT_EQ(written({&decoration})[0], isWrittenAs)
            << "an animation's name is lost, or an unknown picture is saved";
    }
}

// Clips say how much is cut off at each side of a picture.
TEST_F(ElementRecords, ADecorationWithSenselessClipsCanShowAnotherPicture)
{
    ElementDecoration decoration;
    // A 0 at the start of a group refers to nothing, so the huge clips are read while there is no
    // picture to measure them against.
    EXPECT_TRUE(read({&decoration}, Bytes().byte(0).text + wildDecoration()));
    decoration.setImageName("rock");
    // The record said -2147483647 here and 2147483647 for the top. Both are 0 once rock is shown.
    EXPECT_EQ(decoration.getClipRight(), 0);
    EXPECT_EQ(decoration.getClipTop(), 0);
}

// Whatever a damaged record makes of an element, it can stand in a level.
TEST_F(ElementRecords, SurviveDamage)
{
    // The seed is fixed and the standard defines this generator's numbers, so each run does the
    // same damage and a failure can be repeated.
    std::mt19937 random(5);
    const auto world = std::make_shared<b2World>(b2Vec2(0, 0));
    BGUI::ImageMaps::get("reef")->setGraphic(std::make_unique<support::RecordingGraphic>());
    // Takes the bytes by value and spoils that copy. There is nothing to expect at the end: the
    // test passes if no step crashes or hangs.
    const auto damage = [&](Element& element, std::string bytes) {
        // Counts down to 0 inclusive, so one to four bytes are overwritten. The same place may be
        // hit twice.
        for (int count = random() % 4; count >= 0; --count)
            bytes[random() % bytes.size()] = static_cast<char>(random());
        // The result is ignored on purpose, since damage may or may not make a record unreadable.
        // The element must cope with the steps below either way.
        read({&element}, bytes);
        // The element needs its world before it can create a body in it.
        element.setb2world(world);
        element.createB2Body();
        element.draw(SpriteToScreen());
        Quadtree tree;
        // The tree gets a clone, because the element itself belongs to the caller.
        tree.addElement(element.clone());
    };
    for (int i = 0; i < 200; ++i) {
        ElementWall wall;
        damage(wall, wallRecord());
        ElementDefinedArea area;
        damage(area, areaRecord());
        area.getRandomPoint();
        ElementPath path;
        damage(path, pathRecord());
        ElementWater water;
        damage(water, waterRecord(-1, -2, 3, 4));
        ElementDecoration decoration;
        damage(decoration, decorationRecord());
        // Steps the world while this round's elements are still in scope, so their bodies take
        // part with whatever shapes the damage gave them.
        world->Step(0.016f, 8, 3);
    }
}

TEST_F(ElementRecords, InXmlAreWrittenAsTheyWereRead)
{
    const std::string box =
        R"(posx="1.500000" posy="-2.000000" width="30.000000" height="4.000000")";
    const std::string colour = R"(r="1.000000" g="0.500000" b="0.250000" a="0.000000")";
    // The texts are compared letter by letter, so the order of attributes, the six decimals and
    // the indentation matter.
    const struct {
        std::shared_ptr<Element> element;
        std::string text;
    } cases[] = {
        {std::make_shared<ElementWall>(),
         "<e " + box + " walltype=\"goo_only\" priority=\"7\">\n" + twoShapes + "</e>\n"},
        {std::make_shared<ElementDefinedArea>(),
         "<e name=\"bay\" " + box + " priority=\"7\">\n" + twoShapes + "</e>\n"},
        {std::make_shared<ElementPath>(), "<e name=\"way\" " + box + R"( priority="7">
    <path>
        <point x="1.000000" y="2.000000" coefinx="3.000000" coefiny="4.000000" coefoutx="5.000000" coefouty="6.000000" />
    </path>
</e>
)"},
        {std::make_shared<ElementWater>(), "<e name=\"sea\" " + box +
                                               " x1=\"-5.000000\" y1=\"-6.000000\" x2=\"7.000000\" "
                                               "y2=\"8.000000\" priority=\"7\" />\n"},
        {std::make_shared<ElementDecoration>(),
         "<e cell=\"coral\" posx=\"1.500000\" posy=\"-2.000000\" angle=\"90.000000\" "
         "flipx=\"true\" "
         "flipy=\"false\" clipleft=\"1\" clipright=\"2\" cliptop=\"3\" clipbottom=\"4\" " +
             colour + " width=\"30.000000\" height=\"4.000000\" priority=\"7\" />\n"},
        {std::make_shared<ElementDecoration>(),
         "<e anim=\"weed\" posx=\"1.500000\" posy=\"-2.000000\" angle=\"0.000000\" flipx=\"false\" "
         "flipy=\"true\" clipleft=\"0\" clipright=\"0\" cliptop=\"0\" clipbottom=\"0\" " +
             colour + " width=\"30.000000\" height=\"4.000000\" priority=\"7\" />\n"},
        {std::make_shared<ElementGooStart>(),
         "<e x=\"1.500000\" y=\"-2.000000\" area=\"20.000000\" singleplayer=\"false\" "
         "multiplayer1=\"true\" multiplayer2=\"true\" entitytype=\"2\" priority=\"7\" />\n"}};
    for (const auto& [element, text] : cases) {
        readXML(*element, text);
        EXPECT_EQ(writtenXML("e", *element), text);
        EXPECT_EQ(writtenXML("e", *element->clone()), text);
        EXPECT_EQ(element->getPos(), Vector2d(1.5, -2));

        // Reads into the same element again. An absent position is set to 0, but an absent
        // priority leaves the 7 from the first record.
        readXML(*element, "<e/>");
        EXPECT_EQ(element->getPos(), Vector2d(0, 0)) << "a missing position";
        EXPECT_EQ(element->getDrawPriority(), 7) << "a missing priority";
    }
}

TEST_F(ElementRecords, InXmlAnAnimationWinsOverACell)
{
    ElementDecoration decoration;
    readXML(decoration, R"(<e cell="coral" anim="weed" r="7"/>)");
    EXPECT_EQ(decoration.getCellOrAnimation().getAnimationDefName(), "weed");
    // The 7 is cut down to 1, and the three missing parts are 1 as well.
    EXPECT_EQ(decoration.getColour(), BGUI::Colour(1, 1, 1, 1));
}

TEST_F(ElementRecords, InXmlWaterBetweenSwappedCornersIsPutRight)
{
    ElementWater water;
    readXML(water, R"(<e x1="5" x2="-5" y1="-1" y2="1"/>)");
    EXPECT_EQ(water.getTopLeft(), Vector2d(-5, -1));
    // No width is given, so it comes from the corners: 5 - -5 = 10. A width in the record stays,
    // as the 30 does in the test of all kinds, whose corners are 12 apart.
    EXPECT_EQ(water.getWidth(), 10);
}

// Otherwise a damaged file could fill the memory with the points along its paths.
TEST_F(ElementRecords, ThePathsOfOneFileHaveALimitTogether)
{
    ElementPath path;
    // Two points 300,000 apart make a tiny record with a very long curve, so the number of points
    // in the file says little about the memory needed.
    path.getPath().addPoint({{0, 0}, {}, {100'000, 0}});
    path.getPath().addPoint({{300'000, 0}, {-100'000, 0}, {}});
    const std::string record = written({&path});

    int count = 0;
    // read() starts a new group each time, yet the limit still adds up over the calls. The path is
    // replaced after each round so that it starts empty, and the count ends the loop if nothing is
    // ever refused.
    for (ElementPath next; count < 30 && read({&next}, record); next = {})
        ++count;
    // Together the two checks ask for 6 to 29 accepted paths, without tying the test to the exact
    // limit.
    EXPECT_GT(count, 5) << "the paths of a whole file are refused";
    EXPECT_LT(count, 30) << "a file may have as many paths as it likes";
}
