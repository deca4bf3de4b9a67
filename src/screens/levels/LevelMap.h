#pragma once

#include "core/math/Colour.h"
#include "core/math/Path.h"
#include "effects/water/TriangleStrip.h"
#include "gui/buttons/GraphicButton.h"
#include "gui/widgets/CellImage.h"
#include "gui/widgets/ChunkedImageWindow.h"
#include "screens/levels/LevelButton.h"

#include <array>
#include <memory>
#include <vector>

namespace BGUI {
class TouchScrollArea;
}

// One page of the level map: its picture, its path and a button for each level, with the progress that
// the active profile had when the page was built. The page fills the screen that it is added to, and
// scrolls sideways on a phone. The buttons take input as children of the page, but `draw` draws them,
// above the path.
class LevelMap {
public:
    // What pulses on the map.
    struct Highlight {
        int level = -1; // index of a level button; -1 for none
        bool isOnBonusButton = false;
        bool isUnderPanel = false; // the level start panel is open
        double flash = 0;          // 0 to 1
    };

    LevelMap(BGUI::Window& screen, BGUI::Listener& listener, int numPlayers, bool isBonusPage);
    ~LevelMap();

    const std::vector<LevelButton>& getLevels() const { return levels; }
    const LevelButton* findLevel(const std::string& name) const; // null if it is not on this page
    int getFirstUnfinished() const;                              // -1 if all are completed
    const BGUI::Button& getBonusButton() const { return bonusButton; }

    // These do nothing on a tablet.
    int getScrollX() const;
    void setScrollX(int x);
    void centreOn(int level);

    static double getConvertWindowScale(); // of the bonus button, which shrinks on a small screen

    void drawBackdrop(); // before the screen's children
    void draw(const Highlight& highlight);

private:
    static inline const BGUI::Colour openColour{"d2c47a"};
    static inline const BGUI::Colour closedColour{"a0dae5"};

    void addContent();
    void addBonusButton(BGUI::Listener& listener);
    void addLevelButtons(BGUI::Listener& listener, int numPlayers);
    void openLevels();

    BGUI::Vector2d getOrigin() const; // the page's top left corner on the screen
    BGUI::Colour sectionColour(std::size_t after, const Highlight& highlight) const;
    void drawPath(double width, double alpha, const Highlight& highlight);
    void drawBonusConnector(double width, double alpha, const Highlight& highlight);
    void drawHighlightFlash(const Highlight& highlight);
    void drawLevelButton(const LevelButton& level);

    BGUI::Window& screen;
    const bool isBonusPage;
    const BGUI::Path path;
    std::unique_ptr<BGUI::Window> content;       // holds the picture and the buttons
    BGUI::TouchScrollArea* scrollArea = nullptr; // the same window on a phone, else null
    BGUI::ChunkedImageWindow picture;
    BGUI::GraphicButton bonusButton;
    BGUI::Vector2d bonusCentre;
    std::vector<LevelButton> levels;

    TriangleStrip band;
    BGUI::CellImage waterTile{"bonus_water_tile"};
    BGUI::CellImage glow{"qvguiibuttonglow"};
    std::array<BGUI::CellImage, 3> medals = {BGUI::CellImage("medalgold"),
                                             BGUI::CellImage("medalsilver"),
                                             BGUI::CellImage("medalbronze")};
};

// Whether the main game is completed at the current difficulty or above, by one player or by two.
bool bonusLevelsUnlocked();
