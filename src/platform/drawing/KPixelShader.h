#pragma once

#include "platform/KList.h"

// A custom pixel shader. This platform draws only with the host's own shaders, so loading always
// fails.
class KPixelShader : public KObjectListable {
public:
    bool loadPixelShader(const char* file) { return false; }
    void freePixelShader() {}
    void setPixelShader() {}
    static void clearPixelShader() {}
    void setPixelShaderParam(long parameter, const float* values) {}
};
