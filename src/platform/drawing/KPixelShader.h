#pragma once

#include "platform/KList.h"

// A pixel program of the player's graphics card. This platform draws with the host's own program
// only, so none ever loads.
class KPixelShader : public KObjectListable {
public:
    bool loadPixelShader(const char* file) { return false; }
    void freePixelShader() {}
    void setPixelShader() {}
    static void clearPixelShader() {}
    void setPixelShaderParam(long parameter, const float* values) {}
};
