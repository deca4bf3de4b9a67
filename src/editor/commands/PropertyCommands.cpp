/*
 * Copies sets of values between plain structs and the objects that the editor has open.
 * CommandSetProperties uses read to remember the old values and write both to set the new ones and
 * to restore the old. A member therefore has to appear in both methods of its struct, or undo
 * would not bring it back.
 */
#include "editor/commands/PropertyCommands.h"

#include "editor/LevelEditor.h"
#include "world/Layer.h"
#include "world/Level.h"
#include "world/MultiLevel.h"

void LayerProperties::read(const LevelEditor& editor)
{
    const Layer* layer = editor.getLayer(layerIndex);
    // Without the layer, the values stay as they were. read reports nothing, so a caller learns of
    // the missing layer from write.
    if (!layer)
        return;
    name = layer->getName();
    sortedDraw = layer->getSortedDraw();
    drawAbove = layer->getDrawAbove();
    parallaxX = layer->getParallaxX();
    parallaxY = layer->getParallaxY();
    horizonLocked = layer->getHorizonLocked();
}

bool LayerProperties::write(LevelEditor& editor) const
{
    Layer* layer = editor.getLayer(layerIndex);
    if (!layer)
        return false;
    layer->setName(name);
    layer->setSortedDraw(sortedDraw);
    layer->setDrawAbove(drawAbove);
    layer->setParallax(parallaxX, parallaxY);
    layer->setHorizonLocked(horizonLocked);
    // Undo goes through write as well, so the list also follows when an old name comes back.
    editor.repopulateLayerListBox(layerIndex);
    return true;
}

void LevelProperties::read(const LevelEditor& editor)
{
    const Level* level = editor.getLevel();
    if (!level)
        return;
    sideScroll = level->sideScroll;
    waterLevel = level->waterLevel;
    edges = level->edges;
    growthRate = level->growthRate;
    // Takes the stored number, as this is what write hands to setCharacterLayerNum when a change
    // is undone.
    characterLayer = level->getStoredCharacterLayerNum();
    farBackWaterAfterLayer = level->getDrawFarBackWaterAfterLayer();
    backWaterAfterLayer = level->getDrawBackWaterAfterLayer();
    frontWaterAfterLayer = level->getDrawFrontWaterAfterLayer();
}

// Sets every member, changed or not, so values that are meant to stay must have come from read.
bool LevelProperties::write(LevelEditor& editor) const
{
    Level* level = editor.getLevel();
    // The test comes before the first assignment, so a failed write has changed nothing, as
    // Command requires.
    if (!level)
        return false;
    level->sideScroll = sideScroll;
    level->waterLevel = waterLevel;
    level->edges = edges;
    level->growthRate = growthRate;
    level->setCharacterLayerNum(characterLayer);
    level->setDrawFarBackWaterAfterLayer(farBackWaterAfterLayer);
    level->setDrawBackWaterAfterLayer(backWaterAfterLayer);
    level->setDrawFrontWaterAfterLayer(frontWaterAfterLayer);
    return true;
}

void MultiLevelProperties::read(const LevelEditor& editor)
{
    const MultiLevel* multiLevel = editor.getMultiLevel();
    // These values live in the MultiLevel, not in the Level that LevelProperties uses, so this
    // pointer needs a test of its own.
    if (!multiLevel)
        return;
    timeLimit = multiLevel->getTimeLimit();
    victoryType = multiLevel->getVictoryType();
    numSpecialEntities = multiLevel->getNumSpecialEntities();
    goldTime = multiLevel->getGoldTime();
    silverTime = multiLevel->getSilverTime();
    bronzeTime = multiLevel->getBronzeTime();
    smallerFailureStringID = multiLevel->getSmallerFailureStringID();
    tipScriptFunction = multiLevel->getTipScriptFunction();
    comicStartFunction = multiLevel->getComicStartFunction();
    comicEndFunction = multiLevel->getComicEndFunction();
    musicLevelFunction = multiLevel->getMusicLevelFunction();
}

bool MultiLevelProperties::write(LevelEditor& editor) const
{
    MultiLevel* multiLevel = editor.getMultiLevel();
    // Returning false here makes the command fail, and the history then drops it.
    if (!multiLevel)
        return false;
    multiLevel->setTimeLimit(timeLimit);
    multiLevel->setVictoryType(victoryType);
    multiLevel->setNumSpecialEntities(numSpecialEntities);
    multiLevel->setGoldTime(goldTime);
    multiLevel->setSilverTime(silverTime);
    multiLevel->setBronzeTime(bronzeTime);
    multiLevel->setSmallerFailureStringID(smallerFailureStringID);
    multiLevel->setTipScriptFunction(tipScriptFunction);
    multiLevel->setComicStartFunction(comicStartFunction);
    multiLevel->setComicEndFunction(comicEndFunction);
    multiLevel->setMusicLevelFunction(musicLevelFunction);
    return true;
}

void GridProperties::read(const LevelEditor& editor)
{
    // The editor itself holds the grid, so there is no pointer to test, and write has no failure
    // to report.
    grid = editor.getGrid();
}

bool GridProperties::write(LevelEditor& editor) const
{
    // Replaces the grid as a whole, so a caller that wants to change one part of it should start
    // from read.
    editor.setGrid(grid);
    return true;
}
