#pragma once

#include "gui/widgets/Dialog.h"
#include "play/PlayFlow.h"
#include "play/dialogs/EatenCountUp.h"
#include "profile/LevelDefinitions.h"

class EatenEntities;
class SoundEffect;

// Shows the time and medal of a won level, and counts up what was eaten. The play window fills it in
// before anybody makes it active. The result is saved by then.
class VictoryWindow : public BGUI::Dialog {
public:
    explicit VictoryWindow(PlayFlow& flow);

    void setEatenEntities(EatenEntities* list); // the play window's; may be null
    void setLevelTime(int milliseconds, const LevelKey& level, int difficulty);
    void setIsNewRecord(bool on) { newRecord = on; }
    void setFinishedCountingEntities();

    int getMedal() const { return medal; }
    const EatenCountUp& getCountUp() const { return countUp; }

    // Leaves for the level map, every so many victories by way of the promotion of another game.
    void continueAction();
    // Picks a game that is not installed, by its number on the promotion screen; -1 for none.
    static int getGenericUseIndex(const InstalledProducts& installed);

    void updateSelf() override;
    void drawBetweenWindowAndTransition() override;
    void transitionFinished(bool isIn) override;
    void messageActivate() override { resetCountUp(); }
    void messageMousePressed(int x, int y, int button) override;

private:
    void resetCountUp();
    void calculateShowGenericNag();
    void updateNewRecordMarker();
    void updateCountUp();
    void updateTotalCountLabel();
    void startMenuSongAfterCheers();

    BGUI::Vector2d getCellCentre(int kind) const;
    BGUI::Vector2d getNumberCorner(int kind) const; // its top right
    void emitEatenParticles(int count, int kind) const;
    void drawKind(int kind) const;
    void drawNumber(int kind) const;
    void drawNewRecordMarker() const;

    PlayFlow& flow;
    BGUI::Label& timeLabel;
    BGUI::Window& eatenBox;
    BGUI::Label& totalLabel;
    BGUI::CellImage cellBack{"entitybackrect"};
    SoundEffect* clickSound; // may be null

    EatenEntities* eaten = nullptr;
    std::string levelName;
    int medal = LevelDefinitions::noMedal;
    bool newRecord = true;
    bool markerShown = true;
    double blinkTimer = 0; // seconds

    EatenCountUp countUp;
    bool counting = false;
    int cellSize = 1; // pixels, in the grid of eaten kinds
    bool menuSongStarted = false;
    bool showPromotion = false;
};
