/*
 * Poses the shark, the dolphin and the goldfish from the game's own skeleton data, and checks
 * their bones, mouths, eyes and drawn pictures. Each test walks the table of players. A Creature
 * mixes a body animation with an optional mouth animation once, in its constructor, and then gives
 * out bone positions or draws itself with a matrix. The fixture points the global display and the
 * options at its stage. Tests that look at pixels call loadPictures, draw within stage.draw, and
 * then read the result from stage.headless.
 */
#include "core/Display.h"
#include "graphics/Shapes.h"
#include "graphics/SpriteCamera.h"
#include "graphics/SpriteToScreen.h"
#include "graphics/images/ImageMaps.h"
#include "graphics/skeleton/BoneAnimationsPlaying.h"
#include "graphics/skeleton/SkeletonManager.h"
#include "profile/Options.h"
#include "support/LogCapture.h"
#include "support/Stage.h"

#include <gtest/gtest.h>

#include <algorithm>

using BGUI::Matrix2d;
using BGUI::Vector2d;

namespace {

// What the game asks of its players' creatures, beside a tail.
struct Player {
    std::string name;
    double width;                   // of its canvas
    std::vector<std::string> bones; // by which the game finds its mouth and its bubbles
    Vector2d eyeMiddle;             // from the middle of the eye's pictures
    // The radius on which drawEye moves the pupil around eyeMiddle, in the units of the eyeball
    // bone.
    double pupilWay;
};

const Player players[] = {
    {"shark", 216, {"jaw_top", "jaw_bottom"}, {2.5, 0}, 6},
    {"dolphin", 216, {"jaw_top", "jaw_bottom", "airbubble"}, {0, 1}, 6},
    {"goldfish", 500, {"teeth_top", "teeth_bottom"}, {0, 1}, 36},
};

// The game's own data, drawn through a camera.
class CreaturesTest : public testing::Test {
protected:
    // The stage, the display and the options share this size, and the tests derive their scales
    // and pixel positions from it.
    static constexpr int width = 1600;
    static constexpr int height = 1000;

    CreaturesTest()
    {
        // The stage is a member, so its window already exists when this body runs.
        BGUI::display.window = stage.window.get();
        BGUI::display.width = width;
        BGUI::display.height = height;
        Options::instance().setGameWidth(width);
        Options::instance().setGameHeight(height);
    }
    // This runs before the members are destroyed, so the global display doesn't keep a pointer to
    // a window that is gone.
    ~CreaturesTest() override { BGUI::display = {}; }

    static void loadPictures()
    {
        // Mark the images of each player first, because the one call after the loop loads what is
        // marked by then. A skeleton that isn't found is passed over here, and the first test
        // reports it.
        for (const Player& player : players)
            if (const auto skeleton = SkeletonManager::instance().getSkeleton(player.name))
                skeleton->setNeededImages();
        BGUI::ImageMaps::instance().loadUnloadNeeded();
    }

    const support::LogCapture quiet;
    support::Stage stage{{width, height}}; // outlives the registries
};

// One creature at one moment of an animation, with its mouth in another one.
struct Creature {
    // Passing AnimationSlot::none as mouthSlot leaves the mouth to the body's animation. The pose
    // is final after construction, so another moment needs another Creature.
    Creature(const std::shared_ptr<Skeleton>& skeleton, int slot, float time, int mouthSlot)
        : state(skeleton)
    {
        // Needed only to work out the pose. What it computes stays in state, which outlives it.
        BoneAnimationsPlaying animations;
        animations.setSkeletonState(&state);
        animations.setNormalAnim(slot, 1, time, true);
        if (AnimationSlot::exists(mouthSlot)) {
            animations.playOverrideAnim(mouthSlot, 1, true);
            // No time passes between here and the single update below, so a blend that took time
            // wouldn't show the open mouth.
            animations.blendInOverride(0);
        }
        animations.updateSkeleton();
    }

    // The bone has to exist, as its state is used without a check. The first test makes sure of
    // the names that are asked for here.
    Vector2d endOf(std::string_view bone) { return state.getBoneState(bone)->getEndPos(); }

    // The links come in their drawing order, and later ones cover earlier ones. The matrix leads
    // from the skeleton's space to the screen.
    void draw(const Matrix2d& m)
    {
        for (const ImageBoneLinkState* link : state.getOrderedBoneLinks())
            link->drawFromBone(m, {}, 1);
    }

    // The eye moves by itself; it only hangs on the skeleton.
    void drawEye(const Matrix2d& m, const Player& player, double lookAngle, bool isShut)
    {
        // The bone's transform applies first and m after it, so the eye follows the head wherever
        // the creature is placed.
        const Matrix2d eye = m * Matrix2d(state.getBoneState("eyeball")->getTotalTransform());
        const auto draw = [&player](const char* picture, const Matrix2d& place) {
            // Names are put together like "shark_pupil". An unknown name would give the image that
            // draws nothing, so the eye would lack a part without an error.
            const auto* pair = BGUI::ImageMaps::instance().getPair(player.name + picture);
            // The current cell and the colour belong to the shared image map, so both are set
            // before each blit instead of relying on what was drawn last.
            pair->setCell();
            pair->imageMap->setBlitColour(1, 1, 1, 1);
            pair->imageMap->blitAlphaRectCellSourceFxFMat(place);
        };
        Vector2d look;
        look.setPolar(player.pupilWay, lookAngle);
        Matrix2d pupil = eye;
        // The shift happens within the eye's own space, so it turns and scales with the eyeball.
        pupil.translate(player.eyeMiddle + look);
        // The order matters: the cutout lies over the pupil, and the eyelid, when there is one,
        // over both.
        draw("_pupil", pupil);
        draw("_eyecutout", eye);
        if (isShut)
            draw("_eyelid", eye);
    }

    SkeletonState state;
};

}

TEST_F(CreaturesTest, HaveThePicturesAndBonesThatTheGameAsksFor)
{
    for (const Player& player : players) {
        const auto skeleton = SkeletonManager::instance().getSkeleton(player.name);
        // The skeleton is used right below, so the test has to stop here if there is none.
        ASSERT_TRUE(skeleton) << player.name;

        std::vector<ImageBoneLink*> links;
        skeleton->getCellVector(links);
        // pairExists is asked because getPair answers unknown names too, with the image that draws
        // nothing.
        for (const ImageBoneLink* link : links)
            EXPECT_TRUE(BGUI::ImageMaps::instance().pairExists(link->cellName)) << link->cellName;

        std::vector<std::string> bones = {"eyeball", "jaw_blood_top_1", "jaw_blood_top_2",
                                          "jaw_blood_bottom_1", "jaw_blood_bottom_2"};
        bones.insert(bones.end(), player.bones.begin(), player.bones.end());
        for (const std::string& bone : bones)
            EXPECT_TRUE(skeleton->getBone(bone)) << player.name << ' ' << bone;
    }
}

TEST_F(CreaturesTest, EachWayToOpenTheMouthOpensItWider)
{
    for (const Player& player : players) {
        const auto skeleton = SkeletonManager::instance().getSkeleton(player.name);
        // Poses a new creature for each measurement and takes the distance from the upper to the
        // lower jaw. As y grows downwards, a wider mouth gives a larger number.
        const auto gape = [&](int slot) {
            Creature creature(skeleton, AnimationSlot::idle, 0, slot);
            return creature.endOf("jaw_blood_bottom_2").y - creature.endOf("jaw_blood_top_2").y;
        };
        double last = gape(AnimationSlot::none);
        // This counts down because the slot numbers fall as the mouths get wider. The four mouths
        // have to stay in that order for the loop to visit them.
        for (int slot = AnimationSlot::mouthOpenSmall; slot >= AnimationSlot::mouthOpenSuperWide;
             --slot) {
            // Each mouth must beat the one before it by more than one unit, so a barely visible
            // difference fails as well.
            EXPECT_GT(gape(slot), last + 1) << player.name << ' ' << slot;
            last = gape(slot);
        }
    }
}

TEST_F(CreaturesTest, TheEyeStandsUprightAtRest)
{
    for (const Player& player : players) {
        const auto skeleton = SkeletonManager::instance().getSkeleton(player.name);
        // With no slot for the body or the mouth, the skeleton stays in its rest pose.
        Creature resting(skeleton, AnimationSlot::none, 0, AnimationSlot::none);
        EXPECT_NEAR(resting.state.getBoneState("eyeball")->getTotalTransform().getAngle(), 0, 0.1)
            << player.name;
    }
}

// While a creature swims, only the bones whose names the game knows follow the animation of a bite.
TEST_F(CreaturesTest, NoBoneIsLeftOutOfABite)
{
    for (const Player& player : players) {
        const auto skeleton = SkeletonManager::instance().getSkeleton(player.name);
        // The marks are read from the skeleton's bones below, so the temporary state needn't live
        // longer than this line.
        BoneAnimationsPlaying::setOverrideBones(SkeletonState(skeleton)); // finds them by name
        std::vector<SkeletonBone*> bones;
        skeleton->getBoneVector(bones);
        for (const SkeletonBone* bone : bones)
            if (!bone->getBoneAnimations()[AnimationSlot::mouthOpenWide].isEmpty()) {
                EXPECT_TRUE(bone->getOverrideNormalBone())
                    << player.name << ' ' << bone->getName() << " stands still";
            }
    }
}

TEST_F(CreaturesTest, AreSeenInTheirPlaceWhileTheySwimAndBite)
{
    loadPictures();
    constexpr int columns = 4;
    constexpr int mouths[columns] = {AnimationSlot::mouthOpenSmall, AnimationSlot::mouthOpenNormal,
                                     AnimationSlot::mouthOpenWide,
                                     AnimationSlot::mouthOpenSuperWide};

    for (const Player& player : players) {
        const auto skeleton = SkeletonManager::instance().getSkeleton(player.name);
        ASSERT_TRUE(skeleton) << player.name;

        SpriteCamera camera;
        camera.setPos({5000, 300});
        // The view is 4.2 canvases wide, which leaves room for four columns that are 1.03 canvases
        // apart. One canvas then takes 1600 / 4.2, about 381 pixels, whatever the player's own
        // width is.
        camera.setZoom(player.width * 4.2 / width);
        SpriteToScreen view;
        view.setToCamera(camera, 1, 1, 0, 0, width, height, false, {});
        // Spreads the grid evenly around the camera's position. The shark's column 0 and row 0 are
        // at x = 5000 - 1.5 * 216 * 1.03, about 4666, and y = 300 - 216 * 0.85, about 116.
        const auto place = [&](int column, int row) {
            return Vector2d(5000 + (column - 1.5) * player.width * 1.03,
                            300 + (row - 1) * player.width * 0.85);
        };

        stage.draw([&] {
            // This colour times 255 is (51, 153, 204), the water that the pixels are compared with
            // below. Change both together.
            BGUI::Shapes::instance().drawFillRect(nullptr, 0, 0, width, height, 0.2, 0.6, 0.8, 1);
            for (int column = 0; column < columns; ++column) {
                const float time = static_cast<float>(column) / columns;
                // From top to bottom: swimming, swimming with this column's bite, and idling. The
                // columns show the times 0, 0.25, 0.5 and 0.75.
                Creature rows[] = {
                    {skeleton, AnimationSlot::swim, time, AnimationSlot::none},
                    {skeleton, AnimationSlot::swim, time, mouths[column]},
                    {skeleton, AnimationSlot::idle, time, AnimationSlot::none},
                };
                for (int row = 0; row < 3; ++row) {
                    // A fresh copy for each creature, since translate changes the matrix.
                    Matrix2d m = view.getMatrix();
                    m.translate(place(column, row));
                    rows[row].draw(m);
                    rows[row].drawEye(m, player, 30 + 90 * column, row == 2 && column == 3);
                }
            }
        });
        stage.headless.keepPicture(player.name);

        // Each has a body in its place and water around it.
        constexpr support::Pixel water = {51, 153, 204, 255};
        for (int column = 0; column < columns; ++column)
            for (int row = 0; row < 3; ++row) {
                const Vector2d middle = view.getMatrix() * place(column, row);
                const int x = static_cast<int>(middle.x), y = static_cast<int>(middle.y);
                SCOPED_TRACE(testing::Message()
                             << player.name << " in column " << column << " and row " << row);
                EXPECT_NE(stage.headless.pixel(x, y), water) << "it isn't in its place";
                // Rows are about 324 pixels apart, so 160 pixels up is almost halfway to the row
                // above. For the top row it is still on the screen, at about y = 16.
                EXPECT_EQ(stage.headless.pixel(x, y - 160), water) << "it is too large";
            }
    }
}

// However they bend, the green behind them, which no creature has, never shows between back and
// belly. Fins stand off, so they stay away.
TEST_F(CreaturesTest, NothingShowsThroughTheirJoints)
{
    loadPictures();
    // Solid means that green leads the stronger of red and blue by 20 at most. White passes with
    // 255 <= 275, while the pure green background fails with 255 <= 20.
    const auto isSolid = [this](int x, int y) {
        const support::Pixel pixel = stage.headless.pixel(x, y);
        return pixel[1] <= std::max(pixel[0], pixel[2]) + 20;
    };
    // Closes in from above and below to the outer edges of the body, then walks down through it.
    // With edges at 300 and 700 and a gap at 500, top stops at 500 and the last check fails. In an
    // empty column top and bottom meet, which the check for 50 pixels catches.
    const auto expectWholeBody = [&isSolid](int x, const std::string& creature) {
        int top = 0, bottom = height - 1;
        while (top < bottom && !isSolid(x, top))
            ++top;
        while (top < bottom && !isSolid(x, bottom))
            --bottom;
        EXPECT_GT(bottom - top, 50) << creature << " at " << x;
        while (top < bottom && isSolid(x, top))
            ++top;
        EXPECT_EQ(top, bottom) << creature << " at " << x;
    };

    for (const Player& player : players)
        for (const float time : {0.2f, 0.7f}) {
            Creature creature(SkeletonManager::instance().getSkeleton(player.name),
                              AnimationSlot::swim, time, AnimationSlot::mouthOpenSuperWide);
            // The canvas fills the width of the screen, so the shark is enlarged about 7.4 times
            // and the goldfish 3.2 times. The matrix puts the skeleton's origin in the middle.
            const double scale = width / player.width;
            const Matrix2d toMiddle(scale, 0, width / 2.0, 0, scale, height / 2.0);
            stage.draw([&] {
                BGUI::Shapes::instance().drawFillRect(nullptr, 0, 0, width, height, 0, 1, 0, 1);
                for (const ImageBoneLinkState* link : creature.state.getOrderedBoneLinks()) {
                    const std::string& cell = link->getLink().cellName;
                    // "tailfin" ends with "fin" too, so it needs its own condition to be kept.
                    if (cell.ends_with("tailfin") || !cell.ends_with("fin"))
                        link->drawFromBone(toMiddle, 1);
                }
            });
            for (int x = width / 4; x < width * 7 / 10; x += 10) // from the tail to the mouth
                expectWholeBody(x, player.name);
        }
}
