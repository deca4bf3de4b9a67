/*
 * Holds the chain of sub-levels that play moves through, loads and saves the file that lists them,
 * and converts points, distances and areas between their coordinates. Each sub-level knows its
 * scale and where its origin lies in the next one, so points are converted one step at a time.
 * next starts a timed move from the current sub-level to the one after it, and update has to be
 * called for that move to end. The methods with "old" in their names refer to the sub-level just
 * before the current one. The rest rearranges the list for editing.
 */
#include "world/MultiLevel.h"

#include "core/files/FileAttributes.h"
#include "core/files/Pathnames.h"
#include "core/files/XmlDocument.h"
#include "core/time/Timer.h"
#include "host/Log.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/LevelServices.h"
#include "world/LevelWater.h"
#include "world/PlaySession.h"

#include <algorithm>
#include <cmath>

using BGUI::Vector2d;

namespace {

constexpr double transitionDuration = 0.5; // seconds

// A sub-level's entry in the multi-level's file. The scale is stored as mantissa and exponent.
struct Entry {
    std::string name;
    double mantissa = 1;
    int exponent = 0;
    Vector2d pos;
    double triggerArea = 100000;
    int triggerSpecial = -1;
    bool goToStart = false;
    bool goToStartOnResume = false;

    template <class Self, class Attributes>
    static void describe(Self& self, const Attributes& attributes)
    {
        // Both readLevel and writeXML use this list, so an entry is read back under the names it
        // was written with.
        attributes.value("name", self.name);
        attributes.value("mantissa", self.mantissa);
        attributes.value("exponent", self.exponent);
        attributes.value("posx", self.pos.x);
        attributes.value("posy", self.pos.y);
        attributes.wholeNumber("triggerarea", self.triggerArea);
        attributes.value("triggerspecial", self.triggerSpecial);
        attributes.value("gootostart", self.goToStart);
        attributes.value("gootostartresume", self.goToStartOnResume);
    }

    void setScale(double metres)
    {
        // Brings the mantissa into the range 0.1 to 10: 250 becomes 2.5 with exponent 2, and 0.004
        // becomes 0.4 with exponent -2. The scale must be positive and finite, as
        // Level::setMeterPerPix ensures, because on zero or infinity one of the loops would not
        // end. The exponent is counted on from its present value, so the entry must be a fresh
        // one.
        mantissa = metres;
        for (; mantissa > 10; ++exponent)
            mantissa /= 10;
        for (; mantissa < 0.1; --exponent)
            mantissa *= 10;
    }
    // The clamp keeps the power of ten finite and above zero, whatever exponent a file holds.
    double getScale() const { return mantissa * std::pow(10, std::clamp(exponent, -300, 300)); }
};

}

MultiLevel::MultiLevel(BGUI::Window* window) : window(window) {}

MultiLevel::~MultiLevel() = default;

std::string MultiLevel::levelNameToMultiLevelPath(const std::string& name)
{
    return BGUI::Pathnames::instance().getLevels() + "multilevels/" + name + ".xml";
}

bool MultiLevel::load(const std::string& name)
{
    const bool isWhole = readXML(levelNameToMultiLevelPath(name));
    // The name is taken over even when loading fails, while save takes it over only on success.
    filename = name;
    return isWhole;
}

bool MultiLevel::save(const std::string& name)
{
    if (!writeXML(levelNameToMultiLevelPath(name)))
        return false;
    filename = name;
    return true;
}

template <class Self, class Attributes>
void MultiLevel::describe(Self& self, const Attributes& attributes)
{
    attributes.value("timelimit", self.timeLimit);
    attributes.value("victorytype", self.victoryType);
    attributes.value("numspecialentities", self.numSpecialEntities);
    attributes.value("goldtime", self.goldTime);
    attributes.value("silvertime", self.silverTime);
    attributes.value("bronzetime", self.bronzeTime);
    attributes.value("smallfailstring", self.smallerFailureStringID);
    attributes.value("tipscriptfunction", self.tipScriptFunction);
    attributes.value("comicstartfunction", self.comicStartFunction);
    attributes.value("comicendfunction", self.comicEndFunction);
    attributes.value("levelmusicscript", self.musicLevelFunction);
}

bool MultiLevel::readXML(const std::string& path)
{
    BGUI::XmlDocument document;
    bool isWhole = document.loadFile(path);
    BGUI::XmlElement root = document.getRoot();
    describe(*this, BGUI::AttributeReader(root));
    // readLevel stands before the && so that the remaining sub-levels are still loaded after one
    // has failed.
    while (const BGUI::XmlElement child = root.iterateChildren("level"))
        isWhole = readLevel(child) && isWhole;
    // An empty list is accepted in the editor, where sub-levels can still be added, but there
    // would be nothing to play.
    if (levels.empty() && !editing)
        isWhole = false;

    if (!isWhole) {
        host::log(host::LogPriority::warning, "level", path + " is missing or damaged");
        // Play gets all sub-levels or none. The editor keeps those that were read, including the
        // ones left empty by a failed load.
        if (!editing)
            levels.clear();
    }
    // -1 stands for no current sub-level; getLevel answers it with null.
    currentIndex = levels.empty() ? -1 : 0;
    return isWhole;
}

bool MultiLevel::readLevel(const BGUI::XmlElement& element)
{
    Entry entry;
    Entry::describe(entry, BGUI::AttributeReader(element));

    const bool isWhole = loadLevel(entry.name);
    // Valid even after a failure, because loadLevel appends the level in either case. The entry's
    // place is thus kept for a level whose own files are damaged.
    Level& level = *levels.back();
    // A scale that the level rejects leaves its default of 1.
    level.setMeterPerPix(entry.getScale());
    level.setPosOnNextMulti(entry.pos);
    level.triggerArea = entry.triggerArea;
    level.triggerSpecial = entry.triggerSpecial;
    level.goToStart = entry.goToStart;
    level.goToStartOnResume = entry.goToStartOnResume;
    if (const PlaySession* const play = levelServices.play) {
        level.averageBackgroundColour = play->getLevelAverageBackgroundColour(entry.name);
        level.reallySlowUpdate = play->isReallySlowUpdateLevel(entry.name);
        level.reallyReallySlowUpdate = play->isReallyReallySlowUpdateLevel(entry.name);
    }
    return isWhole;
}

// Always appends the level; returns false if loading failed.
bool MultiLevel::loadLevel(const std::string& name)
{
    auto level = std::make_unique<Level>();
    auto engine = std::make_unique<ElementEngine>(window);
    // The engine must know whether it is being edited, and the level must have its engine, before
    // load reads any layers.
    engine->setEditing(editing);
    level->setElementEngine(std::move(engine));
    levels.push_back(std::move(level));
    return levels.back()->load(name, editing);
}

bool MultiLevel::addLevel(const std::string& name)
{
    const bool isWhole = loadLevel(name);
    // A sub-level added this way has no entry in a file to take its scale from, so it starts at
    // 100.
    levels.back()->setMeterPerPix(100);
    return isWhole;
}

bool MultiLevel::writeXML(const std::string& path) const
{
    BGUI::XmlElement root("multilevel");
    describe(*this, BGUI::AttributeWriter(root));
    for (const std::unique_ptr<Level>& level : levels) {
        // Only the sub-level's name and place are written here. Its content is stored by
        // Level::save.
        Entry entry = {.name = level->getFilename(),
                       .pos = level->getPosOnNextMulti(),
                       .triggerArea = level->triggerArea,
                       .triggerSpecial = level->triggerSpecial,
                       .goToStart = level->goToStart,
                       .goToStartOnResume = level->goToStartOnResume};
        entry.setScale(level->getMeterPerPix());
        BGUI::XmlElement child("level");
        Entry::describe(entry, BGUI::AttributeWriter(child));
        root.insertEndChild(child);
    }
    BGUI::XmlDocument document;
    document.setRoot(root);
    return document.saveFile(path);
}

Level* MultiLevel::getLevel(int i) const
{
    // The bounds check that other methods lean on: they pass indices such as -1 or one past the
    // end and test for null.
    return i >= 0 && i < getNumLevels() ? levels[i].get() : nullptr;
}

int MultiLevel::getLevelIndexWithName(const std::string& name) const
{
    // If a sub-level occurs twice, the first one is found.
    const auto found = std::find_if(levels.begin(), levels.end(), [&](const auto& level) {
        return level->getFilename() == name;
    });
    return found != levels.end() ? static_cast<int>(found - levels.begin()) : -1;
}

Level* MultiLevel::getLevelWithName(const std::string& name) const
{
    return getLevel(getLevelIndexWithName(name));
}

void MultiLevel::next()
{
    if (!hasNextLevel())
        return;
    // This must come before the index goes up. setFinishTransition shuts down the water of all
    // sub-levels below the current one, and the one being left now is still needed during the
    // move.
    setFinishTransition(); // ends the previous move, if that is still running
    ++currentIndex;
    transitioning = true;
    transitionTime = 0;
}

void MultiLevel::update()
{
    if (!transitioning)
        return;
    transitionTime += BGUI::Timer::dt;
    if (transitionTime > transitionDuration)
        setFinishTransition();
}

double MultiLevel::getTransitionPosition() const
{
    // 0.2 seconds into the move gives 0.4.
    return std::clamp(transitionTime / transitionDuration, 0.0, 1.0);
}

bool MultiLevel::isLeapInScale() const
{
    constexpr double smallestUsualScale = 0.1;
    // True when the new sub-level's scale is more than ten times the old one's: from 1 to 100 the
    // distance is 0.01, from 20 to 100 it is 0.2. On the first sub-level there is no old one, the
    // distance stays 1 and the answer is false.
    return oldToCurrentLevelDistance(1) < smallestUsualScale;
}

// The water of the sub-levels that play has left releases its particle engines.
void MultiLevel::setFinishTransition()
{
    transitioning = false;
    // Goes over all earlier sub-levels each time, not just the last one left. Repeating the call
    // on their water is allowed.
    for (int i = 0; i < currentIndex && i < getNumLevels(); ++i)
        if (LevelWater* const water = levels[i]->getWaveEngine())
            water->deactivateVisuals();
}

void MultiLevel::setCurrentLevel(const std::string& name)
{
    const int index = getLevelIndexWithName(name);
    if (index < 0)
        return;
    // Jumps there without a move. An unknown name changes nothing.
    currentIndex = index;
    setFinishTransition();
}

Vector2d MultiLevel::oldToCurrentLevelPoint(const Vector2d& point) const
{
    return convertLevelPoint(point, currentIndex - 1, currentIndex);
}

Vector2d MultiLevel::currentToOldLevelPoint(const Vector2d& point) const
{
    return convertLevelPoint(point, currentIndex, currentIndex - 1);
}

Vector2d MultiLevel::oldToCurrentLevelVel(const Vector2d& vel) const
{
    // A velocity is only scaled. The offset between the origins shifts positions, not speeds.
    return vel * oldToCurrentLevelDistance(1);
}

double MultiLevel::oldToCurrentLevelDistance(double distance) const
{
    return convertLevelDistance(distance, currentIndex - 1, currentIndex);
}

double MultiLevel::currentToOldLevelDistance(double distance) const
{
    return convertLevelDistance(distance, currentIndex, currentIndex - 1);
}

// Step by step, because each level only knows where it lies in the next one.
Vector2d MultiLevel::convertLevelPoint(Vector2d point, int from, int to) const
{
    const int last = getNumLevels() - 1;
    // On the first sub-level the old index is -1 and becomes 0, so both ends are equal and the
    // point comes back unchanged. The inner max keeps the clamp's bounds in order when there are
    // no levels.
    from = std::clamp(from, 0, std::max(last, 0));
    to = std::clamp(to, 0, std::max(last, 0));
    // The offset is in the next level's units, so scaling comes first. From scale 1 to scale 10
    // with an offset of 50, x = 200 becomes 200 * 0.1 + 50 = 70.
    for (int i = from; i < to; ++i)
        point = point * convertLevelDistMultiplier(i, i + 1) + levels[i]->getPosOnNextMulti();
    // Undoes the forward step in reverse order: (70 - 50) * 10 gives 200 again.
    for (int i = from; i > to; --i)
        point = (point - levels[i - 1]->getPosOnNextMulti()) * convertLevelDistMultiplier(i, i - 1);
    return point;
}

double MultiLevel::convertLevelDistMultiplier(int from, int to) const
{
    const Level* const first = getLevel(from);
    const Level* const second = getLevel(to);
    // The same stretch in metres spans fewer units where a unit is larger. If either level does
    // not exist, the factor 1 leaves values unchanged.
    return first && second ? first->getMeterPerPix() / second->getMeterPerPix() : 1;
}

double MultiLevel::convertLevelDistance(double distance, int from, int to) const
{
    return distance * convertLevelDistMultiplier(from, to);
}

double MultiLevel::convertLevelArea(double area, int from, int to) const
{
    const double factor = convertLevelDistMultiplier(from, to);
    // Areas grow with the square of the scale: at a factor of 0.1 an area of 500 becomes 5.
    return area * factor * factor;
}

std::unique_ptr<Level> MultiLevel::removeLevel(int i)
{
    if (!getLevel(i))
        return nullptr;
    // Ownership passes to the caller, and the sub-levels behind it move down by one index.
    std::unique_ptr<Level> level = std::move(levels[i]);
    levels.erase(levels.begin() + i);
    return level;
}

bool MultiLevel::moveLevelUp(int i)
{
    if (!getLevel(i) || !getLevel(i - 1))
        return false;
    // Scale, position and triggers travel with the level, unlike in swapContents.
    std::swap(levels[i], levels[i - 1]);
    return true;
}

bool MultiLevel::moveLevelDown(int i)
{
    // Moving one down is the same swap as moving its successor up. For the last sub-level the
    // successor doesn't exist, so the result is false.
    return moveLevelUp(i + 1);
}

void MultiLevel::swapContents(int i, int j)
{
    if (!getLevel(i) || !getLevel(j))
        return;
    std::swap(levels[i], levels[j]);
    // The pointers have changed slots and taken scale, position and triggers along. Swapping those
    // values back leaves each slot with its old place and only the content exchanged.
    levels[i]->swapPlaceInMultiLevel(*levels[j]);
}

std::string MultiLevel::victoryTypeIntToString(int type)
{
    switch (type) {
    case size:
        return "size";
    case specials:
        return "specials";
    default:
        return "none";
    }
}

int MultiLevel::victoryTypeStringToInt(const std::string& name)
{
    // Any name other than "specials", even an empty one, counts as size.
    return name == "specials" ? specials : size;
}
