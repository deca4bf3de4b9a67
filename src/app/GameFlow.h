/*
 * Finds a screen by name and sets it up for what comes after play, such as the level to load or
 * the window that follows a comic. It keeps no state of its own.
 */
#pragma once

#include "play/PlayFlow.h"

// Leads from play on to the screens and to promotion.
class GameFlow final : public PlayFlow {
public:
    void prepareLevelSelect(From origin) override;
    void prepareLoading(const LevelKey& level, From origin) override;
    void prepareOptions() override;

    void initActiveComic() override;
    bool showingComic() const override;
    void prepareEndComic(bool creditsFollow) override;

    void selectOnScoreboard(const LevelKey& level) override;
    InstalledProducts getInstalledProducts() const override;
    void preparePromotion(int product, BGUI::Window& afterwards) override;
};
