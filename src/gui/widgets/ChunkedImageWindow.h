#pragma once

#include "core/Display.h"
#include "graphics/images/ChunkedImage.h"
#include "gui/Window.h"

#include <optional>
#include <string>

namespace BGUI {

// A window with one large picture, which is loaded and freed on request. Loading gives the window the
// picture's size. Without a picture the children aren't drawn either.
class ChunkedImageWindow : public Window {
public:
    // Both free the picture that is loaded.
    void setChunkedImageName(const std::string& newFolder, const std::string& newName);
    void setNonChunkedName(const std::string& newFolder, const std::string& newName); // one file
    std::string getNonChunkedName() const { return isChunked ? std::string() : name; }

    void setUseHalfResolution(bool half) { useHalfResolution = half; } // for the next load
    void setStretchSize(int width, int height); // in place of the picture's own, from now on

    void loadChunkedImage(); // no effect when loaded
    void unloadChunkedImage() { image.reset(); }
    bool hasChunkedImageLoaded() const { return image && image->isImageLoaded(); }

    void draw() override;

private:
    struct Size {
        int width;
        int height;
    };

    void setPicture(const std::string& newFolder, const std::string& newName, bool chunked);

    std::string folder;
    std::string name;
    bool isChunked = true;
    std::optional<ChunkedImage> image;
    std::optional<Size> stretchSize;
    bool useHalfResolution = display.isHalfSize;
};

}
