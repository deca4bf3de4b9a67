/*
 * Runs one logo from a single clock. `start` loads the picture and sets the clock to zero,
 * `update` advances it, and `getOpacity` and `isDone` are worked out from it. The image and the
 * times must therefore be set before `start`.
 */
#include "screens/menu/LogoScreen.h"

#include "audio/NewMusicSystem.h"
#include "core/math/Numbers.h"
#include "core/time/Timer.h"
#include "gui/Manager.h"
#include "gui/widgets/WidgetDrawing.h"

using namespace BGUI;

void LogoScreen::setChunkedImage(const std::string& newFolder, const std::string& name)
{
    folder = newFolder;
    pictureName = name;
    isChunked = true;
}

void LogoScreen::setSingleImage(const std::string& newFolder, const std::string& name)
{
    setChunkedImage(newFolder, name);
    // This must follow the call above, which sets the flag to true.
    isChunked = false;
}

void LogoScreen::start()
{
    picture.emplace();
    if (isChunked)
        picture->loadXML(folder, pictureName);
    else
        picture->loadNonChunked(folder, pictureName);
    // A picture that failed to load is dropped, and the empty optional makes `isDone` true at
    // once.
    if (!picture->isImageLoaded())
        picture.reset();

    elapsedTime = 0;
    if (playIntroMusic)
        NewMusicSystem::instance().playSong(NewMusicSystem::menuSong);
}

void LogoScreen::update()
{
    elapsedTime += Timer::dt;
}

bool LogoScreen::isDone() const
{
    return !picture || elapsedTime >= getTotalTime();
}

double LogoScreen::getOpacity() const
{
    // With times of 0.5, 3 and 0.5 the opacity is 0.5 after 0.25 seconds and again after 3.75. A
    // fade time of zero is never divided by, because its branch is then not reached.
    if (elapsedTime < fadeInTime)
        return elapsedTime / fadeInTime;
    if (elapsedTime < fadeInTime + showTime)
        return 1;
    return elapsedTime < getTotalTime() ? (getTotalTime() - elapsedTime) / fadeOutTime : 0;
}

void LogoScreen::draw()
{
    const ClipRect screen = {0, 0, Manager::getWidth(), Manager::getHeight()};
    fillRect(screen, backgroundColour);
    if (picture) {
        int width = picture->getWidth();
        int height = picture->getHeight();
        // Only the height is fitted: on a display 600 high, a picture of 1000 by 800 becomes 750
        // by 600.
        if (height > screen.bottom) {
            width = roundUpToInt(static_cast<double>(width) * screen.bottom / height);
            height = screen.bottom;
        }
        picture->blitAlphaRectSize((screen.right - width) / 2, (screen.bottom - height) / 2, width,
                                   height, 1);
    }
    // The fade is a black layer over picture and background, so both darken together.
    fillRect(screen, grey(0, 1 - getOpacity()));
}
