#pragma once

#include "core/Singleton.h"

#include <memory>
#include <string>

namespace BGUI {
class Font;
}

// A line of text for a platform that can draw during the first load. It has a font of its own, since
// the shared fonts may not be loaded yet.
class InitialLoadingGraphic : public BGUI::Singleton<InitialLoadingGraphic> {
public:
    void draw(double red, double green, double blue);

private:
    friend class BGUI::Singleton<InitialLoadingGraphic>;
    InitialLoadingGraphic();
    ~InitialLoadingGraphic();

    std::string text;
    std::unique_ptr<BGUI::Font> font;
};
