#pragma once

#include "platform/KObjectBase.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// A picture in memory: bytes red, green, blue, alpha, rows from top to bottom without padding.
class KImage : public KObjectBase {
public:
    using Pixels = std::vector<std::uint32_t>;
    enum Format : long { formatUnknown = -1, formatBmp = 0 };

    // Takes width x height pixels; any other number leaves the image empty.
    void setPixels(unsigned width, unsigned height, bool alpha, Pixels pixels);
    void freeImage() { pixels.clear(); }

    unsigned getImageWidth() const { return imageWidth; }
    unsigned getImageHeight() const { return imageHeight; }
    bool hasAlphaChannel() const { return alphaChannel; }
    const Pixels& getPixels() const { return pixels; }

    static long detectFormat(const char* file) { return formatUnknown; }
    bool decodeImage(long format, std::string_view file) { return false; } // the host decodes
    [[nodiscard]] bool encodeImage(long format, std::string& file) const;  // BMP only

    // Resampling averages four neighbours for each new pixel. The second form is for half the size,
    // rounded up, and less.
    void resampleImage(unsigned width, unsigned height);
    void resampleImageHalf(unsigned width, unsigned height);

private:
    template <class Sample>
    void resample(unsigned width, unsigned height, Sample sample);

    unsigned imageWidth = 0;
    unsigned imageHeight = 0;
    bool alphaChannel = false; // the pixels carry real alpha
    Pixels pixels;
};
