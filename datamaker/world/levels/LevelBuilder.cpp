/*
 * Builds one level from its lines. For each line, add seeds the draft and run finds the command by
 * the first word: first the builder's own settings and layers, then the cast's commands, then
 * orders for creatures, and whatever is left goes to the scenery. Things are put into the front
 * layer, so the order of the lines decides what covers what. finish comes after the last line,
 * because its checks need the whole cast.
 */
#include "datamaker/world/levels/LevelBuilder.h"

#include "datamaker/world/levels/Plane.h"
#include "world/elements/ElementWall.h"
#include "world/elements/ElementWater.h"

namespace datamaker {

LevelBuilder::LevelBuilder(Level& level, const Plan& plan, Silhouettes& silhouettes,
                           Problems& problems)
    : level(level),
      draft(level, problems),
      scenery(draft, silhouettes),
      cast(draft, plan)
{
    // The file name is part of the seed, so equal lines in different levels get different random
    // numbers.
    draft.addToSeed(level.getFilename());
}

void LevelBuilder::add(const Line& line)
{
    if (draft.frontLayer() < 0 && draft.hasFaults())
        return; // a misspelt setting leaves all that follows without a layer

    draft.beginLine(line);
    Words words(line);
    const std::string name(words.next());
    // Words left over are as wrong as a failed command. If the command has already reported a
    // problem through the draft, this general message is dropped.
    if (!run(name, words) || !words.next().empty())
        draft.fail(words.notUnderstood(levelsGuide));
}

bool LevelBuilder::finish()
{
    if (!draft.hasFaults()) { // a line that was left out may have held the food
        cast.checkEmitters();
        cast.checkSpecials();
    }
    return cast.addStarts(level.getCharacterLayerNum());
}

bool LevelBuilder::run(const std::string& name, Words& words)
{
    static constexpr Command<LevelBuilder> anywhere[] = {
        {"edges", &LevelBuilder::setEdges},
        {"growth", &LevelBuilder::setGrowth},
        {"seed", &LevelBuilder::setSeed},
        {"layer", &LevelBuilder::addLayer},
        {"creatures", &LevelBuilder::addCreatureLayer},
    };
    static constexpr Command<LevelBuilder> inLayer[] = {
        {"pass", &LevelBuilder::addPass},
        {"water", &LevelBuilder::addWater},
        {"border", &LevelBuilder::addBorder},
    };
    static constexpr Command<Cast> ofCast[] = {
        {"start", &Cast::setStart}, {"partner", &Cast::setPartner}, {"area", &Cast::addArea},
        {"path", &Cast::addPath},   {"carry", &Cast::setCarry},
    };

    if (const auto* command = findNamed(anywhere, name))
        return (this->*command->run)(words);
    // Everything from here on needs a layer to go into. The number of the front layer is -1 as
    // long as there is none.
    if (draft.frontLayer() < 0)
        return draft.fail("\"" + name +
                          "\" may not come before the first layer: mend the word, or "
                          "write a setting or a layer above");
    if (const auto* command = findNamed(inLayer, name))
        return (this->*command->run)(words);
    if (const auto* command = findNamed(ofCast, name))
        return (cast.*command->run)(words);
    // A word that nobody knows ends up with the scenery, whose result then decides whether the
    // line is wrong.
    if (!Order::isBegunBy(name))
        return scenery.read(name, words);

    const std::optional<Order> order = Order::read(name, words);
    return order && cast.addCreatures(*order);
}

bool LevelBuilder::setSeed(Words& words)
{
    // The word is added to the seed and does not replace it, and it affects only the lines that
    // follow.
    const std::string_view seed = words.next();
    draft.addToSeed(seed);
    return !seed.empty();
}

Layer& LevelBuilder::beginLayer(const std::string& name)
{
    Layer& layer = level.getElementEngine()->addLayer();
    layer.setName(name);
    scenery.beginLayer();
    return layer;
}

// layer NAME FOLLOWS [horizon]
bool LevelBuilder::addLayer(Words& words)
{
    // The layer is made before its number is read, so a mistake here does not leave the following
    // lines without a layer.
    Layer& layer = beginLayer(std::string(words.next()));
    double parallax = 1;
    if (!words.readNumber(parallax))
        return false;
    const bool onHorizon = words.take("horizon");
    layer.setParallax(parallax, onHorizon ? 1 : parallax); // the horizon moves with the surface
    layer.setHorizonLocked(onHorizon);
    return true;
}

// A creature that comes along into the next sub-level keeps the number of its layer. The creatures'
// layer therefore has the same number in every sub-level.
bool LevelBuilder::addCreatureLayer(Words&)
{
    constexpr int creatureLayer = 9;

    // Layers are counted from 0. If the front one is 8, nine lie behind and the creatures' layer
    // becomes 9. If it is already 9, that number is taken.
    if (draft.frontLayer() >= creatureLayer)
        return draft.fail("has more than " + std::to_string(creatureLayer) + " layers behind it");
    // Empty layers fill the gap: after four layers, numbers 4 to 8 are spare.
    while (draft.frontLayer() < creatureLayer - 1)
        beginLayer("spare");
    beginLayer("creatures");
    level.setCharacterLayerNum(creatureLayer);
    // This replaces an earlier "pass frontwater", so such a line takes effect only below the
    // creatures' layer.
    level.setDrawFrontWaterAfterLayer(creatureLayer);
    return true;
}

// pass WATER: the game draws that part of the water in front of the layers so far
bool LevelBuilder::addPass(Words& words)
{
    struct Pass {
        std::string_view name;
        void (Level::*setLayer)(int);
    };
    static constexpr Pass passes[] = {
        {"farwater", &Level::setDrawFarBackWaterAfterLayer},
        {"backwater", &Level::setDrawBackWaterAfterLayer},
        {"frontwater", &Level::setDrawFrontWaterAfterLayer},
    };
    // An unknown word gives null and makes the line wrong, with nothing changed in the level.
    const Pass* const pass = findNamed(passes, words.next());
    if (pass)
        (level.*pass->setLayer)(draft.frontLayer());
    return pass != nullptr;
}

// water TYPE [waves F] [specks F] [dark] [rays]: fills everything below y 0, with the sky above it
bool LevelBuilder::addWater(Words& words)
{
    static constexpr std::string_view types[] = {"tropical", "temperate", "arctic"};
    // The place in the table is the number that the water gets as its type, so the order of the
    // names matters.
    const auto* type = std::ranges::find(types, words.next());
    if (type == std::end(types))
        return false;

    const auto water = draft.make<ElementWater>({0, 0});
    const auto [left, top, right, bottom] = draft.getWaters();
    water->setTopLeft({left, top});
    water->setBottomRight({right, bottom});
    water->setWaterType(int(type - types));
    water->setDrawSkyBackground(true);
    // The sky is 2.5 times as high as the level above the water, but at least 1500: a top edge at
    // -1000 gives 2500, and one at -400 gives 1500 instead of 1000.
    water->setSkyHeightWorld(std::max(-2.5 * level.edges.top, 1500.0)); // its top is dark
    water->setDrawWaterBackground(true);
    water->setWaterDepthWorld(level.edges.bottom);
    water->setDrawBackWater(true);
    water->setDrawFrontWater(true);
    water->setWaveSize(0.3);           // higher waves turn small boats over
    water->setLightRay1(false);        // these rays cover the screen about four times
    water->setDebrisVisible(0, false); // only the nearest specks remain, because no haze hides them
    water->setDebrisVisible(1, false);
    level.sideScroll = true;

    // The options may come in any order and change the settings made above, so they have to be
    // read after those. One that lacks its number matches no branch and makes the line wrong.
    while (!words.atEnd()) {
        const std::string_view option = words.next();
        double factor = 1;
        if (option == "rays")
            water->setLightRay1(true);
        else if (option == "dark")
            water->setLightRay2(false);
        else if (option == "waves" && words.readNumber(factor))
            water->setWaveSize(factor);
        else if (option == "specks" && words.readNumber(factor))
            water->setDebrisScale(factor);
        else
            return false;
    }
    return true;
}

// border [solid]
bool LevelBuilder::addBorder(Words& words)
{
    constexpr double thick = Draft::wallThickness;

    // Only a solid border counts for Draft::isSolid and can carry creatures. The plain one goes to
    // the fences, which stopsPlayers also asks about.
    const int type = words.take("solid") ? ElementWall::everything : ElementWall::edge;
    const auto [left, top, right, bottom] = level.edges;
    // The left and right sides include the corners, and the top and bottom fill the space between
    // them, so the frame is closed without overlaps.
    for (const WorldBox& side :
         {WorldBox{left - thick, top - thick, left, bottom + thick},
          WorldBox{right, top - thick, right + thick, bottom + thick},
          WorldBox{left, top - thick, right, top}, WorldBox{left, bottom, right, bottom + thick}})
        draft.addWall(cornersOf(side), type);
    return true;
}

}
