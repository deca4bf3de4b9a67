#pragma once

#include "core/math/Colour.h"
#include "graphics/SpriteCamera.h"
#include "world/WorldBox.h"

#include <memory>
#include <string>
#include <vector>

namespace BGUI {
class XmlElement;
}
class DefinedAreaEngine;
class ElementEngine;
class ElementGooStart;
class LevelWater;
class PathEngine;

// A page of a comic: two files.
struct ComicFrame {
    std::string image;
    std::string textOverlay;
};

// One sub-level of a multi-level: a bounded piece of the sea with all that is in it. It is stored
// in two files, NAME.xml and NAME.bin.
class Level : public ViewedLevel {
public:
    Level();
    ~Level();
    Level(const Level&) = delete;
    Level& operator=(const Level&) = delete;

    // Set the element engine before loading. The level has water only if levelServices.createWater
    // is set.
    void setElementEngine(std::unique_ptr<ElementEngine> engine);
    ElementEngine* getElementEngine() const { return elementEngine.get(); }
    PathEngine* getPathEngine() const { return pathEngine.get(); }
    DefinedAreaEngine* getDefinedAreaEngine() const { return definedAreaEngine.get(); }
    LevelWater* getWaveEngine() const { return waveEngine.get(); }

    // The name has no folder and no extension. Returns false, and leaves the level empty, if one of
    // the files is missing or damaged.
    bool load(const std::string& name, bool editing);
    [[nodiscard]] bool save(const std::string& name);

    // False if loading failed or met names that the game doesn't know. Saving would then lose data.
    bool isComplete() const { return complete; }
    void setIncomplete() { complete = false; }

    const std::string& getFilename() const { return filename; }
    void setFilename(const std::string& name) { filename = name; }

    // One file each, by its path. The XML file comes first, because it says how many layers there are.
    bool readNewXML(const std::string& path);
    bool readBinary(const std::string& path);
    [[nodiscard]] bool writeNewXML(const std::string& path) const;
    [[nodiscard]] bool writeBinary(const std::string& path) const;

    // What the XML file says of the level as a whole.
    bool sideScroll = false; // seen from the side; seen from above, everything is under water
    double waterLevel = 0;   // world y of the surface
    WorldBox edges = {-2000, -2000, 2000, 2000};
    double growthRate = 0.1; // of the player's creature

    // The layer for what scripts create: the last one when the level has fewer.
    int getCharacterLayerNum() const; // clamped to the layers that exist
    int getStoredCharacterLayerNum() const { return characterLayerNum; }
    void setCharacterLayerNum(int layer) { characterLayerNum = layer; }

    // Each water pass is drawn over the layers up to this one.
    int getDrawFarBackWaterAfterLayer() const { return drawFarBackWaterAfterLayer; }
    int getDrawBackWaterAfterLayer() const { return drawBackWaterAfterLayer; }
    int getDrawFrontWaterAfterLayer() const { return drawFrontWaterAfterLayer; }
    void setDrawFarBackWaterAfterLayer(int layer) { drawFarBackWaterAfterLayer = layer; }
    void setDrawBackWaterAfterLayer(int layer) { drawBackWaterAfterLayer = layer; }
    void setDrawFrontWaterAfterLayer(int layer) { drawFrontWaterAfterLayer = layer; }

    void addGooStart(const std::shared_ptr<ElementGooStart>& start) { gooStarts.push_back(start); }
    const std::vector<std::shared_ptr<ElementGooStart>>& getGooStarts() const { return gooStarts; }

    // The level's place in its multi-level, read from the multi-level's file. The position is that
    // of its origin in the next sub-level.
    void setMeterPerPix(double metres); // ignores a value that is not a valid scale
    double getMeterPerPix() const { return meterPerPix; }
    void setPosOnNextMulti(const BGUI::Vector2d& pos) { posOnNextMulti = pos; }
    const BGUI::Vector2d& getPosOnNextMulti() const { return posOnNextMulti; }
    double triggerArea = 100000; // the size of the player that ends the level
    int triggerSpecial = -1;     // if 0 or more: the number of specials that ends it
    bool goToStart = false;      // players enter at the player starts, whatever their place before
    bool goToStartOnResume = false;
    void swapPlaceInMultiLevel(Level& other); // these values, and the editor's two opacities

    // For the play window.
    bool checkNothingSmaller = true; // the level is lost when nothing smaller is left to eat
    BGUI::Colour averageBackgroundColour;
    bool reallySlowUpdate = false;
    bool reallyReallySlowUpdate = false;
    double width = 0; // these two stay 0
    double height = 0;

    // For the level editor: its grid, and how much of this level it shows while it edits another.
    int getGridSizeX() const { return gridSizeX; }
    int getGridSizeY() const { return gridSizeY; }
    int getGridOffsetX() const { return gridOffsetX; }
    int getGridOffsetY() const { return gridOffsetY; }
    bool getShowGrid() const { return showGrid; }
    bool getSnapToGrid() const { return snapToGrid; }
    void setGridSizeX(int size) { gridSizeX = size; }
    void setGridSizeY(int size) { gridSizeY = size; }
    void setGridOffsetX(int offset) { gridOffsetX = offset; }
    void setGridOffsetY(int offset) { gridOffsetY = offset; }
    void setShowGrid(bool on) { showGrid = on; }
    void setSnapToGrid(bool on) { snapToGrid = on; }
    double editorOpacity = 0;
    double editorTransferOpacity = 0; // of what can move to the next level

    // Passes over all elements.
    void initPostLoadVars(bool editing);
    void initPostAddElement();
    void setNeededImages();
    void setNeededSounds();
    void initEntityVisualReps();

    void drawLevelEdge(const SpriteToScreen& mapping) const;

    // Fills what the screen's safe-area insets let the view show beyond the level's edges. During a
    // move between sub-levels, the level being left is handled in a second pass.
    void drawFillBlackOutsideLevelEdge(const SpriteCamera& camera, bool secondPass);

    double getHorizonY(const BGUI::Matrix2d& worldToScreen,
                       const TransferLevelInfo& transfer) const override;

    // The level's own comics. Only readEnd adds any; current level files have none.
    std::vector<ComicFrame> initialComicFrames;
    std::vector<ComicFrame> endComicFrames;
    bool hasInitialComic() const { return !initialComicFrames.empty(); }
    bool hasEndComic = false;
    bool creditsOnly = false;
    void readEnd(BGUI::XmlElement& element);

    static std::string getAreaDisplayType(const std::string& area); // empty when unknown

    // A level played against the clock may have attributes of its own, with "ta" behind the name. The
    // value stays as it was when there is neither.
    static std::string getTimeAttackName(const std::string& name) { return name + "ta"; }
    static void queryIntAttribute(bool timeAttack, const BGUI::XmlElement& element,
                                  const std::string& name, int& value);
    static void queryDoubleAttribute(bool timeAttack, const BGUI::XmlElement& element,
                                     const std::string& name, double& value);
    static void queryBoolAttribute(bool timeAttack, const BGUI::XmlElement& element,
                                   const std::string& name, bool& value);
    static void queryStringAttribute(bool timeAttack, const BGUI::XmlElement& element,
                                     const std::string& name, std::string& value);

private:
    void removeContent();
    template <class Self, class Attributes>
    static void describe(Self& self, const Attributes& attributes);

    std::string filename;
    bool complete = true;
    std::unique_ptr<PathEngine> pathEngine;
    std::unique_ptr<DefinedAreaEngine> definedAreaEngine;
    std::unique_ptr<LevelWater> waveEngine;
    std::vector<std::shared_ptr<ElementGooStart>> gooStarts;
    std::unique_ptr<ElementEngine> elementEngine;

    int characterLayerNum = 7;
    int drawFarBackWaterAfterLayer = 3;
    int drawBackWaterAfterLayer = 4;
    int drawFrontWaterAfterLayer = 7;

    double meterPerPix = 1;
    BGUI::Vector2d posOnNextMulti;
    bool blackFillDrawn = false;

    int gridSizeX = 40;
    int gridSizeY = 40;
    int gridOffsetX = 0;
    int gridOffsetY = 0;
    bool showGrid = false;
    bool snapToGrid = false;
};
