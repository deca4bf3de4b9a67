/*
 * Builds one page of the level map and answers questions about it. The constructor keeps a fixed
 * order: the content window comes first because the buttons are added to it, and the locks come
 * last because they need the finished list of levels. On a phone the content is a scroll area, to
 * which `scrollArea` points as well; elsewhere that pointer stays null, and the scrolling methods
 * test it. Places on the path run from 0 to 1, and `path` turns them into pixels.
 */
#include "screens/levels/LevelMap.h"

#include "core/files/Pathnames.h"
#include "core/math/Numbers.h"
#include "gui/Manager.h"
#include "gui/scrolling/TouchScrollArea.h"
#include "gui/widgets/Dialog.h"
#include "profile/LevelProgress.h"
#include "profile/Options.h"
#include "screens/levels/MapPaths.h"

#include <algorithm>

using namespace BGUI;

namespace {

constexpr int levelButtonRadius = 25;

}

LevelMap::LevelMap(Window& screen, Listener& listener, int numPlayers, bool isBonusPage)
    : screen(screen),
      isBonusPage(isBonusPage),
      path(makeMapPath(Options::isIPodIPhone(), isBonusPage))
{
    addContent();
    addBonusButton(listener);
    addLevelButtons(listener, numPlayers);
    openLevels();
}

LevelMap::~LevelMap() = default;

void LevelMap::addContent()
{
    constexpr int phoneHeight = 640;

    const int phoneWidth = isBonusPage ? 1650 : 3700;
    const std::string pictureName = isBonusPage ? "bonus_page" : "level_page";
    const std::string& folder = Pathnames::instance().getGraphics();
    if (Options::isIPodIPhone()) {
        const int left = Manager::getSafeAreaInsetLeftRender();
        const int right = Manager::getSafeAreaInsetRightRender();
        // `content` owns the window; `scrollArea` only keeps its more specific type at hand.
        content.reset(scrollArea = new TouchScrollArea);
        scrollArea->setPixSize(screen.getPixWidth() - left - right, screen.getPixHeight());
        scrollArea->setPixAlPos(left, 0);
        // Never narrower than the screen: on a screen 1800 wide the bonus page gets 1800 instead
        // of 1650.
        scrollArea->setContentSize(std::max(phoneWidth, screen.getPixWidth()), phoneHeight);
        picture.setChunkedImageName(folder,
                                    pictureName + "_iphone" + (display.isHalfSize ? "_480" : ""));
        picture.setUseHalfResolution(false);
        // The smaller picture is stretched to the full page size, so that the coordinates of the
        // path and the buttons fit it too.
        if (display.isHalfSize)
            picture.setStretchSize(phoneWidth, phoneHeight);
    } else {
        content = std::make_unique<Window>();
        content->setPixSize(screen.getPixWidth(), screen.getPixHeight());
        picture.setNonChunkedName(folder, pictureName + "_ipad");
    }
    content->setUseClosestContains(true); // the circles that take a press overlap
    screen.addWindow(content.get());

    picture.loadChunkedImage();
    picture.setNeverContains(true);
    content->addWindow(&picture);
}

void LevelMap::addBonusButton(Listener& listener)
{
    const bool isPhone = Options::isIPodIPhone();
    // At a scale of 0.78125 this is 65.625, rounded to 66.
    const int size = roundToInt(84 * (isPhone ? 1 : getConvertWindowScale()));
    if (isPhone)
        bonusCentre = Vector2d(3545, 121);
    else
        bonusCentre = isBonusPage ? Vector2d(123, 125) : Vector2d(836, 584);

    const std::string name = "bonuslevelsbutton";
    bonusButton.setName(name);
    bonusButton.setGraphic(name, name, name, name);
    bonusButton.setTranslation(localText(name));
    bonusButton.setDownColor(0.8, 0.8, 0.8, 1);
    bonusButton.setPixSize(size, size);
    bonusButton.setPixAlPos(roundToInt(bonusCentre.x) - size / 2,
                            roundToInt(bonusCentre.y) - size / 2);
    bonusButton.setAlwaysOnTop(true);
    bonusButton.setDrawInNormalHierarchy(false);
    // This decides more than the button itself: `drawPath` tests the visibility before it draws
    // the connector.
    bonusButton.setVisible(!isBonusPage && bonusLevelsUnlocked());
    bonusButton.setListener(&listener);
    content->addWindow(&bonusButton);
}

void LevelMap::addLevelButtons(Listener& listener, int numPlayers)
{
    const LevelDefinitions& catalogue = LevelDefinitions::instance();
    const auto& list =
        isBonusPage ? catalogue.getBonusLevels(numPlayers) : catalogue.getMainLevels(numPlayers);

    for (const LevelDefinition& definition : list) {
        // Spreads the levels evenly: five of them lie at 0, 0.25, 0.5, 0.75 and 1. The first gets
        // 0 without the division, which would be 0 by 0 in a list of one.
        const double position =
            levels.empty() ? 0 : double(levels.size()) / double(list.size() - 1);
        const Vector2d centre = path.getPos(position);
        // The vector may move its entries as it grows, but each button is held by pointer and
        // keeps its address, so the one given to `content` stays valid.
        GraphicButton& button = *levels.emplace_back(definition, numPlayers, position).button;
        button.setName(definition.key.name);
        button.setGraphic("levelbutton", "levelbutton", "levelbutton", "levelbutton_disabled");
        button.setContainCircle(levelButtonRadius, levelButtonRadius, scrollArea ? 75 : 50);
        button.setDownColor(0.8, 0.8, 0.8, 1);
        button.setDisabledColor(closedColour.r, closedColour.g, closedColour.b, closedColour.a);
        // The path gives centres and the window wants its top left corner, hence the radius taken
        // off.
        button.setPixAlPos(roundToInt(centre.x - levelButtonRadius),
                           roundToInt(centre.y - levelButtonRadius));
        button.setDrawInNormalHierarchy(false);
        button.setListener(&listener);
        content->addWindow(&button);
    }
}

// Besides the levels that a victory has opened, the main page offers one: the first of the others.
void LevelMap::openLevels()
{
    bool isNextOpened = false;
    for (const LevelButton& level : levels) {
        // These buttons stay as they were built, so the bonus page closes none of its levels.
        if (isBonusPage || level.completed || level.completedHarder)
            continue;
        // The exchange runs only for a level without a lock, so a locked one never uses up the
        // single offer. With A completed, B and C not, and D locked, B opens, C closes and D goes
        // by its medals.
        const bool isOpen = level.definition.isLocked() ? level.lockedButtonUnlocked()
                                                        : !std::exchange(isNextOpened, true);
        level.button->setDisabled(!isOpen);
    }
}

const LevelButton* LevelMap::findLevel(const std::string& name) const
{
    // The result points into `levels`, which does not change after construction, so it lasts as
    // long as the map.
    const auto found =
        std::ranges::find(levels, name, [](const LevelButton& entry) { return entry.level.name; });
    return found == levels.end() ? nullptr : &*found;
}

int LevelMap::getFirstUnfinished() const
{
    // Only a completion at the current difficulty counts here, whereas `openLevels` also accepts a
    // harder one.
    const auto found = std::ranges::find(levels, false, &LevelButton::completed);
    return found == levels.end() ? -1 : static_cast<int>(found - levels.begin());
}

int LevelMap::getScrollX() const
{
    return scrollArea ? scrollArea->getContentX() : 0;
}

void LevelMap::setScrollX(int x)
{
    if (scrollArea)
        scrollArea->setContentPosXImmediate(x);
}

void LevelMap::centreOn(int level)
{
    if (level < 0 || levels.empty())
        return;
    // An index past the end falls back to the last level.
    const LevelButton& focus = levels[std::min<std::size_t>(level, levels.size() - 1)];
    // A level at x 2000 on a page 1000 wide gives a scroll position of 1500.
    setScrollX(roundToInt(path.getPos(focus.pathPosition).x) - content->getPixWidth() / 2);
}

bool bonusLevelsUnlocked()
{
    LevelProgress& progress = LevelProgress::instance();
    // A main game completed only at an easier difficulty is not looked at, so raising the
    // difficulty can hide the bonus levels again.
    for (int harder = Options::instance().getDifficulty(); harder < numDifficulties; ++harder)
        if (progress.getCompletedMainGame(harder, 1) || progress.getCompletedMainGame(harder, 2))
            return true;
    return false;
}
