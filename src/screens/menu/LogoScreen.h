#pragma once

#include "core/math/Colour.h"
#include "graphics/images/ChunkedImage.h"

#include <optional>
#include <string>

// One logo that fades in from black, stands and fades out. Its picture is loaded only between `start`
// and `stop`.
class LogoScreen {
public:
    void setChunkedImage(const std::string& newFolder, const std::string& name);
    void setSingleImage(const std::string& newFolder, const std::string& name);
    void setFadeInTime(double seconds) { fadeInTime = seconds; }
    void setShowTime(double seconds) { showTime = seconds; }
    void setFadeOutTime(double seconds) { fadeOutTime = seconds; }
    void setPlayIntroMusic(bool on) { playIntroMusic = on; }
    void setBackgroundColour(const BGUI::Colour& colour) { backgroundColour = colour; }

    void start();
    void stop() { picture.reset(); }
    void update();
    void draw();

    bool isDone() const; // at once if the picture is missing
    double getOpacity() const;

private:
    double getTotalTime() const { return fadeInTime + showTime + fadeOutTime; }

    std::string folder;
    std::string pictureName;
    bool isChunked = true;
    std::optional<BGUI::ChunkedImage> picture;

    double fadeInTime = 0; // seconds
    double showTime = 0;
    double fadeOutTime = 0;
    double elapsedTime = 0;
    BGUI::Colour backgroundColour{0, 0, 0, 1};
    bool playIntroMusic = false;
};
