#pragma once

#include "audio/NewMusicSystem.h"
#include "audio/SoundEffectSystem.h"
#include "core/text/Text.h"
#include "entities/ElementEntity.h"
#include "graphics/text/Font.h"
#include "graphics/text/Fonts.h"
#include "gui/ScreenNames.h"
#include "play/GameWindow.h"
#include "profile/Options.h"
#include "support/AssetRoot.h"
#include "support/Game.h"

namespace support {

// The whole game, with a short cut into a level:
//
//     support::Play game;
//     ASSERT_TRUE(game.startLevel("sink1part1"));
//     game.touchWorld({200, 500});
class Play : public Game {
public:
    using Game::Game;

    GameWindow& window() { return screen<GameWindow>(ScreenName::gameWindow); }
    ElementEntity& player(int index = 0) { return *window().getZodiDed(index); }

    // Goes from the main menu straight into the level, without the map and the comics.
    [[nodiscard]] bool startLevel(const std::string& name, int numPlayers = 1, bool deadly = false)
    {
        Options::instance().setNumPlayers(numPlayers);
        if (!window().loadLevel(name, numPlayers, deadly))
            return false;

        screen(ScreenName::mainMenu).setVisible(false);
        screen(ScreenName::mainMenu).setAlwaysActive(false);
        window().setVisible(true);
        window().setPaused(false);
        step();
        return true;
    }

    // Returns the pixel of the window where that player sees a point of the level.
    BGUI::Vector2d toScreen(const BGUI::Vector2d& point, int playerIndex = 0)
    {
        const PlayCameras& cameras = window().getCameras();
        return cameras.getSplitScreen().convertSplitScreenToScreenPoint(
            playerIndex, cameras.getView(playerIndex).getMatrix() * point);
    }

    void touchWorld(const BGUI::Vector2d& point, int playerIndex = 0)
    {
        const BGUI::Vector2d pixel = toScreen(point, playerIndex);
        click(static_cast<int>(pixel.x), static_cast<int>(pixel.y));
    }

    static bool isHeard(const std::string& effect)
    {
        const SoundEffect* const sound = SoundEffectSystem::instance().getSoundEffect(effect);
        return sound && sound->isPlaying();
    }

    // Whether this text is drawn somewhere, on one line and perhaps in capitals. Letters are known
    // by their place in the font's picture.
    bool isWritten(const std::string& text, BGUI::FontSlot font)
    {
        const bool paints = std::exchange(headless.paints, false); // the letters' places are enough
        const auto cornersOf = [this](const std::function<void()>& drawing) {
            support::drawFrame(headless, drawing);
            std::vector<std::pair<float, float>> corners;
            for (const host::Vertex& corner : headless.engine.queue().vertices())
                corners.emplace_back(corner.u, corner.v);
            return corners;
        };
        const auto all = cornersOf([this] { manager().draw(); });
        const auto isAmongThem = [&](const std::string& line, auto drawString) {
            const auto letters = cornersOf(
                [&] { (BGUI::Fonts::instance().getFont(font)->*drawString)(line, 500, 100); });
            return !letters.empty() && !std::ranges::search(all, letters).empty();
        };
        const std::string lines[] = {text, BGUI::stringToUpper(text)};
        const bool isFound = std::ranges::any_of(lines, [&](const std::string& line) {
            return isAmongThem(line, &BGUI::Font::drawStringFromLeft) ||
                   isAmongThem(line, &BGUI::Font::drawStringFromRight); // the last letter first
        });
        headless.paints = paints;
        return isFound;
    }

    // The same in any font.
    bool isWritten(const std::string& text)
    {
        for (int slot = 0; slot <= static_cast<int>(BGUI::FontSlot::button); ++slot)
            if (isWritten(text, BGUI::FontSlot(slot)))
                return true;
        return false;
    }

    // Whether this is the song that plays. Another one would have to be loaded, and there is none.
    static bool playsSong(int song)
    {
        const AssetRoot empty("nowhere");
        NewMusicSystem::instance().playSong(song);
        return NewMusicSystem::instance().isPlaying();
    }
};

}
