/*
 * Tests what the editor of entity definitions does beyond the other editors: points and shapes
 * placed by clicks, the dialogs for shadow and reticle, and what saving passes on to the game. The
 * driver makes the clicks, and the results are read from two places. shown() is the entity on
 * display, and definition() is the shared definition of a name, where new shapes can be seen even
 * before a save. Where a file matters, a test also compares its text or restarts the game to have
 * it read again.
 */
#include "tools/definitions/ElementEntityDefEditor.h"
#include "entities/definitions/EatenEntityDefs.h"
#include "graphics/skeleton/SkeletonState.h"
#include "tools/ToolsDriver.h"
#include "world/physics/ShapeDefs.h"

using BGUI::Vector2d;

namespace {

// The editor of what the game has to know about a creature's picture: its shapes for collisions and
// bites, the way of its food, its shadow and its reticle. It is open on the shark.
class ElementEntityDefEditorTest : public testing::Test {
protected:
    ElementEntityDefEditorTest()
    {
        game.openEditor(ScreenName::elementEntityDefEditor);
        game.pickRow("definitions", "shark");
    }

    // Ask for it anew after another row is picked or the editor is reopened, since another entity
    // may be on display then.
    ElementEntity& shown() { return *game.shown<ElementEntityDefEditor>().getShown(); }
    // The name must exist, as the result of getDef() is used without a check.
    static ElementEntity& definition(const std::string& name)
    {
        return *ElementEntityDefs::instance().getDef(name);
    }

    // Clicks a place beside the middle of the entity, in pixels.
    void place(int x, int y) { game.click(512 + x, 384 + y); }

    ToolsDriver game;
};

}

TEST_F(ElementEntityDefEditorTest, ASavedChangeIsTheOnlyOneAndReachesThePlayer)
{
    const std::string before = game.asset("entityintersections.xml");
    game.hit("Stomach");
    place(50, -25);
    game.hit("MouthEntry");
    place(100, -25);
    const Vector2d stomach = shown().getStomachPos();
    const Vector2d mouthEntry = shown().getMouthEntryPos();
    // The clicks were 50 and 100 pixels from the middle, so one x is twice the other at any scale.
    // A shift would show: 10 pixels too many give 60 and 110, and 110 isn't 2 * 60.
    EXPECT_NEAR(mouthEntry.x, 2 * stomach.x, 1e-3) << "one of them isn't where the click was";
    game.exitEditor();
    const auto lost = lostLines(before, game.asset("entityintersections.xml"));
    // Both points stand in the same line of the file, so a second lost line would mean that saving
    // has altered something else.
    EXPECT_EQ(lost.size(), 1u) << testing::PrintToString(lost);

    // The first round sees the definitions in memory, the second those read from the saved file.
    for (const bool restarts : {false, true}) {
        if (restarts)
            game.restart();
        const ElementEntity& player = *game.loadSharkLevel().getZodiDed(0);
        EXPECT_TRUE(player.getStomachPos().roughlyEqual(stomach, 1e-3));
        EXPECT_TRUE(player.getMouthEntryPos().roughlyEqual(mouthEntry, 1e-3));
    }
}

TEST_F(ElementEntityDefEditorTest, TheStomachIsPlacedByOneClickOnly)
{
    // If this choice were still waiting, the click would set the mouth's entry and leave the
    // stomach where it was.
    game.hit("MouthEntry");
    game.hit("Stomach"); // instead
    place(50, -25);
    const Vector2d stomach = shown().getStomachPos();
    EXPECT_TRUE(stomach.x > 0 && stomach.y < 0) << "it isn't where the click was";
    // A click in the very middle would bring the stomach close to zero if it were still being
    // placed.
    place(0, 0);
    EXPECT_EQ(shown().getStomachPos(), stomach) << "the next click has moved it";
}

TEST_F(ElementEntityDefEditorTest, SavingKeepsTheSizeAndTheSideOfTheCreature)
{
    // Saving measures the creature again. Its coverage may come out slightly different, by a
    // twentieth at most, but its width has to stay exactly the same.
    const double width = definition("shark").getWidth();
    const double coverage = definition("shark").getAreaCoverage();
    game.hit("Flip Y"); // only turns it in the editor
    game.hit("Add Circle");
    game.menu("File", "Save");
    EXPECT_EQ(definition("shark").getWidth(), width);
    EXPECT_NEAR(definition("shark").getAreaCoverage(), coverage, coverage / 20);
    EXPECT_FALSE(definition("shark").getFlipY());
}

// While a creature is small, a single simple shape collides instead of all others.
TEST_F(ElementEntityDefEditorTest, SavingMakesTheShapeOfSmallCreaturesAnew)
{
    const auto whileSmall = [] { return definition("shark").getCollisionShapes().getSmallShape(); };
    // Taken before the save, to tell a shape that was made anew from one that was merely kept.
    const auto before = whileSmall();
    game.hit("Add Circle");
    game.menu("File", "Save");
    EXPECT_TRUE(whileSmall() && whileSmall() != before);
}

TEST_F(ElementEntityDefEditorTest, TheCreatureIsStillChosenWhenTheEditorOpensAgain)
{
    // The fixture's constructor has picked the shark, and nothing picks it again after this.
    game.exitEditor();
    game.openEditor(ScreenName::elementEntityDefEditor);
    EXPECT_EQ(game.shown<BGUI::ListBox>("definitions").getSelectedString(), "shark");
}

// The game can hold only eight corners of a shape that collides.
TEST_F(ElementEntityDefEditorTest, OnlyTheHelpArrowTakesMoreThanEightCorners)
{
    // The second number is how many of ten clicks become corners: eight for the mouth, all ten for
    // the arrow.
    for (const auto& [set, most] : {std::pair("Mouth", 8), {"HelpArrow", 10}}) {
        game.hit(set);
        game.hit("Add Convex Poly");
        for (int i = 0; i < 10; ++i) {
            // The places lie on a circle, 0.6 radians apart, so each is a true corner of a convex
            // shape. The last is at 5.4, short of the full turn of about 6.28, so none falls on
            // the first.
            place(int(150 * std::cos(i * 0.6)), int(150 * std::sin(i * 0.6)));
            if (i >= most)
                game.hit("Ok"); // of the message that there can't be more
        }
        const ElementEntity& shark = definition("shark");
        const ShapeDefs& shapes =
            set == std::string("Mouth") ? shark.getMouthShapes() : shark.getHelperArrowShapes();
        // The shape just added is the last of its set.
        EXPECT_EQ(shapes.getShapes().back()->getCorners().size(), most) << set;
    }
}

TEST_F(ElementEntityDefEditorTest, ACornerOfAShapeShowsAndMovesByDragsAndKeys)
{
    game.hit("Add Convex Poly");
    // This is where the first corner will be, 150 pixels above the middle: 384 - 150 = 234.
    const auto before = game.draw().pixel(512, 234);
    place(0, -150);
    EXPECT_NE(game.draw().pixel(512, 234), before) << "it is invisible";
    place(-100, 0);
    place(150, 0);

    // The right edge of the new shape is in the units of the entity, not in pixels, so the checks
    // only ask whether it has grown.
    const auto right = [&] {
        return definition("shark").getCollisionShapes().getShapes().back()->getExtentX2();
    };
    const double placed = right();
    game.hit("Move");
    // Takes hold of the third corner, at 512 + 150 = 662, and pulls it 30 pixels to the right.
    game.stroke(662, 384, 692, 384);
    const double dragged = right();
    EXPECT_GT(dragged, placed) << "the drag doesn't move it";
    // Clears the change made by the drag, so that hasChanges() at the end tells about the key
    // alone.
    game.menu("File", "Save");
    // The key moves the corner under the pointer, which the drag has left at 692.
    game.hover(692, 384);
    game.key(game.letter('D'));
    EXPECT_GT(right(), dragged) << "the key doesn't move it";
    EXPECT_TRUE(game.shown<ElementEntityDefEditor>().hasChanges()) << "the move won't be saved";
}

TEST_F(ElementEntityDefEditorTest, TheEntityCanBeTurnedAndAnimated)
{
    const auto atRest = game.middle();
    game.slide("rotation", 0.25);
    EXPECT_TRUE(game.middle() != atRest) << "it doesn't turn";
    // Turning back also matters for the last check, which would otherwise see the rotation instead
    // of the animation.
    game.slide("rotation", 0);
    EXPECT_TRUE(game.middle() == atRest) << "it doesn't turn back";
    game.holding(host::Key::leftControl, [&] { game.key(host::Key::digit1); });
    game.wait(0.4);
    EXPECT_TRUE(game.middle() != atRest) << "it doesn't move";
}

// So that the mouth's shapes can be fitted to it.
TEST_F(ElementEntityDefEditorTest, TheMouthStandsOpen)
{
    // y grows downwards, so a larger one means a lower jaw.
    const auto jaw = [](const SkeletonState& pose) {
        return pose.getBoneState("jaw_bottom")->getEndPos().y;
    };
    // A second pose of the same skeleton, which nothing animates, serves as the closed mouth.
    // updateTree() works out where its bones are before the jaw is read.
    SkeletonState closed(shown().getSkeleton());
    closed.getRootBoneState()->updateTree({});
    game.step();
    EXPECT_GT(jaw(*shown().getSkeletonState()), jaw(closed) + 1);
}

TEST_F(ElementEntityDefEditorTest, TheShadowKeepsWhatIsEnteredAndSaved)
{
    const auto open = [&] { game.menu("Edit", "Shadow"); };
    // checkForm() opens the dialog by itself and returns what it has entered, for comparison after
    // the editor was left and opened again.
    const auto entered = game.checkForm("entityshadow", open);
    const Vector2d source = shown().getShadowSourceOffsetEnt();
    const Vector2d offset = shown().getShadowOffsetEnt();
    const Vector2d size(shown().getShadowWidthEnt(), shown().getShadowHeightEnt());
    for (const Vector2d& pair : {source, offset, size})
        EXPECT_GT(pair.x, pair.y)
            << "two fields are mixed up"; // checkForm enters more into the first
    game.exitEditor();
    game.openEditor(ScreenName::elementEntityDefEditor);
    open();
    game.expectValues("entityshadow", entered);
}

TEST_F(ElementEntityDefEditorTest, TheShadowChangesAtOnceAndCancelTakesThatBack)
{
    const double opacity = shown().getShadowOpacity();
    game.menu("Edit", "Shadow");
    game.fill("Opacity", "0.6");
    // The number counts while the dialog is still open, before any Ok.
    EXPECT_EQ(shown().getShadowOpacity(), 0.6);
    EXPECT_TRUE(game.insistsOnDialog()) << "one can leave without an answer";
    game.hit("Cancel");
    EXPECT_EQ(shown().getShadowOpacity(), opacity);
}

TEST_F(ElementEntityDefEditorTest, TheShadowOfOneCreatureIsNotOfferedForAnother)
{
    game.pickRow("definitions", "clownfish_base");
    game.menu("Edit", "Shadow");
    // The clownfish gets a shape first, so that the dialog has something it could wrongly carry
    // over to the shark.
    game.pickRow("Shadow Shape", "shadowcircle1");
    game.hit("Ok");
    game.pickRow("definitions", "shark");
    game.menu("Edit", "Shadow");
    EXPECT_FALSE(shown().getShadowPair());
}

// Their changes would be lost: the file holds only the creatures that they are made from.
TEST_F(ElementEntityDefEditorTest, VariantsAreNotListed)
{
    // A negative row means that the list has no such entry.
    EXPECT_LT(game.shown<BGUI::ListBox>("definitions").getItem("clownfish_barrel1"), 0);
}

TEST_F(ElementEntityDefEditorTest, ASavedShadowReachesTheVariantsAndTheGallery)
{
    game.pickRow("definitions", "clownfish_base");
    game.menu("Edit", "Shadow");
    game.fill("Opacity", "0.6");
    game.hit("Ok");
    game.menu("File", "Save");
    EXPECT_EQ(definition("clownfish_barrel1").getShadowOpacity(), 0.6);
    // The gallery is asked by the creature's number instead of its name.
    const int kind = definition("clownfish_base").getEatenEntityIndex();
    EXPECT_EQ(EatenEntityDefs::instance().getDef(kind)->getDef()->getShadowOpacity(), 0.6);
}

TEST_F(ElementEntityDefEditorTest, APressInTheReticleDialogDragsTheNearestCorner)
{
    game.menu("Edit", "Reticle");
    game.hit("Override");
    // Read after "Override", so that a change made by that button isn't taken for the drag's.
    const WorldBox before = shown().getReticlePos();
    // The press is 172 pixels left of the middle and 114 above it, nearest to the top left corner.
    // Moving towards the middle must raise left and top and leave the other two sides alone.
    game.stroke(340, 270, 512 - 70, 384 - 35); // from the top left towards the middle
    game.click(20, 700);                       // beside the dialog
    game.inspect("entityreticle");
    game.hit("Ok");
    const WorldBox& box = shown().getReticlePos();
    EXPECT_TRUE(box.left > before.left && box.top > before.top) << "the corner hasn't moved";
    EXPECT_TRUE(box.right == before.right && box.bottom == before.bottom)
        << "another corner has moved";
}

TEST_F(ElementEntityDefEditorTest, OnlyTheOkOfTheReticleDialogKeepsTheDrags)
{
    const double before = shown().getReticlePos().left;
    // Cancel has to come first. After Ok the box differs from the one at the start, and a later
    // Cancel couldn't be checked against it.
    for (const bool keeps : {false, true}) {
        game.menu("Edit", "Reticle");
        game.hit("Override");
        game.stroke(340, 270, 512 - 70, 384 - 35);
        game.hit(keeps ? "Ok" : "Cancel");
        EXPECT_EQ(shown().getReticlePos().left != before, keeps)
            << (keeps ? "Ok loses the drag" : "Cancel keeps the drag");
        EXPECT_EQ(game.shown<ElementEntityDefEditor>().hasChanges(), keeps)
            << (keeps ? "Ok leaves nothing to save" : "Cancel leaves something to save");
    }
}

TEST_F(ElementEntityDefEditorTest, TheReticleDialogShowsTheEntity)
{
    game.menu("Edit", "Reticle");
    // The second point is 216 pixels below the middle. Without the entity both would show the same
    // background.
    EXPECT_NE(game.draw().pixel(512, 384), game.draw().pixel(512, 600));
}
