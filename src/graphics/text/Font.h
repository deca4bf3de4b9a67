#pragma once

#include "graphics/ClipRect.h"

#include <memory>
#include <optional>
#include <string>

class KText;
class KTextFace;
class KTrueText;

namespace BGUI {

// One font of the game: an outline font, or a bitmap font whose glyphs are cut from a picture. Fonts
// are shared, so colour and kerning stay from the last user: set the colour before each draw.
// A font without a face draws nothing and measures 1 by 1. Positions are pixels of the screen.
class Font {
public:
    Font();
    ~Font();

    void loadTrueTypeFont(const std::string& file, double newKerning);

    // The glyph table lies beside the picture: "title.png" has "title.glyphs".
    void loadBitmapFont(const std::string& picture, double newKerning);

    const std::string& getFontName() const { return fontName; } // the file it was loaded from
    KTrueText* getKTrueText() const { return outline.get(); }

    void setColour(double r, double g, double b, double a);
    void setKerning(double pixels); // between characters, rounded
    double getKerning() const { return kerning; }

    void setHeightPix(int pixels); // of a bitmap font, only the reported line height
    void setHeightPt(int points);
    void addToYOffset(int character, int pixels); // moves one glyph of an outline font
    void setUseOffsetY(bool use);                 // of a bitmap font's glyph table

    // Makes drawStringFromLeft skip a text that sticks out of this rectangle above or below, or
    // lies completely beside it.
    void setClipping(bool on, int left, int top, int right, int bottom);

    int getHeightPix() const;
    int getStringWidth(const std::string& text) const;

    void drawStringFromLeft(const std::string& text, int x, int y);
    void drawStringFromRight(const std::string& text, int x, int y); // ends at x
    void drawStringFromRightF(const std::string& text, double x, double y);
    void drawStringCentered(const std::string& text, int x1, int x2, int y);
    void drawStringCenteredF(const std::string& text, double x1, double x2, double y);

    // Text wrapped between x1 and x2, from y down. Styles: 0 left, 1 right, 2 centred, 3 to 5
    // justified. A negative line pitch stands for the font's height.
    void drawMultiline(const std::string& text, int x1, int x2, int y, int style,
                       double lineKerning, double linePitch);
    int getMultilineHeight(const std::string& text, int x1, int x2, int y, int style,
                           double lineKerning, double linePitch) const;
    int getMultilineWidth(const std::string& text, int x1, int x2, int y, int style,
                          double lineKerning, double linePitch) const;

    static int dStyleToTslStyle(int style) { return style >= 1 && style <= 5 ? style : 0; }
    void createFontMap() {}

private:
    KTextFace* face() const; // null if nothing is loaded
    bool isClippedAway(const std::string& text, int x, int y) const;
    struct Column;
    int toFace(int position) const;
    int toFaceX(int x) const;
    Column toFace(int x1, int x2, int y, int style, double lineKerning, double linePitch) const;

    template <class Draw>
    void drawWithFace(Draw draw); // nothing without a face

    std::unique_ptr<KTrueText> outline; // at most one of these two
    std::unique_ptr<KText> bitmap;
    std::string fontName;
    int kerning = 0;
    int bitmapHeight = 0;
    int shift = 0; // to the right, of a bitmap font's texts; in pixels of the face
    std::optional<ClipRect> clip;
    double resolution = 1;     // of the display's size class when the font was loaded: 0.5, 1 or 2
    double positionFactor = 1; // from the screen to the face
    double widthFactor = 1;    // from the face to the screen
};

}
