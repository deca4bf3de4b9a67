#pragma once

#include "gui/buttons/ButtonLooks.h"
#include "gui/widgets/CellImage.h"

#include <string>

namespace BGUI {

// The game's standard button: a caption, with or without an icon, on a body as wide as the button.
// Its height is that of its type, whatever is asked for.
class TextButton : public Button {
public:
    enum BUTTON_TYPE : int { normal = 0, small = 1 };

    explicit TextButton(int buttonType);

    void setText(const std::string& caption) { text = caption; }
    const std::string& getText() const { return text; }
    void setDrawUsingMultiline(bool on) { drawUsingMultiline = on; } // wraps the caption
    bool getDrawUsingMultiline() const { return drawUsingMultiline; }

    void setIconCellPair(const ImageMapCellPair* pair) { icon = CellImage(pair); } // or none
    void setIconImageMap(ImageMap* map) { icon = CellImage(map, icon.getCell()); }
    void setIconImageMapCell(int cell) { icon = CellImage(icon.getImageMap(), cell); }

    // The body by cell names.
    void setUpGraphics(const std::string& left, const std::string& fill, const std::string& right);
    void setDownGraphics(const std::string& left, const std::string& fill,
                         const std::string& right);
    void setOverGraphics(const std::string& left, const std::string& fill,
                         const std::string& right);
    void setDisabledGraphics(const std::string& left, const std::string& fill,
                             const std::string& right);

    // Tints the body; the down colour tints the caption too.
    void setUpColor(double r, double g, double b, double a);
    void setDownColor(double r, double g, double b, double a);
    void setOverColor(double r, double g, double b, double a);
    void setDisabledColor(double r, double g, double b, double a);

    void setPixHeight(int) override;
    void draw() override;

private:
    struct Look {
        BarImage body;
        Colour tint;
    };

    void drawIconAndCaption();
    void drawCaption(int x, int y, int shift, const Colour& colour);

    const int buttonType;
    std::string text;
    bool drawUsingMultiline = false;
    CellImage icon;
    ButtonLooks<Look> looks;
};

}
