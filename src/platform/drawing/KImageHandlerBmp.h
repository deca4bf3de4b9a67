#pragma once

#include "platform/KObjectBase.h"

#include <string>
#include <string_view>

class KImage;

// Reads and writes one kind of picture file.
class KImageHandler : public KObjectBase {
public:
    // Leaves the image unchanged on failure.
    virtual bool decode(std::string_view file, KImage& image) = 0;
    virtual bool encode(std::string& file, const KImage& image) = 0;
};

// Windows bitmaps: written with 24 bits a pixel, or 32 with alpha; read with 1 to 32 bits, plain, in runs
// or with the usual bit masks, as long as the file holds what its headers say.
class KImageHandlerBmp : public KImageHandler {
public:
    bool decode(std::string_view file, KImage& image) override;
    bool encode(std::string& file, const KImage& image) override;
};
