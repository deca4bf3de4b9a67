/*
 * Opens, switches, saves and closes what is being edited. Switching goes through
 * `setCurrentLevel`, which clears the history, the selection and the tools while the old level
 * still exists. Unsaved work shows in the history's flag, in `multiLevelChanged` and in
 * `editedSubLevels`; `noteChanges` carries the first into the other two and has to run before the
 * history is cleared. Saving runs from a name check through a possible question to the write, and
 * `finishSaving` starts the follow-up action only after success.
 */
#include "editor/LevelEditor.h"

#include "core/files/XmlDocument.h"
#include "editor/LevelEditorDialogs.h"
#include "editor/commands/PriorityCommands.h"
#include "editor/tools/Tool.h"
#include "effects/water/WaveEngine.h"
#include "gui/Manager.h"
#include "host/Files.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/MultiLevel.h"

namespace {

std::string quote(const std::string& name)
{
    return '"' + name + '"';
}

std::string incompleteText(const std::string& name)
{
    return quote(name) + " did not load completely.";
}

// These two return a question for the user, or nothing if the file may be written.
std::string objectionToReplacing(const std::string& folder, const std::string& name)
{
    return levelFiles::exists(folder, name) ? quote(name) + " already exists. Replace it?" : "";
}

std::string objectionToWritingBack(const std::string& name, bool isComplete)
{
    return isComplete ? ""
                      : incompleteText(name) + " Saving may lose what is missing. Save anyway?";
}

// Has to run on each level that is opened, sub-levels included, before it becomes the current one.
// A level may lack a wave engine, hence the test.
void prepareForEditing(Level& level)
{
    const ElementEngine& engine = *level.getElementEngine();
    for (int i = 0; i < engine.getNumLayers(); ++i)
        separatePriorities(*engine.getLayer(i));
    if (WaveEngine* waves = waveEngineOf(level))
        waves->activateVisuals();
}

std::unique_ptr<MultiLevel> makeMultiLevel(BGUI::Window* editor)
{
    auto multiLevel = std::make_unique<MultiLevel>(editor);
    multiLevel->setEditing(true);
    return multiLevel;
}

}

std::string LevelEditor::getCurrentFilename() const
{
    return level ? level->getFilename() : "";
}

std::string LevelEditor::getCurrentMultiLevelFilename() const
{
    return multiLevel ? multiLevel->getFilename() : "";
}

bool LevelEditor::isAcceptedName(const std::string& name)
{
    const bool isPlain = levelFiles::isPlainName(name);
    if (!isPlain)
        confirmWindow.tell(quote(name) + " is not a plain file name.");
    return isPlain;
}

bool LevelEditor::isExistingFile(const std::string& folder, const std::string& name)
{
    // Checked first, so that a name that is refused never reaches the file lookup and the user
    // gets one message instead of two.
    if (!isAcceptedName(name))
        return false;
    const bool exists = levelFiles::exists(folder, name);
    if (!exists)
        confirmWindow.tell("There is no level " + quote(name) + ".");
    return exists;
}

// ---- The current level

// Everything that refers to the old level lets go of it here.
void LevelEditor::setCurrentLevel(Level* newLevel)
{
    // Reads the history's flag and the old `level`, so it must come before the history is cleared
    // and the pointer changes.
    noteChanges();
    commandHistory.clear();
    selection.clear();
    for (const std::unique_ptr<Tool>& tool : tools)
        tool->newLevelLoaded();
    // `level` is still the old one here, so the camera position is stored under the old file name.
    // The new level's position is recalled at the end.
    memory.remember(getCurrentFilename(), editorCamera.getPos());

    level = newLevel;
    editorCamera.setLevel(level);
    // Runs without a level too, so that the list is also rebuilt when the last level closes.
    repopulateLayerListBox(getSelectedLayer());
    if (!level)
        return;

    // The editor works on its own copy of the grid settings. `writeLevel` puts them back into the
    // level.
    setGrid({{level->getGridSizeX(), level->getGridOffsetX()},
             {level->getGridSizeY(), level->getGridOffsetY()},
             level->getShowGrid(),
             level->getSnapToGrid()});
    if (const auto pos = memory.recall(level->getFilename()))
        editorCamera.setPos(*pos);
}

// The history's flag ends with each change of the sub-level, so the multi-level keeps its own.
void LevelEditor::noteChanges()
{
    // A single level needs no note, because its history lasts until it is closed. The history's
    // flag is left as it is, so calling this repeatedly gives the same result.
    if (!multiLevel || !commandHistory.getChangesMade())
        return;
    multiLevelChanged = true;
    if (level)
        editedSubLevels[level] = true;
}

void LevelEditor::setCurrentLevelIndex(int index)
{
    // Must precede `bringEditedCopyTo`, which finds the edited copy through `editedSubLevels` and
    // would miss edits that are not yet noted.
    noteChanges();
    currentLevelIndex = multiLevel && multiLevel->getLevel(index) ? index : -1;
    if (currentLevelIndex >= 0)
        bringEditedCopyTo(index);
    setCurrentLevel(currentLevelIndex >= 0 ? multiLevel->getLevel(index) : nullptr);
}

// A level that is used twice is in memory twice. All edits go into one of the copies, which moves to
// whichever place is being edited.
void LevelEditor::bringEditedCopyTo(int index)
{
    // Example: places 0 and 2 use the same file and the copy at 0 was edited. Going to 2 matches
    // at i = 0 and swaps the two, so the edits appear at 2. If no copy was edited, nothing moves.
    // The first match ends the search, since one copy holds all the edits.
    for (int i = 0; i < multiLevel->getNumLevels(); ++i) {
        const Level* copy = multiLevel->getLevel(i);
        if (editedSubLevels.contains(copy) &&
            copy->getFilename() == multiLevel->getLevel(index)->getFilename())
            return multiLevel->swapContents(i, index);
    }
}

void LevelEditor::addSubLevel(const std::string& name)
{
    if (!isExistingFile(levelFiles::levelFolder(), name))
        return;

    multiLevel->addLevel(name);
    multiLevelChanged = true;
    Level& added = *multiLevel->getLevel(multiLevel->getNumLevels() - 1);
    prepareForEditing(added);
    // The first sub-level becomes the current one at once. Later ones are appended without
    // changing what is being edited.
    if (multiLevel->getNumLevels() == 1)
        setCurrentLevelIndex(0);
    if (!added.isComplete())
        confirmWindow.tell(incompleteText(name));
}

void LevelEditor::removeSubLevel(int index)
{
    if (!multiLevel->getLevel(index))
        return;

    // Lets go of the current level before places are swapped and one is destroyed, and notes its
    // edits so that the loop below can find them.
    setCurrentLevelIndex(-1);
    const std::string name = multiLevel->getLevel(index)->getFilename();
    // Rescues the edits if another place uses the same file. Example: 0 and 1 share a file and 0
    // was edited; removing 0 first swaps them, so the unedited copy is the one that goes.
    for (int i = 0; i < multiLevel->getNumLevels(); ++i)
        if (i != index && multiLevel->getLevel(i)->getFilename() == name)
            bringEditedCopyTo(i);

    // A key left behind would be the address of a destroyed level, and a level created there later
    // would count as edited.
    editedSubLevels.erase(multiLevel->removeLevel(index).get());
    multiLevelChanged = true;
    // The next level moves into the gap. Removing index 2 of three gives min(2, 1) = 1, the new
    // last one; removing the only level gives min(0, -1) = -1, which means none.
    setCurrentLevelIndex(std::min(index, multiLevel->getNumLevels() - 1));
}

// Another place that uses the same level keeps its edits.
bool LevelEditor::wouldLoseEdits(int removedIndex)
{
    // The current level's latest edits may exist only in the history's flag so far.
    noteChanges();
    const Level* removed = multiLevel->getLevel(removedIndex);
    int places = 0;
    for (int i = 0; i < multiLevel->getNumLevels(); ++i)
        places += multiLevel->getLevel(i)->getFilename() == removed->getFilename();
    const auto edited = editedSubLevels.find(removed);
    // An entry that holds false belongs to a level whose edits have been saved, so removing it
    // loses nothing.
    return places == 1 && edited != editedSubLevels.end() && edited->second;
}

// ---- New and load

void LevelEditor::clearOldLevelOrMultiLevel()
{
    // Comes first because `level` and the commands refer to the objects destroyed below. It can
    // also set `multiLevelChanged` through `noteChanges`, so the flags are reset only afterwards.
    setCurrentLevelIndex(-1);
    singleLevel.reset();
    multiLevel.reset();
    editedSubLevels.clear();
    multiLevelChanged = false;
    multiLevelFileDamaged = false;
}

void LevelEditor::newLevel()
{
    openSingleLevel(levelFiles::makeEmpty());
}

void LevelEditor::loadLevel(const std::string& name)
{
    if (!isAcceptedName(name))
        return;
    openSingleLevel(levelFiles::load(name));
    // An incomplete level is opened all the same. The user is told now and asked again before it
    // is written back to its file.
    if (!level->isComplete())
        confirmWindow.tell(incompleteText(name));
}

void LevelEditor::openSingleLevel(std::unique_ptr<Level> opened)
{
    clearOldLevelOrMultiLevel();
    singleLevel = std::move(opened);
    prepareForEditing(*singleLevel);
    setCurrentLevel(singleLevel.get());
}

void LevelEditor::newMultiLevel()
{
    clearOldLevelOrMultiLevel();
    multiLevel = makeMultiLevel(this);
}

void LevelEditor::loadMultiLevel(const std::string& name)
{
    if (!isAcceptedName(name))
        return;

    // Loaded into a local object, so that a refused sub-level name leaves the open level and its
    // unsaved changes as they were.
    std::unique_ptr<MultiLevel> loaded = makeMultiLevel(this);
    bool isComplete = loaded->load(name);
    for (int i = 0; i < loaded->getNumLevels(); ++i) {
        Level& subLevel = *loaded->getLevel(i);
        if (!isAcceptedName(subLevel.getFilename()))
            return;
        isComplete &= subLevel.isComplete();
        prepareForEditing(subLevel);
    }

    clearOldLevelOrMultiLevel();
    multiLevel = std::move(loaded);
    // True only if the multi-level's own file exists but can't be read as XML. A missing file or
    // an incomplete sub-level doesn't count; the latter gets its own question on saving.
    multiLevelFileDamaged =
        !isComplete && levelFiles::exists(levelFiles::multiLevelFolder(), name) &&
        !BGUI::XmlDocument().loadFile(MultiLevel::levelNameToMultiLevelPath(name));
    setCurrentLevelIndex(0);
    if (!isComplete)
        confirmWindow.tell(incompleteText(name));
}

// ---- Saving

void LevelEditor::save(const Action& then)
{
    if (multiLevel)
        saveCurrentMultiLevel({}, then);
    else
        saveCurrentLevel({}, then);
}

void LevelEditor::saveLevelAs(const Action& then)
{
    // The chosen name goes back through `saveCurrentLevel`, so it is checked like any other, and a
    // file that it would replace is asked about.
    dialogs->saveLevel.ask(getCurrentFilename(),
                           [this, then](const std::string& name) { saveCurrentLevel(name, then); });
}

void LevelEditor::saveMultiLevelAs(const Action& then)
{
    dialogs->saveMultiLevel.ask(
        getCurrentMultiLevelFilename(),
        [this, then](const std::string& name) { saveCurrentMultiLevel(name, then); });
}

void LevelEditor::saveCurrentLevel(const std::string& newName, const Action& then)
{
    if (!level)
        return;
    const std::string name = newName.empty() ? level->getFilename() : newName;
    if (name.empty())
        return saveLevelAs(then);
    if (!isAcceptedName(name))
        return;

    // Writing back to the level's own file needs a question only if it loaded incompletely,
    // writing to another name only if that file exists.
    confirmWrite(name == level->getFilename()
                     ? objectionToWritingBack(name, level->isComplete())
                     : objectionToReplacing(levelFiles::levelFolder(), name),
                 [this, name, then] { writeLevel(name, then); });
}

void LevelEditor::saveCurrentMultiLevel(const std::string& newName, const Action& then)
{
    if (!multiLevel)
        return;
    const std::string name = newName.empty() ? multiLevel->getFilename() : newName;
    if (name.empty())
        return saveMultiLevelAs(then);
    if (!isAcceptedName(name))
        return;

    // `getSubLevelsToWrite` prefers edited copies, so the current level has to be noted as edited
    // before it is called.
    noteChanges();
    // The questions are wrapped around the write from the inside out. If sub-levels A and B are
    // incomplete, in this order, the user is asked about the multi-level's file if need be, then
    // about B, then about A. The files are written only at the end of this chain.
    Action write = [this, name, then] { writeMultiLevel(name, then); };
    for (const Level* subLevel : getSubLevelsToWrite())
        if (!subLevel->isComplete())
            write = [this, write,
                     question = objectionToWritingBack(subLevel->getFilename(), false)] {
                confirmWrite(question, write);
            };

    confirmWrite(name == multiLevel->getFilename()
                     ? objectionToWritingBack(name, !multiLevelFileDamaged)
                     : objectionToReplacing(levelFiles::multiLevelFolder(), name),
                 write);
}

void LevelEditor::confirmWrite(const std::string& objection, const Action& write)
{
    if (objection.empty())
        write();
    else
        confirmWindow.ask(objection, write);
}

// Each file once, from the edited copy. An incomplete level that nobody has edited is left alone.
std::vector<Level*> LevelEditor::getSubLevelsToWrite() const
{
    // Assignment lets an edited copy replace an unedited one found earlier, while `emplace` leaves
    // an existing entry alone. So the edited copy wins in whichever order the places come.
    std::map<std::string, Level*> byName;
    for (int i = 0; i < multiLevel->getNumLevels(); ++i) {
        Level* subLevel = multiLevel->getLevel(i);
        if (editedSubLevels.contains(subLevel))
            byName[subLevel->getFilename()] = subLevel;
        else if (subLevel->isComplete())
            byName.emplace(subLevel->getFilename(), subLevel);
    }

    std::vector<Level*> levels;
    for (const auto& [name, subLevel] : byName)
        levels.push_back(subLevel);
    return levels;
}

void LevelEditor::writeLevel(const std::string& name, const Action& then)
{
    level->setGridSizeX(grid.x.size);
    level->setGridSizeY(grid.y.size);
    level->setGridOffsetX(grid.x.offset);
    level->setGridOffsetY(grid.y.offset);
    level->setShowGrid(grid.show);
    level->setSnapToGrid(grid.snap);

    // `finishSaving` resets the history's flag, so a change is noted first. The multi-level thus
    // still counts as changed after only its sub-level was saved.
    noteChanges();
    const bool isSaved = level->save(name);
    // The entry stays, with false, because this copy is still the one with the latest contents if
    // the file is used twice.
    if (isSaved && multiLevel)
        editedSubLevels[level] = false;
    finishSaving(isSaved, name, then);
}

void LevelEditor::writeMultiLevel(const std::string& name, const Action& then)
{
    const std::string nameBefore = multiLevel->getFilename();
    // Created before the first save and committed after the last. Once a save fails, the remaining
    // ones and the commit are skipped.
    host::files::JointWrite files; // the sub-levels must fit each other
    bool isSaved = multiLevel->save(name);
    for (Level* subLevel : getSubLevelsToWrite())
        isSaved = isSaved && subLevel->save(subLevel->getFilename());
    isSaved = isSaved && files.commit();

    if (!isSaved)
        multiLevel->setFilename(nameBefore);
    // After a good save each entry turns to false but remains, as the mark of the edited copy.
    // After a failure the values stay as they were.
    for (auto& [subLevel, isUnsaved] : editedSubLevels)
        isUnsaved &= !isSaved;
    // A failure sets this even if nothing was unsaved before, so the user is asked before leaving.
    multiLevelChanged = !isSaved;
    multiLevelFileDamaged &= !isSaved;
    finishSaving(isSaved, name, then);
}

void LevelEditor::finishSaving(bool isSaved, const std::string& name, const Action& then)
{
    if (!isSaved)
        return confirmWindow.tell(quote(name) + " could not be saved.");
    // Reset before `then` runs, because that action may look for unsaved changes. `goToMainMenu`
    // would take them as given up and reload the level.
    commandHistory.resetChangesMade();
    if (then)
        then();
}

// ---- Leaving

bool LevelEditor::needClosingSaveWindow() const
{
    // The history's flag covers edits that `noteChanges` has not carried over yet.
    return multiLevelChanged || ((level || multiLevel) && commandHistory.getChangesMade());
}

// Runs an action that drops the open level, once its changes are saved or given up.
void LevelEditor::afterSaving(const Action& action)
{
    if (!needClosingSaveWindow())
        return action();

    // The user can save first or go on without saving. On the first way the action is passed along
    // as `then`, so a failed save leaves the level open.
    dialogs->closingLevelSave.ask(
        "If you don't save " + describeOpenLevel() + " then changes will be lost.",
        [this, action] { save(action); }, action);
}

std::string LevelEditor::describeOpenLevel() const
{
    const std::string name = multiLevel ? getCurrentMultiLevelFilename() : getCurrentFilename();
    if (name.empty())
        return multiLevel ? "the new MultiLevel" : "the new level";
    return (multiLevel ? "MultiLevel " : "") + quote(name);
}

void LevelEditor::goToMainMenu()
{
    // Written before `returnToSaved`, which may destroy the multi-level. An empty optional says
    // that no multi-level was open.
    EditingMemory::writeLastLevel(multiLevel ? std::optional(multiLevel->getFilename())
                                             : std::nullopt);
    if (needClosingSaveWindow()) // the user has just given the changes up
        returnToSaved();
    showMainMenu();
}

void LevelEditor::returnToSaved()
{
    const std::string name = multiLevel ? getCurrentMultiLevelFilename() : getCurrentFilename();
    // Without a name there is no file to go back to, so the level is just closed.
    if (name.empty())
        clearOldLevelOrMultiLevel();
    else if (multiLevel)
        loadMultiLevel(name);
    else
        loadLevel(name);
}

bool LevelEditor::askBeforeClosing()
{
    if (!needClosingSaveWindow())
        return false;
    // The exit is left to this action, which runs after the save or once the changes are given up.
    // The result true tells the caller that a question is open.
    afterSaving([] { BGUI::Manager::instance().exit(); });
    return true;
}
