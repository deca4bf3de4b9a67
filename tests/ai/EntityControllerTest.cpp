#include "ai/Sea.h"

namespace {

// A controller of fixed priority that counts what it is asked to do.
struct Probe : EntityController {
    explicit Probe(double priority = 0) : EntityController(priority) {}

    Type getType() const override { return Type::moveDirection; }
    std::shared_ptr<EntityController> clone() const override
    {
        return std::make_shared<Probe>(*this);
    }
    double getPriority() const override { return getEffectivePriority(); }
    void updateSelf(const EntityController*) override { ++looks; }
    void becomeActive() override { ++takeOvers; }

    int looks = 0;
    int takeOvers = 0;
};

using Controller = Sea;

// Whom a creature eats, hunts or flees often depends on which of the two is larger.
TEST(Condition, SaysWhichSizesOfOthersItSelects)
{
    const struct {
        const char* name;
        bool smaller, equal, larger;
    } cases[] = {
        {"none", false, false, false},    {"all", true, true, true},
        {"smaller", true, false, false},  {"smallerequal", true, true, false},
        {"larger", false, false, true},   {"largerequal", false, true, true},
        {"Smaller", false, false, false},
    };
    for (const auto& c : cases) {
        const int condition = Condition::stringToIntCondition(c.name);
        EXPECT_EQ(Condition::conditionMet(condition, 10, 9.999999), c.smaller) << c.name;
        EXPECT_EQ(Condition::conditionMet(condition, 10, 10), c.equal) << c.name;
        EXPECT_EQ(Condition::conditionMet(condition, 10, 10.000001), c.larger) << c.name;
    }
    // Scripts give conditions as numbers, so these must stay. 5 is the last one.
    EXPECT_EQ(Condition::intToStringCondition(5), "largerequal");
    EXPECT_EQ(Condition::intToStringCondition(6), "none");
}

// The rules for whom a creature eats, hunts or flees are asked in their order, so a special one must come
// before the general one that it limits.
TEST(TargetRules, AMoreSpecialRuleGoesBeforeAGeneralOneHoweverTheyAreAdded)
{
    using Rules = std::vector<std::string>;
    const std::pair<Rules, Rules> cases[] = {
        {{"fish", "small fish"}, {"small fish", "fish"}},
        {{"small fish", "fish"}, {"small fish", "fish"}},
        {{"all", "fish"}, {"fish", "all"}},
        {{"fish", "all"}, {"fish", "all"}},
        {{"all", "small all"}, {"small all", "all"}},
        {{"small all", "all"}, {"small all", "all"}},
        {{"fish", "all", "small all"}, {"fish", "small all", "all"}},
    };
    for (const auto& [added, expected] : cases) {
        std::vector<TargetRule> rules;
        for (const std::string& name : added)
            insertRule(rules, {.all = name.ends_with("all"),
                               .categoryName = name.substr(name.rfind(' ') + 1),
                               .condition = name.starts_with("small") ? Condition::smaller
                                                                      : Condition::all});
        Rules order;
        for (const TargetRule& rule : rules)
            order.push_back((rule.condition == Condition::smaller ? "small " : "") +
                            rule.categoryName);
        EXPECT_EQ(order, expected);
    }
}

// This hunter, which is 100 wide, hunts whatever is smaller, and crabs up to its own size, but no eels.
TEST_F(Controller, TheFirstMatchingTargetRuleDecides)
{
    const auto probe = std::make_shared<Probe>();
    probe->addDontAffectEntity("eel");
    probe->addAffectEntityAll(Condition::smaller);
    probe->addAffectEntity("crab");
    probe->addDontAffectEntity("crab", Condition::larger);
    probe->addAffectEntity("unheard of");
    make("eel", 1);
    make("crab", 1);
    const Entity own = add(make("hunter", 100, {probe}), {0, 500});

    const struct {
        const char* kind;
        double width;
        bool fixed;
        bool affected;
    } cases[] = {
        {"cod", 50, false, true},   {"cod", 100, false, false},  {"eel", 50, false, false},
        {"crab", 100, false, true}, {"crab", 101, false, false}, {"cod", 70, true, true},
        {"cod", 10, true, false}, // fixed, and too small to matter
    };
    for (const auto& c : cases) {
        const Entity other = make(c.kind, c.width);
        other->setStaticBody(c.fixed);
        EXPECT_EQ(probe->affectEntity(*other), c.affected)
            << (c.affected ? "it ignores" : "it hunts") << " a " << c.kind << " of " << c.width;
    }

    ElementEntity withoutCategory;
    withoutCategory.setActualArea(1e6);
    EXPECT_FALSE(probe->affectEntity(withoutCategory)) << "it hunts a thing that has no name";
}

TEST_F(Controller, NoticesOnlyWallsThatStopIt)
{
    const auto probe = std::make_shared<Probe>();
    const Entity own = add(make("hunter", 100, {probe}), {0, 500});
    const auto wall = addWall({0, 2000}, 100);
    EXPECT_TRUE(probe->affectElement(*wall)) << "it doesn't see the wall before it";
    wall->setWallType(ElementWall::gooOnly);
    EXPECT_FALSE(probe->affectElement(*wall)) << "it avoids a wall that stops only players";
}

// Searches are costly, so that a creature looks around only a few times a second.
TEST_F(Controller, LooksAroundAFewTimesASecond)
{
    Probe probe;
    for (double time = 0; time < 10; time += dt)
        probe.update(false, nullptr);
    EXPECT_GT(probe.looks, 20);
    EXPECT_LT(probe.looks, 100);
}

TEST_F(Controller, LooksAroundAtOnceWhenItGetsAnotherPace)
{
    Probe probe;
    probe.setUpdatePeriodBounds(5, 6);
    probe.update(false, nullptr);
    probe.update(false, nullptr);
    EXPECT_EQ(probe.looks, 1);
}

// In first mode, a creature is still busy with its first behaviour, such as swimming in along a path. Another one
// can take over only if it has a first priority, and needs no costly searches without it.
TEST_F(Controller, LooksAroundInFirstModeOnlyIfItCouldTakeOver)
{
    for (const double firstPriority : {0.0, 0.5}) {
        Probe probe;
        probe.setFirstPriority(firstPriority);
        for (double time = 0; time < 10; time += dt)
            probe.update(true, nullptr);
        EXPECT_EQ(probe.looks > 0, firstPriority > 0) << "at the first priority " << firstPriority;
    }
}

// Scripts can set all three distances.
TEST_F(Controller, NoticesOthersAtOneOfThreeDistances)
{
    constexpr double usual = 10, whileItSteers = 30, atFirst = 20;
    Probe probe(1);
    probe.setAffectDist(usual);
    probe.setAffectDist(-1); // ignored
    probe.setCurrentAffectDist(true, whileItSteers);
    probe.setFirstAffectDist(atFirst);
    EXPECT_EQ(probe.getEffectiveAffectDistance(nullptr), usual);
    EXPECT_EQ(probe.getEffectiveAffectDistance(&probe), whileItSteers);
    probe.update(true, nullptr); // now its creature is in first mode
    EXPECT_EQ(probe.getEffectiveAffectDistance(&probe), atFirst);
}

// But a sole controller always steers.
TEST_F(Controller, TheHighestPriorityAboveZeroSteers)
{
    constexpr int nobody = -1;
    const std::pair<std::vector<double>, int> cases[] = {
        {{0}, 0}, {{0, 0}, nobody}, {{0.2, 0.7, 0.5}, 1}, {{0.1, 0.6, 0.6}, 1}};
    for (const auto& [priorities, winner] : cases) {
        Controllers controllers;
        for (const double priority : priorities)
            controllers.push_back(std::make_shared<Probe>(priority));
        const Entity entity = add(make("cod", 50, controllers), {gameTime * 1e4, 500});
        step();
        EXPECT_EQ(entity->getActiveController(),
                  winner == nobody ? nullptr : controllers[winner].get())
            << "the wrong one steers at the priorities " << testing::PrintToString(priorities);
    }
}

// A creature that swims in along a path finishes this before it hunts, and doesn't go back to it.
TEST_F(Controller, AFirstControllerHoldsOnByTheFirstPrioritiesUntilItYields)
{
    const auto entrance = std::make_shared<Probe>();
    entrance->setFirst(true);
    entrance->setFirstPriority(0.55);
    const auto usual = std::make_shared<Probe>(0.9);
    usual->setFirstPriority(0.1);
    const Entity entity = add(make("cod", 50, {usual, entrance}), {0, 500});

    run(1);
    EXPECT_EQ(entity->getActiveController(), entrance.get()) << "it leaves its path too early";

    entrance->setFirstPriority(0);
    step();
    entrance->setFirstPriority(0.55);
    run(1);
    EXPECT_EQ(entity->getActiveController(), usual.get()) << "it goes back to its path";
    EXPECT_EQ(usual->takeOvers, 1);
}

}
