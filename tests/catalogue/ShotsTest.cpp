// Lets the game's own vessels and aircraft shoot, and follows their shots to the end.

#include "catalogue/Attacks.h"
#include "catalogue/CatalogueSea.h"
#include "effects/PlayView.h"
#include "effects/particles/AirParticle.h"

namespace {

// Nobody lets out bubbles without a play window that could show them.
struct Window final : PlayView {
    // Makes itself the global play window, and the destructor sets that to null rather than back
    // to an earlier one, so only one should exist at a time. The camera is kept by reference and
    // has to outlive it.
    explicit Window(const SpriteCamera& camera) : camera(camera) { playView = this; }
    ~Window() { playView = nullptr; }

    int getNumCameras() const override { return 1; }
    const SpriteCamera* getSpriteCamera(int) const override { return &camera; }
    double getMaxZoomOut() const override { return 1; }
    double getSubLevelTime() const override { return 0; }
    bool getDrawAirParticles() const override { return true; }

    const SpriteCamera& camera;
};

// Makes vessels and aircraft fire, or places shots directly, and follows what comes of it.
// provoke() supplies a target and returns the first shot, explodes() destroys something and looks
// for fire, and firstBubblesOf() waits for air in the water. The lists of shots and hits and the
// particle engines are shared between runs, so they are emptied before each measurement that
// relies on them.
class Shots : public CatalogueSea {
protected:
    static bool isArmed(const ElementEntity& entity)
    {
        return std::ranges::any_of(attacksOf(entity), [](const ControllerAttack* attack) {
            return !attack->getWeapon().shot.empty();
        });
    }

    struct Fire {
        // Still usable after the shooter has left the sea; the test asks it for its sound, size
        // and transform.
        Entity shooter;
        std::optional<Shot> shot; // the first one, if it fires at all
    };

    // Shows it a player: to an aircraft one that leaps, and to a vessel one that swims.
    Fire provoke(const std::string& name)
    {
        const double playerY = flies(*defs.getDefs().at(name)) ? -600 : 150;
        // The smaller y is the higher one: an aircraft starts at -600, level with its player, and
        // a vessel at 0, above a player at 150.
        const Entity shooter = place(name, {-300, std::min(playerY, 0.0)}, 150);
        players = {place("shark", {-100, playerY}, 40)};
        // Otherwise the player in the air would fall away from the aircraft before it fires.
        players[0]->setNoGravity(true);
        shots.clear();
        runUntil([&] { return !shots.empty(); }, 5);
        // Only the two entities are taken out; the recorded shots remain for the next line.
        remove({shooter, players[0]});
        return {shooter, shots.empty() ? std::nullopt : std::optional(shots[0])};
    }

    // Returns whether it ends in fire, rather than in small debris.
    bool explodes(const std::string& name)
    {
        additiveParticles.clearActive();
        // No step is run between this and the count, so the fire has to appear at the moment of
        // destruction.
        place(name, {0, -1000}, 60)->destroySelf();
        return additiveParticles.getNumActive() > 0;
    }

    // Returns where they appear, seen from the middle of the vessel.
    std::vector<Vector2d> firstBubblesOf(const std::string& name)
    {
        const Window window(camera);
        pond->waves().activateVisuals();
        AirParticleEngine& bubbles = *pond->waves().getAirParticleEngine({0, 200});
        bubbles.clearActive();
        const Entity vessel = place(name, {0, 200}, 200);
        // Stops at the first step with bubbles, while they are still close to where they came out.
        // After 12 seconds without any, the result is empty.
        runUntil([&] { return bubbles.getNumActive() > 0; }, 12);
        std::vector<Vector2d> places;
        bubbles.forEachActive(
            [&](const AirParticle& bubble) { places.push_back(bubble.pos - vessel->getPos()); });
        remove({vessel});
        return places;
    }
};

TEST_F(Shots, EveryArmedVariantFiresSmallShotsFromItsFrontAndIsHeard)
{
    for (const std::string& name : definitionsThat(isArmed)) {
        const auto [shooter, shot] = provoke(name);
        EXPECT_TRUE(shot) << name << " holds its fire";
        if (!shot)
            continue;
        // One of the two is enough: a sound of the weapon, or a shot that hums on its way.
        EXPECT_TRUE(shooter->getAttackSound() || shot->entity->getLoopSound())
            << name << " fires in silence";
        EXPECT_LT(shot->width, shooter->getWidth())
            << name << " fires something as large as itself";
        // Takes the shot into the shooter's own frame, where the front is at positive x even if it
        // has turned left. Lengths there are unscaled, hence the natural width as the limit below.
        const Vector2d muzzle = shooter->getEntityTransform().getInverse() * shot->pos;
        EXPECT_GT(muzzle.x, 0) << name << " fires from its back";
        EXPECT_LT(muzzle.x, shooter->getNaturalWidth()) << name << " fires from afar";
    }
}

TEST_F(Shots, AShotHasTimeToHitBeforeItVanishes)
{
    for (const char* const name : {"bullet_base", "missile_base", "torpedo_base"}) {
        const Entity shot = place(name, {0, 800}, 20);
        // It has to last these 2 seconds, and then gets 20 more to vanish.
        run(2);
        EXPECT_FALSE(shot->isDead()) << name << " vanishes at once";
        EXPECT_TRUE(runUntil([&] { return shot->isDead(); }, 20)) << name << " never vanishes";
    }
}

TEST_F(Shots, ABulletFliesStraightAndEndsAtAWall)
{
    addWall({600, -500}, 200);
    const Entity bullet = place("bullet_base", {0, -500}, 20);
    bullet->setVel({600, 0});
    EXPECT_TRUE(runUntil([&] { return bullet->isDead(); }, 2)) << "it flies through the wall";
    // The wall begins at x = 500, so 450 allows for the bullet's own length. At 600 it gets there
    // in less than a second.
    EXPECT_GT(bullet->getPos().x, 450) << "it ends before the wall";
    EXPECT_NEAR(bullet->getPos().y, -500, 1) << "it rises or falls";
}

TEST_F(Shots, TorpedoesAndMissilesHomeInOnThePlayerAndHurtIt)
{
    for (const char* const name : {"torpedo_sink1", "missile_sink1a"}) {
        // The player is 200 to the right of the shot and 100 deeper, so the shot has to turn
        // towards it.
        players = {place("shark", {0, 1100}, 60)};
        const Entity shot = place(name, {-200, 1000}, 40);
        hits.clear();
        EXPECT_TRUE(runUntil([&] { return shot->isDead(); }, 5)) << name << " misses the player";
        // Exactly one: a shot that ends without harm fails, and so does one that hurts twice.
        EXPECT_EQ(hits.size(), 1u) << name << " doesn't hurt the player";
        remove({players[0]});
    }
}

TEST_F(Shots, WeaponsAndArmedVesselsExplode)
{
    for (const char* const name :
         {"torpedo_sink1", "missile_sink1a", "attackhelicopter_sink1a", "fighterjet_fighterjet2",
          "destroyer_aircraftcarrier1", "nuclearsubmarine_sink1"})
        EXPECT_TRUE(explodes(name)) << name << " just falls apart";
}

TEST_F(Shots, EveryExplosionIsHeard)
{
    // Starts from whatever has no death sound and demands that it ends without fire, so a new
    // definition is covered as soon as it exists.
    for (const std::string& name : definitionsThat(
             [](const ElementEntity& entity) { return entity.getNormalDeathSound() == nullptr; }))
        EXPECT_FALSE(explodes(name)) << name << " explodes in silence";
}

TEST_F(Shots, TorpedoesAndVesselsUnderWaterLetOutBubbles)
{
    for (const char* const name : {"torpedo_base", "torpedo_kill", "nuclearsubmarine_base",
                                   "personalsubmarine_base", "underwatercar_base"})
        EXPECT_FALSE(firstBubblesOf(name).empty()) << name << " has none";
}

TEST_F(Shots, ATorpedoLeavesItsBubblesBehind)
{
    // The offset follows the axes of the sea, so negative x is behind a torpedo that heads right.
    // An empty list would pass; the test above is what demands bubbles.
    for (const Vector2d& bubble : firstBubblesOf("torpedo_base"))
        EXPECT_LT(bubble.x, 0) << "a bubble appears in front";
}

}
