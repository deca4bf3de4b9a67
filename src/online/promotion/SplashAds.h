#pragma once

#include "core/Singleton.h"
#include "host/drawing/Image.h"
#include "online/HttpRequest.h"
#include "online/promotion/SplashHistory.h"
#include "online/promotion/SplashList.h"

#include <future>
#include <memory>
#include <optional>

class KGraphic;

namespace BGUI {

// Downloads at most one full-screen ad in a run and keeps it until the main menu has shown it. It
// asks for nothing in the player's first run, or without an ad server. Nothing is tried twice.
class SplashAds : public Singleton<SplashAds> {
public:
    enum class State { idle, loadingList, loadingPicture, ready, showing, finished, failed };

    void update();
    State getState() const { return state; }
    bool foundSplashToShow() const { return state == State::ready; }

    bool showedAnotherAdAlready() const { return showedAnotherAd; }
    void messageShowingAnotherAd() { showedAnotherAd = true; }

    void uploadPicture();  // when it is ready; a large one stops the game for a moment
    void messageShowing(); // counts the ad as shown
    void deleteImage();    // after it has been shown

    KGraphic* getSplashImage() const { return picture.get(); } // null unless uploaded
    int getNumButtons() const { return static_cast<int>(ad.buttons.size()); }
    const SplashAdsButtonDefinition* getButton(int index) const; // null outside the list

private:
    friend class Singleton<SplashAds>;
    SplashAds();
    ~SplashAds();

    void startLoad();

    // Both return the next state.
    State takeList();
    State takePicture();
    void decodePicture();

    const std::string server = serverAddress("ads");
    State state = State::idle;
    bool showedAnotherAd = false;
    SplashHistory history;
    std::optional<HttpRequest> request;
    SplashAd ad; // the chosen one
    std::future<std::optional<host::Image>> decoding;
    std::optional<host::Image> decoded;
    std::unique_ptr<KGraphic> picture;
};

}
