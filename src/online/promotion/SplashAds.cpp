#include "online/promotion/SplashAds.h"

#include "host/Image.h"
#include "host/Log.h"
#include "platform/KTSL.h"
#include "platform/drawing/KGraphic.h"
#include "profile/Options.h"

namespace BGUI {

namespace {

// Returns null unless the file is a picture of a sensible size and has become a texture.
std::unique_ptr<KGraphic> makePicture(const std::vector<std::uint8_t>& file)
{
    constexpr std::size_t leastBytes = 4096; // anything smaller is taken for an error page
    constexpr int longestSide = 4096;

    std::optional<host::Image> image =
        file.size() >= leastBytes ? host::decodeImage(file, longestSide) : std::nullopt;
    if (!image)
        return nullptr;

    const host::Image rgba = host::premultiplied(std::move(*image));
    const auto* pixels = reinterpret_cast<const unsigned int*>(rgba.pixels.data());
    std::unique_ptr<KGraphic> picture = KTSL::createKGraphic();
    if (!picture || !picture->makePictureFromArray(pixels, rgba.width, rgba.height))
        return nullptr;
    picture->setTextureQuality(true);
    return picture;
}

}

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
    if (state != State::loadingList && state != State::loadingPicture)
        return;

    if (request->getStatus() == HttpRequest::failed)
        state = State::failed;
    else if (request->getStatus() == HttpRequest::done)
        state = state == State::loadingList ? takeList() : takePicture();
}

SplashAds::State SplashAds::takeList()
{
    const std::optional<SplashAd> chosen = parseInfoXML(request->getContentsString(), history);
    history.writeXML();
    if (!chosen)
        return State::finished;

    ad = *chosen;
    if (!staysBelowServer(ad.picture)) {
        host::log(host::LogPriority::warning, "ads", "not on the ad server: " + ad.picture);
        return State::failed;
    }
    request.emplace().submitGet(server + ad.picture, HttpRequest::binary);
    return State::loadingPicture;
}

SplashAds::State SplashAds::takePicture()
{
    picture = makePicture(request->getContentsDataAndOwnership());
    if (!picture)
        host::log(host::LogPriority::warning, "ads", "not a usable picture: " + ad.picture);
    return picture ? State::ready : State::failed;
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
    const bool isValid = index >= 0 && index < getNumButtons();
    return isValid ? &ad.buttons[static_cast<std::size_t>(index)] : nullptr;
}

}
