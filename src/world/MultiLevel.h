#pragma once

#include "core/math/Vector2d.h"

#include <memory>
#include <string>
#include <vector>

namespace BGUI {
class Window;
class XmlElement;
}
class Level;

// What the game plays as one level: a row of sub-levels that the player grows through, each with a
// scale of its own. For half a second after a move to the next one both are shown.
class MultiLevel {
public:
    enum VictoryType : int { size, specials }; // by the last trigger, or by special meals

    explicit MultiLevel(BGUI::Window* window); // of the element engines
    ~MultiLevel();
    MultiLevel(const MultiLevel&) = delete;
    MultiLevel& operator=(const MultiLevel&) = delete;

    void setEditing(bool on) { editing = on; } // before anything is loaded

    // Loads by name. Returns false if a file is missing or damaged, or there is no sub-level to play.
    // The editor accepts an empty row, and keeps a damaged sub-level in it without content.
    bool load(const std::string& name);
    bool loadCustomForCasual(const std::string& name) { return load(name); }
    [[nodiscard]] bool save(const std::string& name);
    bool readXML(const std::string& path);
    [[nodiscard]] bool writeXML(const std::string& path) const;
    void setFilename(const std::string& name) { filename = name; }
    const std::string& getFilename() const { return filename; }
    static std::string levelNameToMultiLevelPath(const std::string& name);
    static std::string getUseFilename(const std::string& name) { return name; }

    // The sub-levels. Look-ups return null for an unknown index or name.
    int getNumLevels() const { return static_cast<int>(levels.size()); }
    Level* getLevel(int i) const;
    Level* getLevelWithName(const std::string& name) const;
    int getLevelIndexWithName(const std::string& name) const; // or -1
    Level* getCurrentLevel() const { return getLevel(currentIndex); }
    int getCurrentLevelIndex() const { return currentIndex; } // -1 without levels
    Level* getLastLevel() const { return getCurrentLevel() ? getLevel(currentIndex - 1) : nullptr; }

    // Moving on.
    bool hasNextLevel() const { return currentIndex < getNumLevels() - 1; }
    void next(); // no effect on the last one
    void update();
    bool getTransitioningLevel() const { return transitioning; }
    double getTransitionPosition() const; // 0 to 1
    // Whether the players move on with many times the size that they had. They swell in a burst of light.
    bool isLeapInScale() const;
    void setFinishTransition();
    void setCurrentLevel(const std::string& name); // at once

    // Between the sub-level that play has left and the current one.
    BGUI::Vector2d oldToCurrentLevelPoint(const BGUI::Vector2d& point) const;
    BGUI::Vector2d currentToOldLevelPoint(const BGUI::Vector2d& point) const;
    BGUI::Vector2d oldToCurrentLevelVel(const BGUI::Vector2d& vel) const;
    double oldToCurrentLevelDistance(double distance) const;
    double currentToOldLevelDistance(double distance) const;

    // Between any two, by index.
    BGUI::Vector2d convertLevelPoint(BGUI::Vector2d point, int from, int to) const;
    double convertLevelDistMultiplier(int from, int to) const;
    double convertLevelDistance(double distance, int from, int to) const;
    double convertLevelArea(double area, int from, int to) const;

    // For the level editor.
    bool addLevel(const std::string& name); // always appends; false if loading failed
    std::unique_ptr<Level> removeLevel(int i);
    bool moveLevelUp(int i); // towards the front; false when it can't
    bool moveLevelDown(int i);
    void swapContents(int i, int j); // scale, position and triggers stay at their indices

    int getTimeLimit() const { return timeLimit; } // seconds, as the medal times
    int getGoldTime() const { return goldTime; }
    int getSilverTime() const { return silverTime; }
    int getBronzeTime() const { return bronzeTime; }
    int getVictoryType() const { return victoryType; }
    int getNumSpecialEntities() const { return numSpecialEntities; } // to be eaten
    const std::string& getSmallerFailureStringID() const { return smallerFailureStringID; }
    void setTimeLimit(int seconds) { timeLimit = seconds; }
    void setGoldTime(int seconds) { goldTime = seconds; }
    void setSilverTime(int seconds) { silverTime = seconds; }
    void setBronzeTime(int seconds) { bronzeTime = seconds; }
    void setVictoryType(int type) { victoryType = type; }
    void setNumSpecialEntities(int count) { numSpecialEntities = count; }
    void setSmallerFailureStringID(const std::string& id) { smallerFailureStringID = id; }
    static std::string victoryTypeIntToString(int type);
    static int victoryTypeStringToInt(const std::string& name);

    // Names of script functions, empty for none.
    const std::string& getTipScriptFunction() const { return tipScriptFunction; }
    const std::string& getComicStartFunction() const { return comicStartFunction; }
    const std::string& getComicEndFunction() const { return comicEndFunction; }
    const std::string& getMusicLevelFunction() const { return musicLevelFunction; }
    void setTipScriptFunction(const std::string& name) { tipScriptFunction = name; }
    void setComicStartFunction(const std::string& name) { comicStartFunction = name; }
    void setComicEndFunction(const std::string& name) { comicEndFunction = name; }
    void setMusicLevelFunction(const std::string& name) { musicLevelFunction = name; }

    std::vector<int> allowedSongs; // filled by the music function

private:
    bool loadLevel(const std::string& name);
    bool readLevel(const BGUI::XmlElement& element);
    template <class Self, class Attributes>
    static void describe(Self& self, const Attributes& attributes);

    BGUI::Window* window; // not owned
    bool editing = false;
    std::string filename;
    std::vector<std::unique_ptr<Level>> levels; // in the order of play

    int currentIndex = -1;
    bool transitioning = false;
    double transitionTime = 0; // seconds since play moved on

    int timeLimit = 100;
    int goldTime = 50;
    int silverTime = 60;
    int bronzeTime = 80;
    int victoryType = size;
    int numSpecialEntities = 1;
    std::string smallerFailureStringID;
    std::string tipScriptFunction;
    std::string comicStartFunction;
    std::string comicEndFunction;
    std::string musicLevelFunction = "levelmusic_default";
};
