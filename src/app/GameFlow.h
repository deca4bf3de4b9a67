#pragma once

#include "play/PlayFlow.h"

// Leads from play on to the screens and to promotion.
class GameFlow final : public PlayFlow {
public:
    // LevelSelect, LevelLoadingWindow, OptionsWindow
    void prepareLevelSelect(From origin) override {}
    void prepareLoading(const LevelKey& level, From origin) override {}
    void prepareOptions() override {}

    // ComicWindow
    void initActiveComic() override {}
    bool showingComic() const override { return false; }
    void prepareEndComic(bool creditsFollow) override {}

    // HighScoreWindow, GenericNagScreen
    void selectOnScoreboard(const LevelKey& level) override {}
    InstalledProducts getInstalledProducts() const override { return {}; }
    void preparePromotion(int product, BGUI::Window& afterwards) override {}
};
