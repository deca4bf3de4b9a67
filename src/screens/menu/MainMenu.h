/*
 * Keeps the widgets of the title screen as members of one window, which is also the Listener that
 * receives button releases in buttonReleased. The widgets held by value exist from construction
 * on, while the editor buttons and the outside frame sit behind pointers that start out null.
 * ButtonLook describes a button as plain data, with one place for tablets and one for phones.
 */
#pragma once

#include "graphics/images/ChunkedImage.h"
#include "gui/Listener.h"
#include "gui/Window.h"
#include "gui/buttons/GraphicButton.h"
#include "gui/buttons/TextButton.h"
#include "gui/widgets/Label.h"

#include <array>
#include <cstddef>
#include <memory>
#include <string>

namespace BGUI {
class FancyWindow;
}

// The first screen of the game, to which all others lead back: a title picture and the buttons that
// open the other screens.
class MainMenu : public BGUI::Window, public BGUI::Listener {
public:
    MainMenu();
    // Has to be defined where FancyWindow is a complete type: the class is only forward-declared
    // here, and destroying outsideFrame needs its destructor.
    ~MainMenu() override;

    static std::string getVersionString();
    void setVersionVisible(bool on) { versionLabel.setVisible(on); }

    void buttonReleased(BGUI::Button* button) override;

    void updateSelf() override;
    void draw() override;
    void drawBetweenWindowAndTransition() override;
    void drawBetweenFillOutsideAndTransition() override;
    void messageBecomeVisible() override;
    void messageBecomeInvisible() override;
    void transitionFinished(bool isIn) override;

private:
    struct Place {
        double x;
        double y;
    };
    // Holds bare pointers, so the strings must outlive every use of the look.
    struct ButtonLook {
        const char* cell;
        const char* caption; // keys of texts; empty for none
        const char* tooltip;
        Place onTablet;
        Place onPhone;
    };

    void addButton(BGUI::GraphicButton& button, const ButtonLook& look);
    void setupMainButtonPosSize(BGUI::GraphicButton& button, Place place);
    void addEditorButtons();
    void addLabels();

    bool isSplashAdDue() const;
    void playButton(const BGUI::Button* pressed);
    void openOptions();
    void askForExit();
    void openPlayers();
    void openEditor(std::size_t number);

    BGUI::GraphicButton singlePlayerButton;
    BGUI::GraphicButton twoPlayerButton;
    BGUI::GraphicButton optionsButton;
    BGUI::GraphicButton exitButton;
    BGUI::GraphicButton moreGamesButton;
    BGUI::GraphicButton changePlayerButton;
    BGUI::Window welcomeHolder;
    BGUI::Label welcomeLabel;
    // An entry is null until a button is made for it, so test it before use.
    std::array<std::unique_ptr<BGUI::TextButton>, 5> editorButtons; // for the game's makers
    BGUI::Label versionLabel;
    BGUI::Label noticeLabel;
    BGUI::ChunkedImage titlePicture;
    std::unique_ptr<BGUI::FancyWindow> outsideFrame; // around a menu smaller than the screen
};
