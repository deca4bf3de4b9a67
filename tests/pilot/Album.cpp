/*
 * Pictures are gathered in memory during play and written as PNG files when the sub-level's file
 * name changes and once more at the end. watch() thins out its frames as it goes, so subLevel,
 * frames, interval and nextFrame belong together and start afresh with each sub-level. finish()
 * has to come last: it saves the remaining frames first, and then loads the level again in the
 * same game to draw each sub-level whole.
 */
#include "pilot/Album.h"

#include "effects/water/WaveEngine.h"
#include "graphics/Shapes.h"
#include "graphics/TransferLevelInfo.h"
#include "profile/DeveloperSwitches.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/MultiLevel.h"

namespace pilot {

// How long a sub-level lasts is not known yet, so frames are taken all along, ever more rarely.
void Album::watch()
{
    constexpr double firstFrame = 0.9; // seconds; the move into the sub-level is over by then
    constexpr std::size_t mostFrames = 16;

    const GameWindow& window = game.window();
    if (subLevel != window.getLevelFilename()) {
        // The old frames are saved before subLevel changes, as saveFrames() names the files after
        // it. On the first call there are none, and nothing is written.
        saveFrames();
        subLevel = window.getLevelFilename();
        interval = 2;
        nextFrame = firstFrame;
    }
    if (window.getSubLevelTime() < nextFrame)
        return;

    game.draw();
    frames.push_back(game.headless.frame());
    // Frames at 0.9, 2.9 ... 30.9 seconds make 16. Those with even indices stay, up to 28.9, and
    // now lie 4 seconds apart. nextFrame steps back by the old interval first, so that the next is
    // due at 32.9.
    if (frames.size() == mostFrames) {
        for (std::size_t i = 1; i < mostFrames / 2; ++i)
            frames[i] = std::move(frames[2 * i]);
        frames.resize(mostFrames / 2);
        nextFrame -= interval;
        interval *= 2;
    }
    nextFrame += interval;
}

void Album::saveFrames()
{
    if (frames.empty())
        return;
    save(frames.front(), subLevel + "_start");
    save(frames[frames.size() / 2], subLevel + "_middle");
    save(frames.back(), subLevel + "_end");
    frames.clear();
}

void Album::finish(const Trial& trial, const Outcome& outcome)
{
    // Without this frame, _end would show the last regular one, which may be several seconds older
    // than the end of the trial.
    if (!outcome.isWon() && !outcome.parts.empty()) {
        game.draw();
        frames.push_back(game.headless.frame());
    }
    saveFrames();

    Options::instance().setNumPlayers(1);
    if (!game.window().loadLevel(trial.level, 1, false))
        return;
    const MultiLevel& levels = *game.window().getMultiLevel();
    waveEngineOf(*game.window().getLevel())->deactivateVisuals();
    // A sub-level beyond the outcome's parts gets an empty track, and its plan then has no line.
    for (int i = 0; i < levels.getNumLevels(); ++i)
        saveOverviews(*levels.getLevel(i), i < std::ssize(outcome.parts)
                                               ? outcome.parts[i].track
                                               : std::vector<BGUI::Vector2d>());
}

void Album::saveOverviews(Level& level, const std::vector<BGUI::Vector2d>& track)
{
    const host::Size size = {Options::instance().getWidth(), Options::instance().getHeight()};
    const WorldBox& edges = level.edges;
    SpriteCamera camera;
    camera.setLevel(&level);
    camera.setPos({(edges.left + edges.right) / 2, (edges.top + edges.bottom) / 2});
    // The larger ratio makes the whole level fit: 4800 by 1600 on a screen of 1200 by 800 gives
    // max(4, 2) = 4.
    camera.setZoom(std::max((edges.right - edges.left) / size.width,
                            (edges.bottom - edges.top) / size.height));
    const SpriteToScreen view = ElementEngine::plainView(camera, {});

    WaveEngine& water = *waveEngineOf(level);
    water.activateVisuals();
    water.initialize(view.getMatrix());
    water.update(view.getMatrix(), camera.getPos());

    // Only the layers that move with the camera are where play shows them.
    ElementEngine& engine = *level.getElementEngine();
    ElementEngine::LayerMask mask;
    for (int i = 0; i < engine.getNumLayers(); ++i)
        mask.push_back(engine.getLayer(i)->getParallaxX() == 1);

    for (const bool isPlan : {false, true}) {
        developerSwitches.showCollisionInfo = developerSwitches.showPaths = isPlan;
        support::drawFrame(game.headless, [&] {
            engine.drawDontDrawAboveLayers(camera, {0, 0, size.width, size.height}, {}, &mask);
            level.drawLevelEdge(view);
            for (std::size_t i = 1; isPlan && i < track.size(); ++i) {
                const BGUI::Vector2d a = view.getMatrix() * track[i - 1];
                const BGUI::Vector2d b = view.getMatrix() * track[i];
                BGUI::Shapes::instance().drawLine(nullptr, a.x, a.y, b.x, b.y, 1, 1, 0, 1);
            }
        });
        save(game.headless.frame(), level.getFilename() + (isPlan ? "_plan" : "_overview"));
    }
    // The switches are global, so walls and paths would show up in later drawing if they stayed
    // on.
    developerSwitches = {};
    water.deactivateVisuals();
}

void Album::save(const host::Image& picture, const std::string& name) const
{
    std::filesystem::create_directories(folder);
    host::savePng(picture, folder / (name + ".png"));
}

}
