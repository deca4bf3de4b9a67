/*
 * Starts the game, saves it and ends it. BGUIinit measures the screen, creates services, fills in
 * the hooks through which other code reaches them, opens a profile and then makes the screens. The
 * list here owns the screens, while the window manager gets plain pointers. BGUIfini saves first,
 * then deletes the screens and after them the services. Both depend on the order of their calls.
 */
#include "app/StartUp.h"

#include "ai/DebugLines.h"
#include "ai/placed/PlacedControllerFactory.h"
#include "app/Editors.h"
#include "app/GameFlow.h"
#include "app/ScreenSize.h"
#include "audio/NewMusicSystem.h"
#include "audio/SoundEffectSystem.h"
#include "catalogue/Catalogue.h"
#include "core/files/DebugFile.h"
#include "core/files/Pathnames.h"
#include "core/math/Path.h"
#include "core/math/Random.h"
#include "core/text/Languages.h"
#include "core/text/StringTable.h"
#include "core/time/EggTimers.h"
#include "core/time/Timer.h"
#include "effects/water/TileImages.h"
#include "effects/water/WaveEngine.h"
#include "entities/definitions/EatenEntityDefs.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "entities/definitions/EntityAICategories.h"
#include "entities/definitions/TotalEntitiesEaten.h"
#include "graphics/Shapes.h"
#include "graphics/images/ImageMaps.h"
#include "graphics/skeleton/SkeletonManager.h"
#include "graphics/sprites/AnimationDefs.h"
#include "graphics/text/Fonts.h"
#include "gui/HandOver.h"
#include "gui/Manager.h"
#include "gui/ScreenNames.h"
#include "gui/SlowDeviceTracker.h"
#include "gui/Window.h"
#include "gui/input/Input.h"
#include "gui/input/MultiTouchTracker.h"
#include "host/Device.h"
#include "host/Engine.h"
#include "host/Files.h"
#include "host/Log.h"
#include "online/achievements/GameCenterProfileMapper.h"
#include "online/achievements/GameCenterWindow.h"
#include "online/promotion/GenericNagScreen.h"
#include "online/promotion/SplashAdWindow.h"
#include "online/promotion/SplashAds.h"
#include "online/scores/HighScoreChangeProfileWindow.h"
#include "online/scores/HighScoreLevels.h"
#include "online/scores/HighScoreLimits.h"
#include "online/scores/HighScoreProfileWindow.h"
#include "online/scores/HighScoreStartWindow.h"
#include "online/scores/HighScoreWindow.h"
#include "online/scores/ScoreScripts.h"
#include "platform/IOSGameController.h"
#include "play/Cheats.h"
#include "play/GameWindow.h"
#include "play/UnitConverter.h"
#include "play/dialogs/FailureWindow.h"
#include "play/dialogs/GamePaused.h"
#include "play/dialogs/VictoryWindow.h"
#include "play/hud/StarDisplay.h"
#include "profile/DisplayModes.h"
#include "profile/LevelDefinitions.h"
#include "profile/LevelProgress.h"
#include "profile/MidLevelProgress.h"
#include "profile/Options.h"
#include "profile/Profiles.h"
#include "screens/gallery/EntityGallery.h"
#include "screens/levels/LevelLoadingWindow.h"
#include "screens/levels/LevelSelect.h"
#include "screens/menu/ConfirmExitWindow.h"
#include "screens/menu/LogoScreens.h"
#include "screens/menu/MainMenu.h"
#include "screens/options/BloodWindow.h"
#include "screens/options/ControlsWindow.h"
#include "screens/options/DifficultyWindow.h"
#include "screens/options/DisplayConfirmWindow.h"
#include "screens/options/DisplayWindow.h"
#include "screens/options/OptionsWindow.h"
#include "screens/options/SoundWindow.h"
#include "screens/profiles/ChangePlayerWindow.h"
#include "screens/profiles/DeletePlayerWindow.h"
#include "screens/profiles/EnterNameWindow.h"
#include "screens/story/ComicWindow.h"
#include "screens/story/CreditsWindow.h"
#include "screens/story/UnlockedBonusWindow.h"
#include "scripting/DefinitionScripts.h"
#include "scripting/ScriptManager.h"
#include "scripting/ScriptableEntities.h"
#include "world/LevelServices.h"

#include <memory>
#include <optional>
#include <vector>

using BGUI::Manager;
using BGUI::Window;

namespace {

// Screens keep to this one object by reference. It is defined before their list, so it also
// outlives them at the program's exit, where static objects go in reverse order.
GameFlow flow;

// A screen's constructor may ask for the flow, or for the play window if that is made before it.
template <class Screen>
std::unique_ptr<Window> make()
{
    // Chosen at compile time from the constructor. The flow is tested first, so a screen that
    // accepts either argument gets the flow.
    if constexpr (std::is_constructible_v<Screen, PlayFlow&>)
        return std::make_unique<Screen>(flow);
    else if constexpr (std::is_constructible_v<Screen, GameWindow&>)
        return std::make_unique<Screen>(*GameWindow::find());
    else
        return std::make_unique<Screen>();
}

// The screens are created and deleted in this order, and a later one is drawn above an earlier one.
// Each sets its own name, by which the others find it.
constexpr std::unique_ptr<Window> (*screenMakers[])() = {
    make<LogoScreens>,
    make<MainMenu>,
    make<GameWindow>,
    make<LevelSelect>,
    make<LevelLoadingWindow>,
    make<GamePaused>,
    make<SplashAdWindow>,
    make<ComicWindow>,
    make<CreditsWindow>,
    make<VictoryWindow>,
    make<FailureWindow>,
    make<EntityGallery>,
    make<OptionsWindow>,
    make<DifficultyWindow>,
    make<DisplayWindow>,
    make<SoundWindow>,
    make<ControlsWindow>,
    make<GameCenterWindow>,
    make<BloodWindow>,
    make<GenericNagScreen>,
    make<DisplayConfirmWindow>,
    make<EnterNameWindow>,
    make<ChangePlayerWindow>,
    make<DeletePlayerWindow>,
    make<ConfirmExitWindow>,
    make<UnlockedBonusWindow>,
    make<HighScoreProfileWindow>,
    make<HighScoreStartWindow>,
    make<HighScoreChangeProfileWindow>,
    make<HighScoreWindow>,
};

std::vector<std::unique_ptr<Window>> screens;
// Optional, so that deleteScreens and deleteServices can end these three at a chosen moment and
// not at the program's exit.
std::optional<Editors> editors;
std::optional<ScoreScripts> scoreScripts;
std::optional<DefinitionScripts> definitionScripts;

void makeScreens()
{
    // The constructor sets editorMaker, so it is in place before the main menu is made.
    editors.emplace();
    for (const auto makeScreen : screenMakers) {
        screens.push_back(makeScreen());
        // Each screen starts hidden; BGUIinit shows the main menu afterwards.
        screens.back()->setVisible(false);
        Manager::instance().addWindow(screens.back().get());
    }
    // Has to follow the loop, because the window is found among the screens added there.
    Promotions::service = findScreen<SplashAdWindow>(ScreenName::splashAd);
    findScreen<GenericNagScreen>(ScreenName::genericNagScreen)
        ->setVarString(Options::instance().getVarString());
}

void deleteScreens()
{
    // The service is one of the screens deleted below, so the pointer goes first.
    Promotions::service = nullptr;
    // Takes back editorMaker and the close guard, and deletes the editors, while the main menu
    // still exists.
    editors.reset();
    // Deletes one by one from first to last, because clear() alone promises no order.
    for (auto& screen : screens)
        screen.reset();
    screens.clear();
}

void setWindowIcon()
{
    host::Engine* engine = host::Engine::current();
    if (!engine || !host::device::hasDesktop())
        return;
    // An image that cannot be decoded leaves the icon as it is, and start-up goes on.
    if (const auto icon = host::decodeImage(BGUI::Pathnames::instance().getGraphics() + "icon.png"))
        engine->view().setIcon(*icon);
}

void openProfile()
{
    Profiles& profiles = Profiles::instance();
    // Asked first, because after makeSureAProfileIsActive the answer would no longer tell a first
    // run.
    profiles.setFirstTimePlayingGame(!profiles.hasActiveProfile());
    profiles.makeSureAProfileIsActive();
}

// Every service of the game ends here, and nowhere else. A service's destructor may use those that
// are deleted after it. The settings go late, because creating them again would count one more run.
void deleteServices()
{
    IOSGameController::deleteInstance();
    ScriptableEntities::deleteInstance();

    Cheats::deleteInstance();
    UnitConverter::deleteInstance();
    StarDisplay::deleteInstance();

    TotalEntitiesEaten::deleteInstance();
    // Was built on ElementEntityDefs, so it goes before them.
    definitionScripts.reset();
    // Points at the ElementEntityDefs, which are deleted next.
    levelServices.entities = nullptr;
    ElementEntityDefs::deleteInstance();
    EatenEntityDefs::deleteInstance();
    EntityAICategories::deleteInstance();
    SkeletonManager::deleteInstance();
    LevelDefinitions::deleteInstance();
    LevelProgress::deleteInstance();
    MidLevelProgress::deleteInstance();
    HighScoreLimits::deleteInstance();
    HighScoreLevels::deleteInstance();
    GameCenterProfileMapper::deleteInstance();
    scoreScripts.reset();
    WavePoolEngines::deleteInstance();
    ScriptManager::deleteInstance();
    NewMusicSystem::deleteInstance();
    SoundEffectSystem::deleteInstance();
    BGUI::Random::deleteInstance();
    BGUI::SplashAds::deleteInstance();
    BGUI::SlowDeviceTracker::deleteInstance();
    Profiles::deleteInstance();
    Options::deleteInstance();
    DisplayModes::deleteInstance();

    // deleteScreens has run by now, so the manager outlives the screens that were added to it.
    Manager::deleteInstance();
    BGUI::Timer::deleteInstance();
    BGUI::Fonts::deleteInstance();
    BGUI::Languages::deleteInstance();
    BGUI::MultiTouchTracker::deleteInstance();
    TileImages::deleteInstance();
    BGUI::ImageMaps::deleteInstance();
    BGUI::AnimationDefs::deleteInstance();
    BGUI::EggTimers::deleteInstance();
    BGUI::StringTable::deleteInstance();
    BGUI::Shapes::deleteInstance();
    BGUI::Input::deleteInstance();
    DebugFile::deleteInstance();
    BGUI::Pathnames::deleteInstance();
}

}

// Each service may use those above it.
void BGUIinit()
{
    // Comes first so that the manager has the physical size and density before the window is
    // created.
    measureScreen();
    Manager::createKWindow();
    DisplayModes::instance();
    Options::instance();
    Cheats::instance();
    BGUI::SplashAds::instance();
    Manager& manager = Manager::instance();
    setWindowIcon();
    levelServices.createWater = WaveEngine::create;
    // Set before ElementEntityDefs::instance() is called below, so the builder is there when the
    // definitions need it.
    ElementEntityDefs::buildCatalogue = buildCatalogue;
    controllerFactory = &placedControllerFactory;
    BGUI::Path::markClosest = markClosestOnPath;
    levelServices.entities = &ElementEntityDefs::instance();
    // Must be filled before the calls through it below, since an empty optional may not be
    // dereferenced.
    definitionScripts.emplace(ElementEntityDefs::instance());
    // The script is optional: without the file nothing is loaded and start-up goes on.
    if (host::files::exists(DefinitionScripts::getScriptPath()))
        definitionScripts->loadElementEntityDefs();
    TotalEntitiesEaten::instance(); // joins the stores that a profile loads
    NewMusicSystem::instance().playSong(NewMusicSystem::menuSong);
    // Comes before makeScreens, so the screens are built with a profile active.
    openProfile();

    scoreScripts.emplace();
    definitionScripts->setElementEntityDefs();
    makeScreens();
    manager.getChild(ScreenName::mainMenu)->setVisible(true);
    manager.initRun();
    manager.setupGameCenter();
}

// Saving needs the settings and profiles, so it comes first. The screens go next, while the
// services they may use still exist.
void BGUIfini()
{
    saveGame();
    Profiles::instance().unloadStores(); // or deleting them would save them once more
    deleteScreens();
    deleteServices();
    // These two are static functions, so they can be called after their windows are gone. What
    // they launch starts only after the game has saved and cleaned up.
    GenericNagScreen::launchOrderIfNeeded();
    SplashAdWindow::launchURLIfNeeded();
}

// Runs the whole game in one call and returns after the manager's loop ends. Game calls the two
// halves separately, from startUp and shutDown.
void BGUImain()
{
    BGUIinit();
    Manager::instance().run();
    BGUIfini();
}

// Also sets the exit code: a failed save gives 1 where saving is possible and 0 where canSave() is
// false.
void saveGame()
{
    // Both saves run before their results are combined, so a failure with the settings does not
    // keep the progress from being saved.
    const bool areSettingsSaved = Options::instance().writeXML();
    const bool isProgressSaved = Profiles::instance().saveAll();
    const bool isSaved = areSettingsSaved && isProgressSaved;
    // Logged even where the folder cannot be written, though the exit code is then 0.
    if (!isSaved)
        host::log(host::LogPriority::error, "game", "not all settings and progress were saved");

    // The last save decides. A folder that was read-only from the start is no failure.
    if (host::Engine* engine = host::Engine::current())
        engine->setExitCode(isSaved || !host::files::canSave() ? 0 : 1);
}
