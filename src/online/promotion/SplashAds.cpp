/*
 * Fetches a list of ads and then the chosen ad's picture, without holding up the game. update is
 * called repeatedly and moves `state` on by one step at a time: list, picture, decoding aside,
 * ready or failed. The window then calls uploadPicture, messageShowing and finally deleteImage.
 * One request object serves both downloads, and the history of shown ads is saved whenever it may
 * have changed.
 */
#include "online/promotion/SplashAds.h"

#include "host/Http.h"
#include "host/Log.h"
#include "platform/KTSL.h"
#include "platform/drawing/KGraphic.h"
#include "profile/Options.h"

#include <chrono>

namespace BGUI {

SplashAds::SplashAds()
{
    history.readXML();
    if (!server.empty() && Options::instance().getNumRuns() >= 2)
        startLoad();
}

SplashAds::~SplashAds() = default;

void SplashAds::startLoad()
{
    request.emplace().submitGet(server + "splash_release.xml", HttpRequest::text);
    state = State::loadingList;
}

void SplashAds::update()
{
    if (decoding.valid()) {
        // A wait of zero seconds only asks whether the result is there. Taking it makes the future
        // invalid, so later updates skip this block.
        if (decoding.wait_for(std::chrono::seconds(0)) == std::future_status::ready)
            state = takePicture();
        // The state is still loadingPicture and the request still done, so going on would start
        // the decoding again in every frame.
        return;
    }
    if (state != State::loadingList && state != State::loadingPicture)
        return;

    if (request->getStatus() == HttpRequest::failed)
        state = State::failed;
    else if (request->getStatus() == HttpRequest::done && state == State::loadingList)
        state = takeList();
    else if (request->getStatus() == HttpRequest::done)
        decodePicture();
}

SplashAds::State SplashAds::takeList()
{
    const std::optional<SplashAd> chosen = parseInfoXML(request->getContentsString(), history);
    // Saved even if no ad was chosen, as parsing receives the history too.
    history.writeXML();
    if (!chosen)
        return State::finished;

    ad = *chosen;
    // The path comes from the downloaded list, so it is checked before it is appended to the
    // server's address.
    if (!staysBelowServer(ad.picture)) {
        host::log(host::LogPriority::warning, "ads",
                  "not on the ad server: " + host::withoutSecrets(ad.picture));
        return State::failed;
    }
    request.emplace().submitGet(server + ad.picture, HttpRequest::binary);
    return State::loadingPicture;
}

void SplashAds::decodePicture()
{
    constexpr std::size_t leastBytes = 4096; // anything smaller is taken for an error page
    constexpr int longestSide = 4096;

    const std::vector<std::uint8_t> file = request->getContentsDataAndOwnership();
    const bool isPicture = file.size() >= leastBytes;
    decoding =
        host::decodeAside(isPicture ? std::string(file.begin(), file.end()) : "", longestSide);
}

SplashAds::State SplashAds::takePicture()
{
    decoded = decoding.get();
    if (!decoded)
        host::log(host::LogPriority::warning, "ads",
                  "not a usable picture: " + host::withoutSecrets(ad.picture));
    return decoded ? State::ready : State::failed;
}

void SplashAds::uploadPicture()
{
    // Needs a decoded picture, hence the state ready. The pointer leads into `decoded`, which may
    // be reset only after the picture has been made. On failure `picture` is null, which the
    // window takes as a reason to leave.
    const auto* pixels = reinterpret_cast<const unsigned int*>(decoded->pixels.data());
    picture = KTSL::createKGraphic();
    if (picture->makePictureFromArray(pixels, decoded->width, decoded->height))
        picture->setTextureQuality(true);
    else
        picture.reset();
    decoded.reset();
}

void SplashAds::messageShowing()
{
    state = State::showing;
    history.messageShowing(ad.name);
    history.writeXML();
}

void SplashAds::deleteImage()
{
    picture.reset();
    state = State::finished;
}

const SplashAdsButtonDefinition* SplashAds::getButton(int index) const
{
    // Tested while still signed, since -1 would turn into a huge index in the conversion.
    const bool isValid = index >= 0 && index < getNumButtons();
    return isValid ? &ad.buttons[static_cast<std::size_t>(index)] : nullptr;
}

}
