/*
 * Takes skeletons through the binary file and XML and back, and checks what becomes of input that
 * is cut short, nested too deeply or incomplete. One helper builds the bytes of a shark by hand
 * and another compares the loaded bones and cells with the same numbers, so the two have to change
 * together. The manager is a singleton that takes in the binary file without a call of load, so
 * tests that rely on this write the file before they ask for a skeleton. Others create, rename,
 * search and compare skeletons in memory.
 */
#include "graphics/skeleton/SkeletonManager.h"

#include "DataFolder.h"
#include "graphics/images/ImageMaps.h"
#include "support/Bytes.h"
#include "support/FullDisk.h"
#include "support/LogCapture.h"

#include <gtest/gtest.h>

using BGUI::Colour;
using support::Bytes;

namespace {

// The animations of a bone or a cell, all of which are empty but one.
void addSlots(Bytes& file, int filledSlot = -1, const Bytes& filled = {})
{
    // The number of slots comes first, then for each slot its name and its number of keys. The
    // filled bytes must begin with their own number of keys, because they take the place of the 0
    // that an empty slot gets.
    file.integer(AnimationSlot::count);
    for (int slot = 0; slot < AnimationSlot::count; ++slot) {
        file.name(BoneAnimations::getAnimName(slot));
        if (slot == filledSlot)
            file.text += filled.text;
        else
            file.integer(0);
    }
}

std::string sharkFile()
{
    // A bone is its name, whether it is a trigger, whether it only moves, two base values, its
    // animations, its cells and its children, the last three each led by their number. The two
    // values are x and y for a bone that only moves, and angle and length for one that turns.
    Bytes file;
    file.integer(1).name("shark");
    file.name("root").integer(0).integer(1).real32(3).real32(4); // only moves
    addSlots(file);
    file.integer(0).integer(2);

    file.name("body").integer(1).integer(0).real32(90).real32(50); // a trigger that turns
    Bytes turn;
    // Two keys of five numbers each: time, angle, scale of the length, and x and y of the
    // translation.
    turn.integer(2).real32(0.5f).real32(10).real32(2).real32(6).real32(7);
    turn.real32(1).real32(0).real32(1).real32(0).real32(0); // at the end of the cycle
    addSlots(file, AnimationSlot::swim, turn);
    // One cell: its name, an angle of 45, a translation of (1, 2) and the drawing priority 9.
    file.integer(1).name("fin").real32(45).real32(1).real32(2).integer(9);
    Bytes key;
    // One key at 0.25 with a scale of (2, 3). The colour takes four bytes, while the corners that
    // follow have four floats each. Their last number tells them apart: 0.25, 0.5, 0.75 and 1.
    key.integer(1).real32(0.25f).real32(2).real32(3).byte(255).byte(128).byte(0).byte(255);
    for (int corner = 1; corner <= 4; ++corner)
        key.real32(0.5f).real32(1).real32(0.25f).real32(corner / 4.0f);
    addSlots(file, AnimationSlot::attack, key);
    file.integer(0);

    file.name("tail").integer(0).integer(0).real32(180).real32(40);
    addSlots(file);
    file.integer(0).integer(0);
    return file.text;
}

void expectShark(const SkeletonManager& skeletons)
{
    // The pointer is kept in a variable because the references below reach into the skeleton. If
    // it is null, the assertion leaves this function but not the test that called it.
    const auto shark = skeletons.getSkeleton("shark");
    ASSERT_TRUE(shark);
    const SkeletonBone& root = *shark->getRootBone();
    EXPECT_EQ(root.getBaseTranslation(), BGUI::Vector2df(3, 4));
    EXPECT_EQ(root.getBaseLength(), 0);

    const SkeletonBone& body = *shark->getBone("body");
    EXPECT_TRUE(body.getIsTrigger());
    EXPECT_EQ(body.getBaseAngle(), 90);
    EXPECT_EQ(body.getBaseLength(), 50);
    // The file gives a bone that turns no translation, so this value doesn't come from there.
    EXPECT_EQ(body.getBaseTranslation(), BGUI::Vector2df(1, 0));
    const BoneAnimationFrame& swim = *body.getBoneAnimations()[AnimationSlot::swim].begin();
    EXPECT_EQ(swim.time, 0.5f);
    EXPECT_EQ(swim.angle, 10);
    EXPECT_EQ(swim.lengthScale, 2);
    EXPECT_EQ(swim.translation, BGUI::Vector2df(6, 7));
    // Moment 0.1 lies before the first key at 0.5. If the last key, with its angle of 0, also
    // counted as the start of the cycle, a straight line from 0 to 10 would give 2 here.
    EXPECT_EQ(body.getBoneAnimations()[AnimationSlot::swim].getAngleAtTime(0.1f), 10)
        << "the key at the end of the cycle doesn't make the bone wait at its first key";

    ASSERT_EQ(body.getNumCells(), 1);
    const ImageBoneLink& fin = body.getCell(0);
    EXPECT_EQ(fin.pair, BGUI::ImageMaps::instance().getPair("fin"));
    EXPECT_EQ(fin.angle, 45);
    EXPECT_EQ(fin.translation, BGUI::Vector2df(1, 2));
    EXPECT_EQ(fin.drawPriority, 9);
    const CellAnimationFrame& attack = *fin.animations[AnimationSlot::attack].begin();
    EXPECT_EQ(attack.time, 0.25f);
    EXPECT_EQ(attack.scale, BGUI::Vector2df(2, 3));
    EXPECT_NEAR(attack.colour.g, 128 / 255.0, 1e-5);
    // The third corner was written with 3 / 4 as its last number.
    EXPECT_EQ(attack.corners[2], Colour(0.5f, 1, 0.25f, 0.75f));

    // Children keep the order of the file, so the body is number 0 and the tail number 1.
    EXPECT_EQ(root.getChildren()[1]->getName(), "tail");
    EXPECT_EQ(root.getChildren()[1]->getParentBone(), &root);
}

std::string searched(const SkeletonManager& skeletons, std::string_view text, int limit)
{
    // Each name is followed by a space, so one comparison of strings covers the number of
    // skeletons found as well as their order. Nothing found gives an empty string.
    std::vector<SkeletonManager::SkeletonPtr> found;
    skeletons.getSearchedList(text, limit, found);
    std::string names;
    for (const auto& skeleton : found)
        names += skeleton->getName() + " ";
    return names;
}

// The game reads the binary file, and its skeleton editor writes it.
class SkeletonManagerTest : public testing::Test {
protected:
    SkeletonManagerTest()
    {
        // The shark's cell refers to its picture by name, so an image map with a cell called "fin"
        // has to exist before a skeleton is read.
        data.write(DataFolder::imageMaps, R"(<imagemaps><imagemap name="fish">
            <cell name="fin" x1="0" y1="0" x2="10" y2="10"/></imagemap></imagemaps>)");
    }

    // Declared before the data folder, so it is there first and goes last. It also lets a test
    // count the messages with a certain word.
    const support::LogCapture quiet;
    const DataFolder data;
};

}

TEST_F(SkeletonManagerTest, ReadsTheBinaryFileAndWritesBothKindsBack)
{
    data.write(DataFolder::skeletons, sharkFile());
    SkeletonManager& skeletons = SkeletonManager::instance();
    expectShark(skeletons);
    // The skeleton editor changes and saves a copy.
    skeletons.addSkeleton(std::make_shared<Skeleton>(*skeletons.getSkeleton("shark")));
    ASSERT_TRUE(skeletons.writeXML());
    // With the old file emptied, the comparison below can succeed only if save writes the whole
    // shark again.
    data.write(DataFolder::skeletons, "");
    ASSERT_TRUE(skeletons.save());
    // The files must agree byte for byte, so the order of bones and slots has to survive, and a
    // colour byte such as 128 must come back as 128 after it was a fraction.
    EXPECT_EQ(host::files::read(DataFolder::skeletons), sharkFile());

    data.write(DataFolder::skeletons, "");
    // The reference from above must not be used after this, which is why the lines below ask for
    // the instance again. The new one finds an empty binary file, so the shark can come only from
    // the XML.
    SkeletonManager::deleteInstance();
    EXPECT_FALSE(SkeletonManager::instance().getSkeleton("shark"));
    ASSERT_TRUE(SkeletonManager::instance().readXML());
    expectShark(SkeletonManager::instance());
}

TEST_F(SkeletonManagerTest, ReportsAFullDisk)
{
    data.write(DataFolder::skeletons, sharkFile());
    // The disk is full from here to the end of the test. The shark has to be written before, or
    // there would be nothing to save.
    const support::FullDisk full;
    EXPECT_FALSE(SkeletonManager::instance().save());
    EXPECT_FALSE(SkeletonManager::instance().writeXML());
}

TEST_F(SkeletonManagerTest, XmlKeepsDefaultsForWhatIsMissing)
{
    data.write(DataFolder::xmlSkeletons, R"(<skeletons>
        <skeleton name="empty"/>
        <creature name="crab"><bone name="shell" translationonly="perhaps" baselength="5">
            <cells><ibl name="no such cell"><cellanimations>
                <cellanim name="idle"><frame time="0.5"><p2col r="0.5"/></frame></cellanim>
                <cellanim name="dance"><frame time="0.5"/></cellanim>
            </cellanimations></ibl></cells>
            <animations><boneanim name="idle"><frame/><frame time="1"/></boneanim></animations>
        </bone></creature>
    </skeletons>)");
    SkeletonManager& skeletons = SkeletonManager::instance();
    ASSERT_TRUE(skeletons.readXML());
    // A skeleton without bones still gets a root, so callers can use its root bone.
    EXPECT_EQ(skeletons.getSkeleton("empty")->getRootBone()->getName(), "root");

    const SkeletonBone& shell = *skeletons.getSkeleton("crab")->getRootBone();
    // "perhaps" is neither yes nor no and leaves the default, while the valid length beside it is
    // still read.
    EXPECT_FALSE(shell.getTranslationOnly());
    EXPECT_EQ(shell.getBaseLength(), 5);
    EXPECT_EQ(shell.getBoneAnimations()[AnimationSlot::idle].getNumFrames(), 2);
    const ImageBoneLink& link = shell.getCell(0);
    // An unknown cell falls back to the pair "0null", but the link keeps the name that the file
    // gave.
    EXPECT_EQ(link.pair, BGUI::ImageMaps::instance().getPair("0null"));
    EXPECT_EQ(link.cellName, "no such cell");
    EXPECT_EQ(link.drawPriority, -1);
    const CellAnimationFrame& key = *link.animations[AnimationSlot::idle].begin();
    // In the XML the corners count from 1, so p2col is corners[1]. Only its red is given, and the
    // other three parts stay 1.
    EXPECT_EQ(key.corners[1], Colour(0.5f, 1, 1, 1));
    EXPECT_EQ(key.corners[0], Colour());
}

TEST_F(SkeletonManagerTest, ADamagedFileAddsNothing)
{
    SkeletonManager& skeletons = SkeletonManager::instance();
    EXPECT_FALSE(skeletons.load()); // missing

    const std::string whole = sharkFile();
    // Steps of 7 shift the cut against values of four bytes: the lengths 1, 8, 15 and 22 leave the
    // remainders 1, 0, 3 and 2. The whole length is left out, as that file is good.
    for (std::size_t length = 1; length < whole.size(); length += 7) {
        data.write(DataFolder::skeletons, whole.substr(0, length));
        EXPECT_FALSE(skeletons.load()) << length << " bytes";
    }

    // A worm of 10,000 bones, each of which hangs on the one before, and a file that announces more
    // skeletons than memory holds.
    Bytes deep;
    deep.integer(1).name("worm");
    for (int i = 0; i < 10000; ++i) {
        deep.name("").integer(0).integer(0).real32(0).real32(0).integer(0); // no slots
        // No cells, and one child for each bone but the last, number 9999. The file is thus
        // complete, and its depth is the reason to refuse it.
        deep.integer(0).integer(i < 9999 ? 1 : 0);
    }
    for (const Bytes& bad : {deep, Bytes().integer(0x7fffffff)}) {
        data.write(DataFolder::skeletons, bad.text);
        EXPECT_FALSE(skeletons.load());
    }
    // An empty text matches every name, so an empty result means that not even the bones read
    // before the damage left a skeleton behind.
    EXPECT_EQ(searched(skeletons, "", 20), "");
    EXPECT_GT(quiet.count("damaged"), 0);
}

TEST_F(SkeletonManagerTest, WritesOnlyWhatItCanRead)
{
    data.write(DataFolder::skeletons, sharkFile());
    SkeletonManager& skeletons = SkeletonManager::instance();
    SkeletonBone* last = skeletons.createSkeleton("worm", "")->getRootBone();
    // The root has depth 0, so the last bone added has exactly the greatest depth that is allowed.
    for (int depth = 1; depth <= SkeletonBone::deepest; ++depth)
        last = &last->addBone(std::make_unique<SkeletonBone>());
    EXPECT_TRUE(skeletons.save() && skeletons.load());

    // The load has read the worm anew, so the end of the chain is looked up again instead of using
    // the old pointer.
    last = skeletons.getSkeleton("worm")->getRootBone();
    while (!last->getChildren().empty())
        last = last->getChildren().front().get();
    // One bone more than the limit. Save has to refuse it and leave the file of the earlier save
    // as it was, which the load then proves.
    last->addBone(std::make_unique<SkeletonBone>());
    EXPECT_FALSE(skeletons.save());
    EXPECT_TRUE(skeletons.load()) << "the failed save damaged the file";
}

TEST_F(SkeletonManagerTest, KeysOfAnUnknownAnimationArePassedOver)
{
    Bytes file;
    file.integer(1).name("crab").name("root").integer(0).integer(1).real32(0).real32(0);
    // Two animations are announced instead of the full number of slots, and the first has a name
    // that no slot has. Its key of five numbers must still be read, or the reader would look for
    // "walk" in the middle of it.
    file.integer(2).name("dance").integer(1);
    for (int i = 0; i < 5; ++i)
        file.real32(1);
    file.name("walk").integer(1);
    for (int i = 0; i < 5; ++i)
        file.real32(0.5f);
    file.integer(0).integer(0);
    data.write(DataFolder::skeletons, file.text);

    const auto crab = SkeletonManager::instance().getSkeleton("crab");
    ASSERT_TRUE(crab);
    const BoneAnimations& animations = crab->getRootBone()->getBoneAnimations();
    EXPECT_EQ(animations[AnimationSlot::walk].getNumFrames(), 1);
    EXPECT_EQ(animations[AnimationSlot::idle].getNumFrames(), 0);
}

TEST_F(SkeletonManagerTest, ANewSkeletonHasTheBonesOfItsModel)
{
    SkeletonManager& skeletons = SkeletonManager::instance();
    // A model that doesn't exist is no error: the skeleton begins with a root bone.
    const auto shark = skeletons.createSkeleton("shark", "no such model");
    shark->getRootBone()->addBone(std::make_unique<SkeletonBone>()).setName("fin");
    const auto copy = skeletons.createSkeleton("whale", "shark");
    EXPECT_NE(copy, shark);
    EXPECT_TRUE(copy->getBone("fin"));
}

// A safeguard: the skeleton editor refuses a name that is taken.
TEST_F(SkeletonManagerTest, ARenamedSkeletonReplacesTheOneOfThatNameWhichLivesOnWhereItIsShown)
{
    SkeletonManager& skeletons = SkeletonManager::instance();
    const auto shark = skeletons.createSkeleton("shark", "");
    shark->getRootBone()->addBone(std::make_unique<SkeletonBone>()).setName("fin");
    const auto copy = skeletons.createSkeleton("whale", "shark");
    skeletons.changeName("whale", "shark");
    EXPECT_EQ(searched(skeletons, "", 20), "shark ");
    EXPECT_EQ(skeletons.getSkeleton("shark"), copy);
    EXPECT_TRUE(shark->getBone("fin")); // still somebody's

    // Removal goes by the object and not by its name, since the name "shark" now belongs to the
    // copy.
    skeletons.removeSkeleton(shark); // not the one that took its name
    EXPECT_EQ(skeletons.getSkeleton("shark"), copy);
    skeletons.removeSkeleton(copy);
    // No skeleton has this name any more, and renaming it must not create an entry for "squid".
    skeletons.changeName("shark", "squid");
    EXPECT_EQ(searched(skeletons, "", 20), "");
}

// The skeleton editor offers skeletons to authors like this.
TEST_F(SkeletonManagerTest, SearchPutsNamesThatBeginWithTheTextFirst)
{
    SkeletonManager& skeletons = SkeletonManager::instance();
    for (const char* name : {"shark", "zebra", "arkfish"})
        skeletons.createSkeleton(name, "");
    EXPECT_EQ(searched(skeletons, "ark", 20), "arkfish shark ");
    // The search stops once it has more than the limit: one name is not more than 1, so a second
    // is added, and "zebra" is left out.
    EXPECT_EQ(searched(skeletons, "", 1), "arkfish shark ")
        << "it doesn't stop as soon as it has more than one";
    EXPECT_EQ(searched(skeletons, "Ark", 20), "");
}

// A difference holds the base values of the bones that changed, whatever kind they are. No file of the game has one.
TEST_F(SkeletonManagerTest, ADifferenceBringsTheChangedBonesOver)
{
    data.write(DataFolder::skeletons, sharkFile());
    const auto shark = SkeletonManager::instance().getSkeleton("shark");
    Skeleton bent(*shark);
    bent.getRootBone()->setBaseTranslationX(33);
    bent.getBone("tail")->setBaseAngle(170);
    bent.getBone("tail")->setBaseTranslationX(5); // doesn't count for a bone that turns

    constexpr const char* file = "game/editabledirect/difference.bin";
    BGUI::BinaryFile binary;
    ASSERT_TRUE(binary.openWriteFile(file));
    bent.writeDiffBinary(*shark, binary);
    ASSERT_TRUE(binary.close());
    Bytes expected;
    // The 1 says that there is a difference, and the 3 is the number of bones. Each bone then has
    // a 0 if it is unchanged, or a 1 with its name and its two base values.
    expected.name("shark").integer(1).integer(3);
    // The 0 at the end belongs to the body, which didn't change.
    expected.integer(1).name("root").real32(33).real32(4).integer(0);
    expected.integer(1).name("tail").real32(170).real32(40);
    EXPECT_EQ(host::files::read(file), expected.text);
    BGUI::XmlElement xml("difference");
    bent.writeDiffXML(*shark, xml);

    Skeleton fromBinary(*shark);
    // The body comes before the tail, so the loop below finds the renamed body under this name,
    // and the real tail is checked after it as the root's second child.
    fromBinary.getBone("body")->setName("tail"); // two of a name both change
    ASSERT_TRUE(binary.openReadFile(file));
    fromBinary.readDiffBinary(binary);
    EXPECT_TRUE(binary.close());
    Skeleton fromXml(*shark);
    fromXml.readDiffXML(xml);
    for (const Skeleton* skeleton : {&fromBinary, &fromXml}) {
        EXPECT_EQ(skeleton->getRootBone()->getBaseTranslation(), BGUI::Vector2df(33, 4));
        EXPECT_EQ(skeleton->getBone("tail")->getBaseAngle(), 170);
        EXPECT_EQ(skeleton->getBone("tail")->getBaseLength(), 40);
    }
    EXPECT_EQ(fromBinary.getRootBone()->getChildren()[1]->getBaseAngle(), 170);

    // Skeletons with other bones have no such difference.
    bent.getRootBone()->addBone(std::make_unique<SkeletonBone>());
    ASSERT_TRUE(binary.openWriteFile(file));
    bent.writeDiffBinary(*shark, binary);
    ASSERT_TRUE(binary.close());
    // The added bone makes four against three, so a 0 follows the name and no bones are listed.
    EXPECT_EQ(host::files::read(file), Bytes().name("shark").integer(0).text);
}
