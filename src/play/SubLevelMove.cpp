/*
 * Advances the multi-level to its next sub-level and rebuilds there what moves on. begin calls
 * next before any conversion, so that each one runs from the sub-level left behind to the new one.
 * The old players stay in oldZodiDeds, index for index with the new ones. While the old sub-level
 * is still shown, updateOldGooUpdaters makes them mirror the new ones once a frame, and
 * growInLeap, called after the players' update, spreads the growth and the parting of a leap over
 * the first half of the transition.
 */
#include "play/SubLevelMove.h"

#include "effects/water/WaveEngine.h"
#include "entities/ElementEntity.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "entities/look/EntityColourModifier.h"
#include "entities/look/VisualRepGoo.h"
#include "play/PlayCameras.h"
#include "play/PlayerStarts.h"
#include "scripting/ScriptableEntities.h"
#include "world/DefinedAreaEngine.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/MultiLevel.h"
#include "world/PathEngine.h"
#include "world/elements/ElementGooStart.h"

#include <algorithm>
#include <cmath>
#include <utility>

using BGUI::Vector2d;
using Creature = Players::Creature;

namespace {

// Returns a new creature of the same kind that looks and moves like the old one, at the new scale.
Creature rebuildPlayer(ElementEntity& old, const MultiLevel& levels, bool snapDisplayArea)
{
    const double scale = levels.oldToCurrentLevelDistance(1);
    const Creature creature = ElementEntityDefs::instance().getDef(old.getName())->cloneEntity();
    creature->initializeAnimatingEntity();
    creature->copyAnimationPositioning(old);
    creature->copySwimBite(old);
    creature->copyUnderwater(old);
    creature->copyBloodyMouth(old, scale);
    creature->copyTransferEatingArea(old, scale);
    creature->setScriptableName(old.getScriptableName());

    // A player who moves on before having grown arrives as large as one who has.
    const double oldArea = std::max(old.getActualArea(), levels.getLastLevel()->triggerArea);
    // Area goes with the square of the width, so the scale is applied to the width and the result
    // turned back into an area. With a trigger area of 100, an old area of 80 counts as 100, and a
    // scale of 0.1 makes it 1.
    const double area = old.widthToArea(old.areaToWidth(oldArea) * scale);
    creature->setWidth(old.getWidth() * scale);
    creature->setAreaFromWidth();
    creature->setActualArea(area);
    creature->setInitialArea(area);
    if (snapDisplayArea)
        creature->setDisplayArea(area);

    creature->setAngle(old.getAngle());
    creature->setFlipY(old.getFlipY());
    return creature;
}

// The starts give the layer and the draw priority in the order of the file, whoever they are for.
void addPlayer(const Creature& creature, int player, ElementEntity& old, const MultiLevel& levels)
{
    Level& level = *levels.getCurrentLevel();
    ElementEngine& engine = *level.getElementEngine();
    const auto& starts = level.getGooStarts();

    int layer = 0;
    if (starts.empty()) {
        creature->setDrawPriority(old.getDrawPriority());
        // The old creature is looked up in the sub-level just left, so it must still be in that
        // engine. The new sub-level may have fewer layers, hence the cap: layer 5 becomes 3 where
        // there are four.
        layer = std::min(levels.getLastLevel()->getElementEngine()->findElementLayer(&old),
                         engine.getNumLayers() - 1);
    } else {
        const bool hasOwn = player < std::ssize(starts);
        // A player without a start of his own shares the first one's layer, one draw priority
        // higher, so that the two don't tie: with a single start of priority 5, player 0 gets 5
        // and player 1 gets 6.
        const ElementGooStart& start = *starts[hasOwn ? player : 0];
        creature->setDrawPriority(start.getDrawPriority() + (hasOwn ? 0 : 1));
        layer = engine.findElementLayer(&start);
    }
    creature->setLevel(&level);
    engine.addElement(creature, layer);
    creature->setVel(levels.oldToCurrentLevelVel(old.getVel()));
    ScriptableEntities::instance().addIfRequired(creature);
}

void copyLook(const ElementEntity& old, ElementEntity& creature)
{
    if (old.getEntityColourModifier() && creature.getEntityColourModifier())
        creature.getEntityColourModifier()->copyInto(*old.getEntityColourModifier());
    if (old.getVisualRepGoo() && creature.getVisualRepGoo()) {
        creature.getVisualRepGoo()->copyInto(*old.getVisualRepGoo());
        creature.initActiveVisualRep();
    }
}

// Converts in place, so it must run just once a move for each earlier sub-level. On the way to
// index 2, the paths of index 0 are already in the coordinates of index 1 from the move before; a
// second call would scale them twice.
void convertPathsAndAreas(const Level& from, const MultiLevel& levels)
{
    const PathEngine& paths = *from.getPathEngine();
    for (int i = 0; i < paths.getNumPaths(); ++i) {
        BGUI::Path& path = paths.getPath(i)->getPath();
        for (int j = 0; j < path.getNumSplinePoints(); ++j) {
            const BGUI::SplinePoint point = path.getSplinePoint(j);
            path.setSplinePoint(j, {levels.oldToCurrentLevelPoint(point.pos),
                                    levels.oldToCurrentLevelVel(point.coefIn),
                                    levels.oldToCurrentLevelVel(point.coefOut)});
        }
        path.segmentPath();
    }

    const DefinedAreaEngine& areas = *from.getDefinedAreaEngine();
    for (int i = 0; i < areas.getNumAreas(); ++i)
        areas.getDefinedArea(i)->convertOldToCurrent(levels);
}

void transferEntity(const ElementEntity& old, const MultiLevel& levels, int layer, int priority)
{
    constexpr int mostSpecial = 1'000'000;

    const Creature copy = old.cloneEntity();
    copy->initializeAnimatingEntity();
    copy->copyAnimationPositioning(old);
    copy->setTransferLevels(old.getTransferLevels() - 1);
    // Counts down by one a move and stops at 0. The clamp comes before the subtraction, so the
    // result stays within 0 and mostSpecial: 5 becomes 4, and 0 stays 0.
    copy->setSpecial(std::clamp(old.getSpecial(), 1, mostSpecial + 1) - 1);
    copy->setPos(levels.oldToCurrentLevelPoint(old.getPos()));
    copy->setWidth(levels.oldToCurrentLevelDistance(old.getWidth()));
    copy->setAreaFromWidth();
    copy->resetThrobArea();
    copy->setLevel(levels.getCurrentLevel());
    copy->setDrawPriority(priority);
    copy->initActiveVisualRep();
    levels.getCurrentLevel()->getElementEngine()->addElement(copy, layer);
    ScriptableEntities::instance().addIfRequired(copy);
}

void transferLayer(int layer, const MultiLevel& levels, double minArea)
{
    ElementEngine::Elements elements;
    levels.getLastLevel()->getElementEngine()->getLayer(layer)->getAllEntities(elements);
    // Priorities are dealt out anew from 0 in visual order, and ties keep the order of the list.
    // Only an entity that moves on takes a number, so there are no gaps.
    std::ranges::stable_sort(elements, ElementVisualCmp);

    int priority = 0;
    for (const auto& element : elements) {
        ElementEntity* entity = elementEntityOf(element.get());
        if (!entity)
            continue;
        // Comes before the test, so that it also reaches those who stay behind.
        entity->stopLoopSounds();
        if (!entity->hasEntityEmitter() && !entity->isDead() && !entity->isPlayer() &&
            entity->getTransferLevels() >= 1 && entity->getActualArea() >= minArea)
            transferEntity(*entity, levels, layer, priority++);
    }
}

// Returns where the players' centre lands if they go to the new sub-level's starts.
std::optional<Vector2d> getStartPlacement(const MultiLevel& levels, int numPlayers, bool direct)
{
    const Level& level = *levels.getCurrentLevel();
    // An empty result means that the players keep their converted places. A change between
    // side-scrolling and not leads to the starts in any case.
    if (level.sideScroll != levels.getLastLevel()->sideScroll || level.goToStart ||
        (direct && level.goToStartOnResume))
        return getAverageGooStart(level, numPlayers);
    return std::nullopt;
}

}

void SubLevelMove::begin(MultiLevel& levels, Players& players, PlayCameras& cameras,
                         const Settings& settings)
{
    putBackEntryOffset(); // of a move that is not over yet
    Level& oldLevel = *levels.getCurrentLevel();
    ScriptableEntities::instance().removeEntitiesBelongingToLevel(&oldLevel);
    levels.next();
    Level& level = *levels.getCurrentLevel();
    if (WaveEngine* water = waveEngineOf(level))
        water->activateVisuals();
    cameras.setLevel(level);

    const std::optional<Vector2d> starts =
        getStartPlacement(levels, players.size(), settings.direct);
    const Vector2d oldCentre = getAverageElementPos(players.all());
    const double scale = levels.oldToCurrentLevelDistance(1);
    // In a leap in scale the new starts lie many screens of the old level apart. Players who see it first keep
    // the distance that they had, so that neither leaves his view.
    const bool isSeenLeap = levels.isLeapInScale() && !settings.direct;
    leapProgress = isSeenLeap ? 0 : 1;
    waysToStarts.assign(players.all().size(), {});
    oldZodiDeds.assign(players.all().begin(), players.all().end());
    transferredEatenEntities.clear();
    for (int i = 0; i < players.size(); ++i) {
        ElementEntity& old = *oldZodiDeds[i];
        const Creature creature = rebuildPlayer(old, levels, settings.direct);
        for (const Creature& prey : old.getEatingEntities()) {
            prey->setConvertOldToNewParticles(true);
            transferredEatenEntities.push_back(prey);
        }
        Vector2d position = levels.oldToCurrentLevelPoint(old.getPos());
        if (starts && !settings.position) {
            const Vector2d start = getPlayerStart(level, i, players.size())->getPos();
            // In a seen leap, players at 100 and 300 with a scale of 0.1 and starts at 400 and 600
            // land at 490 and 510, around the starts' centre of 500. Their ways of -90 and 90 are
            // left to growInLeap. Otherwise each stands on his start at once and his way is zero.
            position = isSeenLeap ? *starts + (old.getPos() - oldCentre) * scale : start;
            waysToStarts[i] = start - position;
        }
        creature->setPos(settings.position.value_or(position));
        players.setZodiDed(i, creature);
        addPlayer(creature, i, old, levels);
        copyLook(old, *creature);
    }

    // Creatures that move on keep following the paths and areas of the sub-level in which they started,
    // which may lie several moves back.
    for (int i = 0; i < levels.getCurrentLevelIndex(); ++i)
        convertPathsAndAreas(*levels.getLevel(i), levels);
    for (int layer = 0; layer < oldLevel.getElementEngine()->getNumLayers(); ++layer)
        transferLayer(layer, levels, settings.minTransferArea);

    // The cameras jump as far as the players have.
    if (starts)
        placeOldLevel(oldLevel, *starts - oldCentre * scale);
    // Must follow placeOldLevel, whose offset carries the cameras to the starts. The creatures and
    // paths above were converted before it, with the sub-level's own entry offset.
    cameras.convertOldToCurrentLevel(levels, settings.direct);
}

// Remembers one offset only, so begin puts back an earlier one first; otherwise that level would
// keep its shifted offset. The new offset makes the players' old centre land on that of the
// starts: centre 100, scale 0.1 and starts at 500 give 490, as 100 * 0.1 + 490 is 500.
void SubLevelMove::placeOldLevel(Level& level, const Vector2d& offset)
{
    displacedLevel = &level;
    entryOffset = level.getPosOnNextMulti();
    level.setPosOnNextMulti(offset);
}

void SubLevelMove::putBackEntryOffset()
{
    if (displacedLevel)
        displacedLevel->setPosOnNextMulti(entryOffset);
    displacedLevel = nullptr;
}

void SubLevelMove::updateOldGooUpdaters(const MultiLevel& levels, const Players& players)
{
    // Runs on each frame after the transition too; putBackEntryOffset does nothing once its
    // pointer is null.
    if (!levels.getTransitioningLevel()) {
        transferredEatenEntities.clear();
        putBackEntryOffset();
        return;
    }

    for (int i = 0; i < std::ssize(oldZodiDeds); ++i) {
        ElementEntity& old = *oldZodiDeds[i];
        old.setPos(levels.currentToOldLevelPoint(players[i]->getPos()));
        old.setAngle(players[i]->getAngle());
        old.setFlipY(players[i]->getFlipY());
        old.updateActiveVisualRep(0);
    }
    for (const Creature& prey : transferredEatenEntities)
        prey->update();
}

void SubLevelMove::growInLeap(const MultiLevel& levels, const Players& players,
                              PlayCameras& cameras)
{
    if (leapProgress == 1)
        return;
    // Runs at twice the pace of the transition: position 0.25 gives 0.5, and 0.5 ends the growth.
    // The cap makes the last value exactly 1, which the test above relies on.
    const double lastProgress =
        std::exchange(leapProgress, std::min(2 * levels.getTransitionPosition(), 1.0));
    const double scale = levels.oldToCurrentLevelDistance(1);

    for (int i = 0; i < std::ssize(oldZodiDeds); ++i) {
        const double before = oldZodiDeds[i]->getDisplayArea() * scale * scale;
        const double growth = players[i]->getActualArea() / before;
        // Grows by equal factors, not equal amounts: from 4 to 100 the growth is 25, and at half
        // the progress the area is 4 * 5 = 20.
        players[i]->setDisplayArea(before * std::pow(growth, leapProgress));

        // They have parted when the light is brightest. From then on their distance grows as they do.
        const auto shareOfWay = [growth](double progress) {
            // Widths go with the square root of the area, hence the halved exponent. With a growth
            // of 16 the share is 0 at progress 0, 0.5 at 0.5 and 1 at 1.
            return std::min(2 * progress, 1.0) * std::pow(growth, (progress - 1) / 2);
        };
        // Only the difference since the last call is added, so a player's own movement in the
        // meantime is kept.
        const Vector2d step =
            waysToStarts[i] * (shareOfWay(leapProgress) - shareOfWay(lastProgress));
        const Vector2d position = players[i]->getPos() + step;
        players[i]->setBodyTransform(position, players[i]->getBodyAngle());
        players[i]->setPos(position);
        cameras[i].setPos(cameras[i].getPos() + step); // a common one stays in the middle
    }
}

void SubLevelMove::clear()
{
    oldZodiDeds.clear();
    transferredEatenEntities.clear();
    displacedLevel = nullptr;
    leapProgress = 1;
}
