#include "catalogue/Catalogue.h"
#include "core/Display.h"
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
#include <numeric>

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
        Options::instance().setBloodOn(true);
        ElementEntityDefs::buildCatalogue = buildCatalogue;
        ElementEntityDefs::instance().initializeWavyImages();

        pond.flood(
            {.drawSkyBackground = true, .drawWaterBackground = true, .drawFrontWater = true});
        pond.waves().activateVisuals();
        pond.camera.setLevel(&pond.level);
    }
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
        entity->setNeededImages();
        BGUI::ImageMaps::instance().loadUnloadNeeded();
        return entity;
    }

    SpriteToScreen view() const { return ElementEngine::plainView(pond.camera, {}); }

    void lookAt(const Vector2d& pos, double zoom)
    {
        pond.camera.setPos(pos);
        pond.camera.setZoom(zoom);
        pond.waves().initialize(view().getMatrix());
    }

    void step(int count)
    {
        for (int i = 0; i < count; ++i) {
            pond.step();
            pond.waves().update(view().getMatrix(), pond.camera.getPos());
            host.particles.update();
            host.additiveParticles.update();
        }
    }

    std::vector<std::uint8_t> draw(const std::string& name)
    {
        const SpriteToScreen mapping = view();
        stage.draw([&] {
            pond.engine().draw(pond.camera, {0, 0, width, height}, {});
            host.particles.draw(&mapping);
            host.additiveParticles.draw(&mapping);
        });
        stage.headless.keepPicture(name);
        return stage.headless.frame().pixels;
    }

    // Adds each player twice: on the left it faces right, and on the right it faces left with a wide open mouth.
    // All look up.
    std::vector<Entity> addPlayers()
    {
        lookAt({0, 600}, 1);
        host.eyeTarget = {0, -5000};
        std::vector<Entity> players;
        double y = 350;
        for (const char* name : {"shark", "dolphin", "goldfish"}) {
            const Entity kind = copyOf(name);
            players.push_back(pond.add(*kind, {-250, y}, 340));
            kind->setAngle(180);
            kind->setFlipY(true);
            players.push_back(pond.add(*kind, {250, y}, 340));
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
        stage.draw([&] { entity.drawNormal1(view()); });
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

    support::Stage stage{{width, height}};
    const support::EntityServices services;
    support::RecordingHost host;
    support::Pond pond;
};

}

TEST_F(EntityPicturesTest, ASharkOpensItsMouthSwallowsAFishAndIsLeftWithBloodyTeeth)
{
    lookAt({-140, 500}, 0.5);
    const Entity kind = copyOf("shark");
    kind->setAngle(180);
    kind->setFlipY(true);
    const Entity shark = pond.add(*kind, {0, 500}, 250);
    const Entity fish = pond.add(*copyOf("clownfish_base"), {-230, 500}, 80);
    host.eyeTarget = fish->getPos();
    step(20);
    draw("meal1");

    shark->addLookAheadBite(fish);
    bool wasOpen = false;
    for (int i = 0; i < 100 && !fish->getBeingEaten(); ++i) {
        wasOpen = shark->getBoneAnimationsPlaying()->getOverrideBlendRatio() > 0.5;
        shark->setVel({-300, 0});
        step(1);
    }
    ASSERT_TRUE(fish->getBeingEaten());
    EXPECT_TRUE(wasOpen) << "the mouth opens before the prey is in it";
    shark->setVel({});
    shark->clearLookAheadBite();
    int moment = 2;
    for (const int steps : {0, 4, 5, 10, 20}) {
        step(steps);
        draw("meal" + std::to_string(moment++));
    }

    EXPECT_FALSE(shark->eatenExists(fish));
    EXPECT_GT(shark->getWidth(), 250);
    EXPECT_GT(shark->getBloodyMouth()->getBloodiness(), 0.2);
    const BloodParticleEngine& blood = *pond.waves().getBloodParticleEngine({0, 500});
    EXPECT_GT(blood.getNumActive(), 0);
    blood.forEachActive([&](const BloodParticle& drop) {
        EXPECT_LT(drop.pos.x, shark->getPos().x - shark->getWidth() / 10)
            << "it drips from the mouth, on the left";
    });
}

TEST_F(EntityPicturesTest, ThePlayersLookAtTheirTargetWhicheverWayTheyFace)
{
    for (const Entity& player : addPlayers()) {
        const Vector2d pupil = player->getEntityEyeball()->getPupilPos();
        EXPECT_LT(pupil.y, -std::abs(pupil.x)) << player->getName();
    }
    draw("playerFaces");
}

TEST_F(EntityPicturesTest, AnEyeStaysInTheHeadAndItsLidCoversItInTheColourOfTheSkin)
{
    for (const Entity& player : addPlayers()) {
        const int facing = player->getFlipY() ? -1 : 1;
        SCOPED_TRACE(player->getName() + (facing > 0 ? " to the right" : " to the left"));
        for (int i = 0; i < 300 && !player->getEntityEyeball()->isBlinking(); ++i)
            player->getEntityEyeball()->update(*player);

        // The eye is drawn last: its pupil, the skin around it (the goldfish has none), and the lid.
        const std::vector<WorldBox> pictures = placesOfPictures(*player);
        ASSERT_GE(pictures.size(), 3u);
        const WorldBox& lid = pictures.back();
        const bool hasSkinAround = player->getName() != "goldfish";
        const WorldBox& pupil = pictures.end()[hasSkinAround ? -3 : -2];
        EXPECT_EQ(lid.joinedWith(pupil).getSize(), lid.getSize()) << "the pupil leaves the eye";
        EXPECT_NEAR(pupil.getCentre().x, lid.getCentre().x, lid.getSize().x / 7) << "it looks up";
        if (hasSkinAround) {
            EXPECT_NEAR(pictures.end()[-2].getSize().x, lid.getSize().x, lid.getSize().x / 10);
        }

        const auto colourAt = [&](double x) {
            return stage.headless.pixel(int(x), int(lid.getCentre().y));
        };
        const double behindTheEye = lid.getCentre().x - facing * (lid.getSize().x / 2 + 6);
        for (int channel = 0; channel < 3; ++channel)
            EXPECT_NEAR(colourAt(lid.getCentre().x)[channel], colourAt(behindTheEye)[channel], 30);

        const Vector2d middle = view().getMatrix() * player->getPos();
        EXPECT_GT((lid.getCentre() - middle).x * facing, player->getWidth() / 6);
        player->setAngle(facing > 0 ? 60 : 120); // it climbs
        EXPECT_LT((placesOfPictures(*player).back().getCentre() - middle).y,
                  -player->getWidth() / 6);
    }
}

TEST_F(EntityPicturesTest, ThePreyInItsMouthTheBloodAndTheEyelidOfASharkAreDrawn)
{
    lookAt({0, 500}, 1);
    const Entity shark = pond.add(*copyOf("shark"), {0, 500}, 340);
    const Entity fish = pond.add(*copyOf("clownfish_base"), {150, 500}, 80);
    const auto drawn = [&](const Entity& entity) {
        stage.draw([&] { entity->drawNormal1(view()); });
        return stage.vertices();
    };
    std::size_t before = drawn(shark).size();
    const auto expectMore = [&](const char* what) {
        const std::size_t now = drawn(shark).size();
        EXPECT_GT(now, std::exchange(before, now)) << what;
    };

    // It blinks every few seconds.
    const std::vector<host::Vertex> open = drawn(shark);
    for (int i = 0; i < 300 && !shark->getEntityEyeball()->isBlinking(); ++i)
        shark->getEntityEyeball()->update(*shark);
    expectMore("eyelid");
    EXPECT_TRUE(std::ranges::mismatch(open, drawn(shark)).in1 == open.end())
        << "the eyelid lies before the eye";
    shark->getBloodyMouth()->eatenBloodArea(1e6);
    shark->getBloodyMouth()->update(*shark);
    expectMore("blood");

    fish->setColour({1, 0, 0, 1});
    pond.camera.setOpacity(0.5); // as in the move to the next sub-level
    EXPECT_EQ(drawn(fish)[0].g, 0);
    EXPECT_EQ(drawn(fish)[0].a, 127);
    EXPECT_EQ(drawn(shark)[0].a, 255) << "a player never fades";
    shark->eatEntity(fish);
    expectMore("prey");
    EXPECT_EQ(drawn(shark)[0].g, 0) << "the prey lies behind the teeth";
}

TEST_F(EntityPicturesTest, ABoatRidesTheWaves)
{
    lookAt({}, 0.6);
    const Entity boat = pond.add(*copyOf("rowboat_base"), {0, -40}, 240);
    step(300);

    double highest = 1000, lowest = -1000;
    for (int i = 0; i < 300; ++i) {
        step(1);
        highest = std::min(highest, boat->getPos().y);
        lowest = std::max(lowest, boat->getPos().y);
        ASSERT_LT(std::abs(pond.waves().getDistUnderwaterExact(boat->getPos())),
                  boat->getHeight() / 2);
        ASSERT_LT(std::abs(BGUI::angleDifference(boat->getAngle(), 0)), 45);
        if (i % 100 == 0)
            draw("boat" + std::to_string(i / 100));
    }
    EXPECT_GT(lowest - highest, 1);
}

TEST_F(EntityPicturesTest, WeedWavesAtTheTopAndOutOfStepWithItsNeighbours)
{
    lookAt({0, 600}, 1);
    const Entity kind = copyOf("seaweed_base");
    const WavyImage& weed = *pond.add(*kind, {-380, 600}, 180)->getWavyImage();
    const WavyImage& neighbour = *pond.add(*kind, {-150, 600}, 180)->getWavyImage();
    const WavyImage& tallWeed = *pond.add(*copyOf("seaweed2_base"), {80, 600}, 180)->getWavyImage();
    const WavyImage& anemone = *pond.add(*copyOf("anemone_base"), {330, 600}, 250)->getWavyImage();
    step(1);
    const Vector2d tip = weed.getGridPoint(3, 0);
    const Vector2d foot = weed.getGridPoint(3, 7);
    EXPECT_NE(neighbour.getGridPoint(3, 0), tip);
    const std::vector<std::uint8_t> before = draw("weed1");

    pond.step(40); // the water stands still
    EXPECT_TRUE(draw("weed2") != before);
    EXPECT_NE(weed.getGridPoint(3, 0), tip);
    EXPECT_EQ(weed.getGridPoint(3, 7), foot);

    for (const WavyImage* const plant : {&weed, &tallWeed, &anemone}) {
        const auto at = [&](int row) { return plant->getGridPoint(3, row); };
        const double height = (at(0) - at(7)).getR();
        double left = at(0).x, right = left;
        for (int update = 0; update < 150; ++update) {
            const Vector2d last = at(0);
            pond.step();
            EXPECT_NE(at(0), last) << "what is in view moves in every update";
            EXPECT_LT((at(0) - last).getR(), height / 100) << "it shivers";
            left = std::min(left, at(0).x);
            right = std::max(right, at(0).x);
        }
        EXPECT_GT(right - left, height / 25) << "it is stiff";
    }
}

TEST_F(EntityPicturesTest, EachPieceOfBloodLiesOnThePictureBeforeIt)
{
    lookAt({0, 600}, 1);
    for (const char* const name : {"shark", "dolphin", "goldfish"}) {
        const Entity player = pond.add(*copyOf(name), {0, 600}, 340);
        player->addLookAheadBite(player); // opens the mouth wide
        step(30);
        const std::vector<WorldBox> clean = placesOfPictures(*player);
        player->getBloodyMouth()->eatenBloodArea(1e6);
        player->getBloodyMouth()->update(*player);
        const std::vector<WorldBox> bloody = placesOfPictures(*player);

        ASSERT_GE(bloody.size(), clean.size() + 2) << name;
        auto next = clean.begin();
        for (std::size_t i = 0; i < bloody.size(); ++i) {
            const Vector2d centre = bloody[i].getCentre();
            if (next != clean.end() && next->getCentre() == centre)
                ++next;
            else
                EXPECT_TRUE(i > 0 && bloody[i - 1].holds(centre)) << name;
        }

        Options::instance().setBloodOn(false);
        EXPECT_EQ(placesOfPictures(*player).size(), clean.size()) << name;
        Options::instance().setBloodOn(true);
    }
}

TEST_F(EntityPicturesTest, TheRingOfAShotAndTheScrewOfASubmarineLieBehindIt)
{
    lookAt({0, 600}, 1);
    for (const auto& [name, entityWidth, isBehindLarger] :
         {std::tuple{"bullet_base", 20, true}, {"personalsubmarine_base", 200, false}}) {
        const std::vector<WorldBox> places =
            placesOfPictures(*pond.add(*copyOf(name), {0, 600}, entityWidth));
        ASSERT_GE(places.size(), 2u) << name;
        EXPECT_TRUE(places.front().overlaps(places.back())) << name;
        EXPECT_EQ(places.front().getSize().x > places.back().getSize().x, isBehindLarger) << name;
    }
}

TEST_F(EntityPicturesTest, ShotsFlyWithTheirPointAheadAndInTheirColour)
{
    lookAt({0, 600}, 1);
    for (const char* const name : {"bullet_base", "missile_base"}) {
        const Entity shot = pond.add(*copyOf(name), {0, 600}, 300);
        shot->setColour({1, 0, 0, 1});
        stage.draw([&] { shot->drawNormal1(view()); });
        ASSERT_FALSE(stage.vertices().empty()) << name;
        EXPECT_EQ(stage.vertices().back().g, 0) << name;
        const auto isEmpty = [&](double x) {
            const Vector2d corner = {x * shot->getWidth(), -0.4 * shot->getHeight()};
            const Vector2d pixel = view().getMatrix() * (shot->getPos() + corner);
            return stage.headless.pixel(int(pixel.x), int(pixel.y)) == stage.headless.pixel(0, 0);
        };
        EXPECT_TRUE(isEmpty(0.38)) << name;
        EXPECT_FALSE(isEmpty(-0.38)) << name;
    }
}

// No definition of the catalogue has these looks, but scripts and the editor can give them.
TEST_F(EntityPicturesTest, EveryKindOfLookIsDrawnAndCastsItsShadow)
{
    const std::function<void(ElementEntity&)> looks[] = {
        [](ElementEntity& entity) { entity.setImageName("doubloon"); },
        [](ElementEntity& entity) { entity.setAnimationName("goo"); },
        [](ElementEntity& entity) { entity.addVisualRep(std::make_unique<VisualRepGoo>()); },
        [](ElementEntity& entity) {
            auto images = std::make_unique<VisualRepImages>();
            images->addImage("humanskull");
            entity.addVisualRep(std::move(images));
        },
    };
    Options::instance().setHighDetail(true);
    lookAt({0, 600}, 1);

    Vector2d pos = {-380, 560};
    for (const auto& giveLook : looks) {
        ElementEntity kind;
        kind.setNaturalWidth(160);
        kind.setNaturalDiameter(300);
        kind.setShadowOffsetEnt({0.2, 0.4});
        giveLook(kind);
        kind.setNeededImages();
        BGUI::ImageMaps::instance().loadUnloadNeeded();
        const std::vector<std::uint8_t> without = draw("looks");

        const Entity entity = pond.add(kind, pos, 200);
        entity->initActiveVisualRep();
        const std::vector<std::uint8_t> plain = draw("looks");
        EXPECT_TRUE(plain != without) << pos.x;

        entity->setShadowType(ElementEntity::selfShadow);
        EXPECT_TRUE(draw("looks") != plain) << pos.x;
        stage.draw([&] { entity->draw(view()); });
        const std::vector<host::Vertex> drawn = stage.vertices();
        const auto look = std::ranges::find_if(drawn, [](const auto& corner) { return corner.r; });
        ASSERT_TRUE(look != drawn.begin() && look != drawn.end())
            << "the black shadow lies behind it";
        const auto meanHeight = [](auto from, auto to) {
            return std::accumulate(from, to, 0.0,
                                   [](double sum, const auto& corner) { return sum + corner.y; }) /
                   double(to - from);
        };
        const double below = meanHeight(drawn.begin(), look) - meanHeight(look, drawn.end());
        EXPECT_GT(below, 0) << "the shadow lies below it";
        EXPECT_LT(below, entity->getHeight()) << "the shadow stays near it";
        EXPECT_LT(drawn[0].a, look->a) << "the shadow is translucent";
        EXPECT_GT(drawn[0].a, 0.1 * look->a) << "the shadow can be seen";
        pos.x += 250;
    }
}

TEST_F(EntityPicturesTest, AShapeShadowFollowsItsOffsetAndOnlyASmallEntityHasARing)
{
    Options::instance().setHighDetail(true);
    lookAt({0, 600}, 1);
    const auto drawn = [&](const Entity& entity,
                           void (ElementEntity::*pass)(const SpriteToScreen&)) {
        stage.draw([&] { ((*entity).*pass)(view()); });
        return stage.vertices();
    };

    ElementEntity kind;
    kind.setNaturalWidth(160);
    kind.setImageName("doubloon");
    kind.setShadowType(ElementEntity::shapeShadow);
    kind.setShadowPair(BGUI::ImageMaps::instance().getPair("particle1"));
    kind.setShadowOffsetEnt({0.25, 0.5});
    kind.setHighlightSmall(true);
    kind.setNeededImages();
    BGUI::ImageMaps::instance().loadUnloadNeeded();
    const Entity large = pond.add(kind, {0, 600}, 200);
    const Entity small = pond.add(kind, {300, 600}, 20);

    for (const double angle : {0, 90}) { // the light stays where it is
        large->setAngle(angle);
        const std::vector<host::Vertex> shadow = drawn(large, &ElementEntity::drawShadow);
        ASSERT_EQ(shadow.size(), 4u);
        Vector2d centre;
        for (const host::Vertex& corner : shadow)
            centre += Vector2d(corner.x, corner.y) / 4;
        EXPECT_TRUE(centre.roughlyEqual(view().getMatrix() * Vector2d(50, 700), 5)) << angle;
        const double diagonal = std::hypot(shadow[0].x - centre.x, shadow[0].y - centre.y) * 2;
        EXPECT_NEAR(diagonal, std::hypot(large->getWidth(), large->getHeight()), 5);
    }

    EXPECT_EQ(drawn(large, &ElementEntity::drawNormal1).size(), 4u);
    EXPECT_EQ(drawn(small, &ElementEntity::drawNormal1).size(), 8u);

    const Entity bullet = pond.add(*copyOf("bullet_base"), {-300, 600}, 20);
    EXPECT_EQ(drawn(bullet, &ElementEntity::drawNormal1).size(), 8u) << "a shot is hard to see";
}

// The data maker measures the same drawings in its own way.
TEST_F(EntityPicturesTest, MeasuringAgreesWithTheIntersectionFile)
{
    for (const char* name : {"shark", "swimmerfemale_base", "seaweed_base", "woodenbarrel_base"}) {
        const Entity stored = copyOf(name);
        const Entity measured = stored->cloneEntity();
        measured->setPos({300, 300});
        measured->setNaturalWidth(1);
        ASSERT_TRUE(measured->calcSizeAndCoverage()) << name;

        const auto expectClose = [&](double a, double b) { EXPECT_NEAR(a / b, 1, 0.1) << name; };
        expectClose(measured->getNaturalWidth(), stored->getNaturalWidth());
        expectClose(measured->getNaturalHeight(), stored->getNaturalHeight());
        expectClose(measured->getAreaCoverage(), stored->getAreaCoverage());
    }

    ElementEntity invisible;
    EXPECT_FALSE(invisible.calcSizeAndCoverage());
    EXPECT_EQ(invisible.getNaturalWidth(), 50);
}

TEST_F(EntityPicturesTest, AsAPictureAnEntityStandsAtItsScreenPositionEvenWhileAnotherIsMeasured)
{
    const Entity barrel = copyOf("woodenbarrel_base");
    const auto drawBarrel = [&] { barrel->drawToScreen({200, 150}, 0, 100, 1, false); };
    stage.draw(drawBarrel);
    const std::vector<std::uint8_t> alone = stage.headless.frame().pixels;
    EXPECT_NE(stage.headless.pixel(200, 150), stage.headless.pixel(200, 210));
    EXPECT_EQ(stage.headless.pixel(260, 150), stage.headless.pixel(200, 210));
    EXPECT_EQ(barrel->getPos(), Vector2d());
    EXPECT_DOUBLE_EQ(barrel->getBiggerDim(), 100);

    stage.draw([&] {
        EXPECT_TRUE(barrel->cloneEntity()->calcSizeAndCoverage());
        drawBarrel();
    });
    EXPECT_TRUE(stage.headless.frame().pixels == alone);
}
