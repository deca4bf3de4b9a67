/*
 * Puts catalogue creatures into a pond, draws them on a headless stage and judges the result by
 * corners, pixels and the state of the entities. A test first points the camera with lookAt, since
 * every mapping to the screen is taken from it, then adds copies made by copyOf, whose pictures
 * are loaded by then. After some steps it draws, and the recorded corners are grouped into one box
 * for each picture, in drawing order, so that the last box is the foremost. The fixture also sets
 * global state, namely the display, the options and the source of the catalogue, which the tests
 * share.
 */
#include "catalogue/Catalogue.h"
#include "catalogue/Players.h"
#include "core/Display.h"
#include "entities/EntityEmitter.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "entities/look/BloodyMouth.h"
#include "entities/look/EntityEyeball.h"
#include "entities/look/VisualRepGoo.h"
#include "entities/look/VisualRepImages.h"
#include "entities/look/WavyImage.h"
#include "graphics/SpriteToScreen.h"
#include "graphics/images/ImageMap.h"
#include "graphics/images/ImageMaps.h"
#include "graphics/skeleton/BoneAnimationsPlaying.h"
#include "support/Pond.h"
#include "support/Stage.h"

#include <gtest/gtest.h>

#include <algorithm>

using BGUI::Vector2d;
using Entity = ElementEntity::Pointer;

namespace {

// The game's own creatures in real water. Set MORVIMARINE_PICTURES to look at them.
class EntityPicturesTest : public testing::Test {
protected:
    static constexpr int width = 1024;
    static constexpr int height = 768;

    EntityPicturesTest()
    {
        std::srand(1); // for the waves
        BGUI::display.window = stage.window.get();
        BGUI::display.width = width;
        BGUI::display.height = height;
        // Set anew for each test, so one that switches the blood off doesn't spoil those after it.
        Options::instance().setBloodOn(true);
        ElementEntityDefs::buildCatalogue = buildCatalogue;
        ElementEntityDefs::instance().initializeWavyImages();

        pond.flood(
            {.drawSkyBackground = true, .drawWaterBackground = true, .drawFrontWater = true});
        pond.waves().activateVisuals();
        pond.camera.setLevel(&pond.level);
    }
    // The body of a destructor runs before the members are destroyed, so the global display lets
    // go of the window while the stage still owns it.
    ~EntityPicturesTest() override
    {
        ElementEntityDefs::buildCatalogue = nullptr;
        BGUI::display = {};
    }

    // Returns a copy of the definition whose pictures are loaded, without its controllers.
    static Entity copyOf(const std::string& name)
    {
        const Entity entity = ElementEntityDefs::instance().getDef(name)->cloneEntity();
        entity->clearReferences();
        // The pictures have to be marked as needed before the next line, which loads what is
        // marked.
        entity->setNeededImages();
        BGUI::ImageMaps::instance().loadUnloadNeeded();
        return entity;
    }

    // Worked out afresh from the camera at each call, so a mapping that was kept from before a
    // lookAt is out of date.
    SpriteToScreen view() const { return ElementEngine::plainView(pond.camera, {}); }

    void lookAt(const Vector2d& pos, double zoom)
    {
        pond.camera.setPos(pos);
        pond.camera.setZoom(zoom);
        // The waves are set up for the part of the world in view, so this has to follow the
        // changes to the camera.
        pond.waves().initialize(view().getMatrix());
    }

    // The entities move first, then the waves are updated for the view, then the particles. Tests
    // that call pond.step() directly leave out the last two parts, which they don't look at.
    void step(int count)
    {
        for (int i = 0; i < count; ++i) {
            pond.step();
            pond.waves().update(view().getMatrix(), pond.camera.getPos());
            host.particles.update();
            host.additiveParticles.update();
        }
    }

    // Keeps a picture of all that is in the water, to be looked at.
    void draw(const std::string& name)
    {
        const SpriteToScreen mapping = view();
        stage.draw([&] {
            pond.engine().draw(pond.camera, {0, 0, width, height}, {});
            // The engine makes its own mapping from the camera, but the particles need to be given
            // one. They are drawn after the engine and so lie on top of the creatures.
            host.particles.draw(&mapping);
            host.additiveParticles.draw(&mapping);
        });
        stage.headless.keepPicture(name);
    }

    // Adds each player twice: on the left it faces right, and on the right it faces left with a wide open mouth.
    // All look up to the left.
    std::vector<Entity> addPlayers()
    {
        lookAt({0, 600}, 1);
        // The target is so far off that it is up and to the left for each of them, wherever it was
        // placed.
        host.eyeTarget = {-5000, -5000};
        std::vector<Entity> players;
        // At zoom 1 and with the camera at 600, the screen shows heights from 216 to 984, so rows
        // at 350, 600 and 850 have their centres in view.
        double y = 350;
        for (const char* name : playerCreatures) {
            const Entity kind = copyOf(name);
            players.push_back(pond.add(*kind, {-250, y}, 340));
            // The first player is an entity of its own by now, so this turns just the second. A
            // half turn alone would leave it on its back; the flip sets it upright again.
            kind->setAngle(180);
            kind->setFlipY(true);
            players.push_back(pond.add(*kind, {250, y}, 340));
            // With itself as the prey ahead it has something within reach at all times, which
            // holds the mouth open.
            players.back()->addLookAheadBite(players.back());
            players.back()->getBloodyMouth()->eatenBloodArea(1e6);
            y += 250;
        }
        step(30);
        return players;
    }

    // Returns the places of an entity's pictures on the screen, from back to front.
    std::vector<WorldBox> placesOfPictures(ElementEntity& entity)
    {
        // This draws a new frame, so boxes and corners from an earlier one have to be kept by the
        // caller.
        stage.draw([&] { entity.drawNormal1(view()); });
        return drawnPlaces();
    }

    // Relies on each picture having four corners in a row. With 8 corners, a new box begins at
    // numbers 0 and 4 and the others widen it. The first corner starts a box, so back() is valid
    // from then on, and a frame without corners gives an empty list.
    std::vector<WorldBox> drawnPlaces()
    {
        std::vector<WorldBox> places;
        const std::vector<host::Vertex> vertices = stage.vertices();
        for (std::size_t i = 0; i < vertices.size(); ++i) {
            const WorldBox corner = WorldBox::around({vertices[i].x, vertices[i].y}, 0);
            if (i % 4 == 0)
                places.push_back(corner);
            places.back() = places.back().joinedWith(corner);
        }
        return places;
    }

    // Lets a player eat much that bleeds. Returns the places of the pictures that this adds.
    std::vector<WorldBox> stain(ElementEntity& player)
    {
        // The clean mouth has to be drawn before the meal, for comparison. No step is made in
        // between, so the old pictures keep their exact centres and can be left out by comparing
        // these; what remains is the blood. The mouth is updated by hand, as no step does it here.
        const std::vector<WorldBox> clean = placesOfPictures(player);
        player.getBloodyMouth()->eatenBloodArea(1e6);
        player.getBloodyMouth()->update(player);
        std::vector<WorldBox> stains = placesOfPictures(player);
        std::erase_if(stains, [&](const WorldBox& picture) {
            return std::ranges::any_of(clean, [&](const WorldBox& other) {
                return other.getCentre() == picture.getCentre();
            });
        });
        return stains;
    }

    // The order of these members counts: they are built from top to bottom and destroyed in
    // reverse, so the pond goes first, while the host, the services and the stage are still there.
    support::Stage stage{{width, height}};
    const support::EntityServices services;
    support::RecordingHost host;
    support::Pond pond;
};

}

TEST_F(EntityPicturesTest, ASharkOpensItsMouthSwallowsAFishAndIsLeftWithBloodyTeeth)
{
    lookAt({140, 500}, 0.5);
    const Entity shark = pond.add(*copyOf("shark"), {0, 500}, 250);
    const Entity fish = pond.add(*copyOf("clownfish_base"), {230, 500}, 80);
    host.eyeTarget = fish->getPos();
    step(20);
    draw("meal1");

    // The copies have no controllers, so the test itself has to tell the shark what is ahead of
    // its mouth, and below it also drives it forward.
    shark->addLookAheadBite(fish);
    bool wasOpen = false;
    for (int i = 0; i < 100 && !fish->getBeingEaten(); ++i) {
        // Overwritten in each round, before the step, so after the loop it tells how the mouth was
        // just before the step in which the fish was caught. More than half open is enough.
        wasOpen = shark->getBoneAnimationsPlaying()->getOverrideBlendRatio() > 0.5;
        shark->setVel({300, 0});
        step(1);
    }
    ASSERT_TRUE(fish->getBeingEaten());
    EXPECT_TRUE(wasOpen) << "the fish passes through closed teeth";
    shark->clearLookAheadBite();
    int moment = 2;
    // These are pauses between the pictures, which are therefore taken 0, 4, 9, 19 and 39 steps
    // after the catch, as meal2 to meal6.
    for (const int steps : {0, 4, 5, 10, 20}) {
        step(steps);
        draw("meal" + std::to_string(moment++));
    }

    EXPECT_FALSE(shark->eatenExists(fish)) << "the fish stays in its throat";
    EXPECT_GT(shark->getWidth(), 250) << "the shark doesn't grow";
    EXPECT_GT(shark->getBloodyMouth()->getBloodiness(), 0.2) << "its teeth stay clean";
    EXPECT_GT(pond.waves().getBloodParticleEngine({0, 500})->getNumActive(), 0)
        << "there is no blood in the water";
}

TEST_F(EntityPicturesTest, ThePlayersLookAtTheirTargetWhicheverWayTheyFace)
{
    for (const Entity& player : addPlayers()) {
        const Vector2d pupil = player->getEntityEyeball()->getPupilPos();
        // The pupil is placed in the frame of the head, where a positive x is forward. The target
        // is on the left, so one that faces left looks ahead and one that faces right looks back.
        const bool facesLeft = player->getFlipY(), looksAhead = pupil.x > 0;
        EXPECT_LT(pupil.y, 0) << player->getName() << " doesn't look up";
        EXPECT_EQ(looksAhead, facesLeft) << player->getName() << " doesn't look left";
    }
    draw("playerFaces");
}

TEST_F(EntityPicturesTest, TheEyeMovesWithTheHead)
{
    for (const Entity& player : addPlayers()) {
        const auto findEye = [&] { // it is drawn last
            // Subtracting the player's own place on the screen leaves the offset of the eye from
            // its centre in pixels, with a negative y for an eye above it.
            return placesOfPictures(*player).back().getCentre() -
                   view().getMatrix() * player->getPos();
        };
        const bool facesLeft = player->getFlipY();
        EXPECT_GT(findEye().x * (facesLeft ? -1 : 1), 0)
            << "the eye of " << player->getName() << " isn't at the front";
        // 120 is 60 mirrored for one that faces left, so both point upwards at the same slope.
        player->setAngle(facesLeft ? 120 : 60); // it climbs
        EXPECT_LT(findEye().y, 0) << "the eye of " << player->getName() << " doesn't rise with it";
    }
}

TEST_F(EntityPicturesTest, ALidCoversTheEyeOfAPlayerEveryFewSeconds)
{
    lookAt({0, 600}, 1);
    for (const char* const name : playerCreatures) {
        const Entity player = pond.add(*copyOf(name), {0, 600}, 340);
        const std::vector<WorldBox> open = placesOfPictures(*player);
        // Just the eye is updated, up to 600 times, and not the pond. The player stays where it
        // is, so the boxes before and during the blink can be compared.
        for (int i = 0; i < 600 && !player->getEntityEyeball()->isBlinking(); ++i)
            player->getEntityEyeball()->update(*player);
        const std::vector<WorldBox> blinking = placesOfPictures(*player);
        EXPECT_GT(blinking.size(), open.size()) << name << " has no lid";
        // The lid is drawn after the eye and so is the last box, while without it the eye was the
        // last.
        EXPECT_TRUE(blinking.back().holds(open.back().getCentre()))
            << "the lid of " << name << " lies beside its eye";
    }
}

TEST_F(EntityPicturesTest, BloodStainsTheMouthOfAPlayerThatHasEaten)
{
    lookAt({0, 600}, 1);
    for (const char* const name : playerCreatures) {
        const Entity player = pond.add(*copyOf(name), {0, 600}, 340);
        // The mouth is mapped to the screen because the boxes are in pixels. At zoom 1 these match
        // the units of the pond, so a width of 340 allows the blood to be 85 pixels away.
        const Vector2d mouth = view().getMatrix() * player->getMouthEntryWorldPos();
        const std::vector<WorldBox> stains = stain(*player);
        EXPECT_FALSE(stains.empty()) << name << " stays clean";
        for (const WorldBox& place : stains)
            EXPECT_LT((place.getCentre() - mouth).getR(), player->getWidth() / 4)
                << name << " has blood elsewhere";
    }
}

TEST_F(EntityPicturesTest, NoBloodIsSeenWhenItIsSwitchedOff)
{
    Options::instance().setBloodOn(false);
    lookAt({0, 600}, 1);
    EXPECT_TRUE(stain(*pond.add(*copyOf("shark"), {0, 600}, 340)).empty());
}

TEST_F(EntityPicturesTest, PreyInTheMouthLiesBehindTheTeeth)
{
    lookAt({0, 500}, 1);
    const Entity shark = pond.add(*copyOf("shark"), {0, 500}, 340);
    const Entity fish = pond.add(*copyOf("clownfish_base"), {150, 500}, 80);
    // Pure red has no green, so the green of a corner tells the fish from the shark: the first
    // corner drawn has to be without it and the last one with it.
    fish->setColour({1, 0, 0, 1});
    shark->eatEntity(fish);
    stage.draw([&] { shark->drawNormal1(view()); });
    EXPECT_EQ(stage.vertices().front().g, 0) << "the red fish isn't drawn first";
    EXPECT_GT(stage.vertices().back().g, 0) << "the red fish is drawn over the shark";
}

TEST_F(EntityPicturesTest, ATintColoursAllPartsOfAnEntity)
{
    lookAt({0, 500}, 1);
    for (const char* const name : {"fish_base", "woodenbarrel_base"}) {
        const Entity entity = pond.add(*copyOf(name), {0, 500}, 200);
        entity->setColour({1, 0, 0, 1});
        stage.draw([&] { entity->drawBase(view()); });
        // Without this check an entity that isn't drawn at all would pass, as the loop below would
        // have nothing to look at.
        ASSERT_FALSE(stage.vertices().empty()) << name;
        for (const host::Vertex& corner : stage.vertices())
            ASSERT_EQ(corner.g, 0) << "a part of " << name << " isn't red";
    }
}

TEST_F(EntityPicturesTest, FishFadeWithTheirSubLevelAndPlayersDont)
{
    lookAt({0, 500}, 1);
    // The opacity of the camera stands for that of the sub-level. The corners of a fish have to
    // take it on as an alpha below 255, those of a player stay at 255.
    pond.camera.setOpacity(0.5);
    for (const auto& [name, fades] : {std::pair{"clownfish_base", true}, {"shark", false}}) {
        const Entity entity = pond.add(*copyOf(name), {0, 500}, 340);
        stage.draw([&] { entity->drawNormal1(view()); });
        ASSERT_FALSE(stage.vertices().empty()) << name;
        EXPECT_EQ(stage.vertices()[0].a < 255, fades) << name;
    }
}

TEST_F(EntityPicturesTest, ABoatRidesTheWaves)
{
    lookAt({}, 0.6);
    const Entity boat = pond.add(*copyOf("rowboat_base"), {0, -40}, 240);
    // Gives the boat time to settle, so that its first drop onto the water isn't taken for riding
    // the waves.
    step(300);

    // As y grows downwards, the highest point has the smallest y. The start values lie far outside
    // the expected range, so that the first reading replaces both.
    double highest = 1000, lowest = -1000;
    for (int i = 0; i < 300; ++i) {
        step(1);
        highest = std::min(highest, boat->getPos().y);
        lowest = std::max(lowest, boat->getPos().y);
        ASSERT_LT(std::abs(pond.waves().getDistUnderwaterExact(boat->getPos())), boat->getHeight())
            << "it leaves the surface";
        ASSERT_LT(std::abs(BGUI::angleDifference(boat->getAngle(), 0)), 45) << "it turns over";
        if (i % 100 == 0)
            draw("boat" + std::to_string(i / 100));
    }
    EXPECT_GT(lowest - highest, 1) << "it ignores the waves";
}

TEST_F(EntityPicturesTest, PlantsSwayAtTheTopAndStandFirmAtTheFoot)
{
    lookAt({0, 600}, 1);
    for (const char* const name : {"seaweed_base", "seaweed2_base", "anemone_base"}) {
        const Entity plant = pond.add(*copyOf(name), {0, 600}, 180);
        // Follows one column of the grid from row 0 at the top to row 7 at the foot.
        const auto at = [&](int row) { return plant->getWavyImage()->getGridPoint(3, row); };
        step(1);
        const Vector2d foot = at(7);
        double left = at(0).x, right = left;
        for (int update = 0; update < 150; ++update) {
            pond.step();
            left = std::min(left, at(0).x);
            right = std::max(right, at(0).x);
        }
        // The limits go with the size of the plant: one that is 200 high has to sway by more than
        // 4 and by less than 200. The foot has to stay exactly where it was.
        const double height = (at(0) - foot).getR();
        EXPECT_GT(right - left, height / 50) << name << " is stiff";
        EXPECT_LT(right - left, height) << name << " lashes about";
        EXPECT_EQ(at(7), foot) << name << " slides over the ground";
        plant->removeSelf();
    }
}

TEST_F(EntityPicturesTest, WhatIsInViewMovesInEveryUpdate)
{
    lookAt({0, 600}, 1);
    for (const char* const name : {"seaweed_base", "clownfish_base"}) {
        const Entity entity = pond.add(*copyOf(name), {0, 600}, 180);
        step(20); // it starts a moment later
        for (int update = 0; update < 3; ++update) {
            const std::vector<WorldBox> before = placesOfPictures(*entity);
            pond.step();
            // Compares the centres of the pictures in order, and one that has moved is enough.
            // Each round takes a new picture from before, so a stop in any of the three updates is
            // noticed.
            EXPECT_FALSE(std::ranges::equal(placesOfPictures(*entity), before, {},
                                            &WorldBox::getCentre, &WorldBox::getCentre))
                << name << " stands still";
        }
        entity->removeSelf();
    }
}

TEST_F(EntityPicturesTest, WeedSwaysOutOfStepWithItsNeighbours)
{
    lookAt({0, 600}, 1);
    const Entity kind = copyOf("seaweed_base");
    const Entity weed = pond.add(*kind, {-380, 600}, 180);
    const Entity neighbour = pond.add(*kind, {-150, 600}, 180);
    step(1);
    draw("weed");
    EXPECT_NE(weed->getWavyImage()->getGridPoint(3, 0),
              neighbour->getWavyImage()->getGridPoint(3, 0));
}

TEST_F(EntityPicturesTest, TheScrewOfASubmarineTurnsBehindItsHull)
{
    lookAt({0, 600}, 1);
    const std::vector<WorldBox> places =
        placesOfPictures(*pond.add(*copyOf("personalsubmarine_base"), {0, 600}, 200));
    // What is drawn first lies behind, so the first box has to be the screw, which is narrower
    // than the hull.
    ASSERT_GE(places.size(), 2u) << "it has no screw";
    EXPECT_LT(places.front().getSize().x, places.back().getSize().x) << "the screw is in front";
}

// Scripts can give a creature each of these looks but the animation, and the definition editor the shadow.
TEST_F(EntityPicturesTest, EveryKindOfLookIsDrawnAndCastsItsShadow)
{
    const std::pair<const char*, std::function<void(ElementEntity&)>> looks[] = {
        {"an image", [](ElementEntity& entity) { entity.setImageName("doubloon"); }},
        {"an animation", [](ElementEntity& entity) { entity.setAnimationName("goo"); }},
        {"goo",
         [](ElementEntity& entity) { entity.addVisualRep(std::make_unique<VisualRepGoo>()); }},
        {"images",
         [](ElementEntity& entity) {
             auto images = std::make_unique<VisualRepImages>();
             images->addImage("humanskull");
             entity.addVisualRep(std::move(images));
         }},
    };
    Options::instance().setHighDetail(true);
    lookAt({0, 600}, 1);

    Vector2d pos = {-380, 560};
    for (const auto& [name, giveLook] : looks) {
        // Built from nothing instead of from the catalogue, so its sizes have to be given here.
        ElementEntity kind;
        kind.setNaturalWidth(160);
        kind.setNaturalDiameter(300);
        kind.setShadowOffsetEnt({0.2, 0.4});
        giveLook(kind);
        kind.setNeededImages();
        BGUI::ImageMaps::instance().loadUnloadNeeded();
        const Entity entity = pond.add(kind, pos, 200);
        entity->initActiveVisualRep();
        stage.draw([&] { entity->draw(view()); });
        EXPECT_FALSE(stage.vertices().empty()) << name << " isn't drawn";

        entity->setShadowType(ElementEntity::selfShadow);
        stage.draw([&] { entity->draw(view()); });
        const std::vector<host::Vertex> drawn = stage.vertices();
        // The shadow is black, so the first corner with some red belongs to the look itself. If
        // that is the very first corner, no shadow lies behind it; if there is none, only black
        // was drawn.
        const auto look = std::ranges::find_if(drawn, [](const auto& corner) { return corner.r; });
        ASSERT_TRUE(look != drawn.begin() && look != drawn.end())
            << name << " without a black shadow behind it";
        // A larger y is lower on the screen. This compares the first corner of the shadow with the
        // first one of the look.
        EXPECT_GT(drawn[0].y, look->y) << name << " with its shadow above it";
        pos.x += 250;
    }
    draw("looks");
}

// The definition editor can give an entity such a shadow, which is a picture of its own.
TEST_F(EntityPicturesTest, AShapeShadowStaysOnItsSideWhenTheEntityTurns)
{
    Options::instance().setHighDetail(true);
    lookAt({0, 600}, 1);
    ElementEntity kind;
    kind.setNaturalWidth(160);
    kind.setImageName("doubloon");
    kind.setShadowType(ElementEntity::shapeShadow);
    kind.setShadowPair(BGUI::ImageMaps::instance().getPair("particle1"));
    kind.setShadowOffsetEnt({0.25, 0.5}); // in widths
    kind.setNeededImages();
    BGUI::ImageMaps::instance().loadUnloadNeeded();
    const Entity entity = pond.add(kind, {0, 600}, 200);
    // The offset in widths times the width of 200: 0.25 gives 50 and 0.5 gives 100. At zoom 1
    // these are pixels too.
    const Vector2d expected = {50, 100};

    // The same offset is expected after a quarter turn. A shadow that turned with its entity would
    // end up on another side, far outside the tolerance of 5.
    for (const double angle : {0, 90}) { // the light stays where it is
        entity->setAngle(angle);
        stage.draw([&] { entity->drawShadow(view()); });
        ASSERT_EQ(drawnPlaces().size(), 1u) << "it has no shadow";
        const Vector2d offset =
            drawnPlaces()[0].getCentre() - view().getMatrix() * entity->getPos();
        EXPECT_TRUE(offset.roughlyEqual(expected, 5)) << "turned by " << angle;
    }
}

TEST_F(EntityPicturesTest, AMissileFliesWithItsPointAhead)
{
    lookAt({0, 600}, 1);
    const Entity missile = pond.add(*copyOf("missile_base"), {0, 600}, 300);
    stage.draw([&] { missile->drawNormal1(view()); });
    int behind = 0, ahead = 0; // in pixels, of which a point has fewer than the end behind it
    // The missile is in the middle of the screen, so its two halves lie left and right of 512. The
    // top left corner shows the bare background, and a pixel of another colour counts as missile.
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            if (stage.headless.pixel(x, y) != stage.headless.pixel(0, 0))
                ++(x < width / 2 ? behind : ahead);
    EXPECT_LT(ahead, behind) << "it flies backwards";
}

// Only its copies swim about.
TEST_F(EntityPicturesTest, AnEmitterIsNotSeen)
{
    lookAt({0, 600}, 1);
    const Entity emitter = pond.add(*copyOf("clownfish_base"), {0, 600}, 200);
    // Shows first that the same entity is visible, so that the empty list below is due to the
    // emitter.
    EXPECT_FALSE(placesOfPictures(*emitter).empty());
    emitter->setEntityEmitter(std::make_shared<EntityEmitter>());
    EXPECT_TRUE(placesOfPictures(*emitter).empty());
}

TEST_F(EntityPicturesTest, ARingMarksWhatIsHardToSee)
{
    lookAt({0, 600}, 1);
    const Entity kind = copyOf("bullet_base");
    const std::vector<WorldBox> large = placesOfPictures(*pond.add(*kind, {0, 600}, 300));
    const std::vector<WorldBox> small = placesOfPictures(*pond.add(*kind, {0, 600}, 20));
    EXPECT_EQ(large.size(), 1u) << "a large shot has a ring";
    ASSERT_EQ(small.size(), 2u) << "a small shot has no ring";
    // The ring is drawn first. If adding the box of the shot doesn't make its box larger, the shot
    // lies within it.
    EXPECT_TRUE(small[0].joinedWith(small[1]).getSize() == small[0].getSize())
        << "the ring doesn't surround the shot";
}

// The data maker writes this file and measures in a way of its own, but both see the same drawings.
TEST_F(EntityPicturesTest, TheDefinitionEditorMeasuresTheSizesThatAreInTheGeometryFile)
{
    for (const char* name : {"shark", "seaweed_base", "woodenbarrel_base"}) {
        const Entity stored = copyOf(name);
        const Entity measured = stored->cloneEntity();
        measured->setPos({300, 300});
        // Spoils the stored width in the copy, so that a measurement which changes nothing can't
        // pass by handing back the value it was given.
        measured->setNaturalWidth(1);
        ASSERT_TRUE(measured->calcSizeAndCoverage()) << name;

        const auto expectClose = [&](double a, double b, const char* what) {
            // A ratio gives sizes and shares the same tolerance: a stored width of 200 allows
            // about 180 to 220.
            EXPECT_NEAR(a / b, 1, 0.1) << "the " << what << " of " << name << " differs";
        };
        expectClose(measured->getNaturalWidth(), stored->getNaturalWidth(), "width");
        expectClose(measured->getNaturalHeight(), stored->getNaturalHeight(), "height");
        expectClose(measured->getAreaCoverage(), stored->getAreaCoverage(), "covered share");
    }
}

TEST_F(EntityPicturesTest, TheDefinitionEditorKeepsTheSizeOfWhatHasNoPicture)
{
    ElementEntity invisible;
    // Kept to show that a failed measurement returns false and leaves the old width in place.
    const int width = invisible.getNaturalWidth();
    EXPECT_FALSE(invisible.calcSizeAndCoverage());
    EXPECT_EQ(invisible.getNaturalWidth(), width);
}

// The gallery and the displays show creatures so, outside of any level.
TEST_F(EntityPicturesTest, ACreatureCanBeDrawnAtAPlaceOnTheScreenInAGivenSize)
{
    constexpr int x = 200, y = 150, size = 100;
    const Entity barrel = copyOf("woodenbarrel_base");
    stage.draw([&] { barrel->drawToScreen({x, y}, 0, size, 1, false); });

    // The barrel reaches 50 from its centre, so a point 60 away is just outside it. The one below
    // gives the background colour and the one to the right is compared with it.
    constexpr int outside = size / 2 + 10;
    const support::Pixel background = stage.headless.pixel(x, y + outside);
    EXPECT_NE(stage.headless.pixel(x, y), background) << "it isn't there";
    EXPECT_EQ(stage.headless.pixel(x + outside, y), background) << "it is too large";
    // The size asked for stays with the entity after drawing, while its position doesn't change:
    // the place on the screen isn't a place in the level.
    EXPECT_DOUBLE_EQ(barrel->getBiggerDim(), size);
    EXPECT_EQ(barrel->getPos(), Vector2d()) << "it moves within its level";
}

TEST_F(EntityPicturesTest, TheDefinitionEditorLeavesNoTraceInTheFrameInWhichItMeasures)
{
    const Entity barrel = copyOf("woodenbarrel_base");
    const auto drawBarrel = [&] { barrel->drawToScreen({200, 150}, 0, 100, 1, false); };
    stage.draw(drawBarrel);
    // A copy, as the next drawing replaces the frame.
    const std::vector<std::uint8_t> usual = stage.headless.frame().pixels;
    stage.draw([&] {
        // Measures in the middle of a frame and before the barrel is drawn, so whatever the
        // measuring left on the stage would show as a difference. It works on a clone, which
        // leaves the size of the barrel alone.
        EXPECT_TRUE(barrel->cloneEntity()->calcSizeAndCoverage());
        drawBarrel();
    });
    EXPECT_TRUE(stage.headless.frame().pixels == usual);
}
