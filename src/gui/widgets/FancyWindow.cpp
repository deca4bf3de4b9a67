/*
 * Draws framed windows with an optional title and lets the player drag them by the top. The window
 * type picks the cells, the title font and one of two frames; another type has neither frame nor
 * font. draw puts the filling, frame and title below the children, faded by the window's opacity.
 * setTitle measures the title at the current width, so the window needs its size first. A press
 * records where a drag starts, and the drag messages work from there.
 */
#include "gui/widgets/FancyWindow.h"

#include "core/math/Random.h"
#include "core/text/Text.h"
#include "graphics/images/ImageMaps.h"
#include "graphics/text/Font.h"
#include "graphics/text/Fonts.h"
#include "gui/Palette.h"
#include "gui/widgets/Graphic.h"
#include "gui/widgets/WidgetDrawing.h"
#include "profile/Options.h"

namespace BGUI {

namespace {

constexpr int dragBandHeight = 30; // pixels along the top, by which the window is dragged

constexpr int smallOverhang = 4; // how far the small frame's edges stand out

constexpr int titleMargin = 20; // on both sides
constexpr int titleStyle = 2;   // centred lines
constexpr int fixedTitleBottom = 63;
constexpr int borderWidth = 16;
constexpr int rivetDistance = 40; // about
constexpr int outsideWidth = 32;  // of the main menu's frame

}

FancyWindow::FancyWindow(int windowType, bool hasTitle, const std::string& title)
    : windowType(windowType),
      hasTitle(hasTitle),
      title(title)
{
    if (windowType == small) {
        bigCorner = CellImage("gui_small_window_bigtopleft");
        middleCorner = CellImage("gui_small_window_midtopleft");
        topEdge = CellImage("gui_small_window_edge_top");
        leftEdge = CellImage("gui_small_window_edge_left");
        background = CellImage("gui_small_window_fill");
    } else if (windowType == big) {
        bigCorner = CellImage("blue_border_corner");
        rivet = CellImage("rivet_blue");
    }
}

FancyWindow::~FancyWindow() = default;

// Null for a type other than small or big. getTitleHeight doesn't check for that, so its callers
// must have one of the two.
Font* FancyWindow::getTitleFont() const
{
    if (windowType == small)
        return Fonts::instance().getFont(FontSlot::normal);
    return windowType == big ? Fonts::instance().getFont(FontSlot::title) : nullptr;
}

int FancyWindow::getTitleHeight() const
{
    const Font& font = *getTitleFont();
    // Margins, style and kerning must match the call in drawTitleBig, or the lines would break
    // differently from what was measured.
    return font.getMultilineHeight(title, getLeft() + titleMargin, getRight() - titleMargin, 0,
                                   titleStyle, font.getKerning(), -1);
}

void FancyWindow::setTitle(const std::string& newTitle)
{
    constexpr int spaceAroundTitle = 24;

    title = stringToUpper(newTitle);
    hasTitle = !title.empty();
    // The line goes below the wrapped title: a title 40 pixels high puts it at 64.
    if (hasTitle && getTitleFont())
        titleLinePosY = getTitleHeight() + spaceAroundTitle;
}

void FancyWindow::setTitleLinePosY(int y)
{
    titleLinePosY = y;
    // From now on drawTitleBig ends the text at fixedTitleBottom, wherever the line is.
    titleLinePosFixed = true;
}

int FancyWindow::getTitleRight() const
{
    const Font* font = getTitleFont();
    return (getLeft() + getRight()) / 2 + (font ? font->getStringWidth(title) / 2 : 0);
}

void FancyWindow::addGraphic(const std::string& cellName, const Colour& colour, int x, int y,
                             int horizontalAlign, int verticalAlign)
{
    auto graphic = std::make_unique<Graphic>();
    graphic->setCellPair(ImageMaps::instance().getPair(cellName));
    graphic->setColour(colour.r, colour.g, colour.b, colour.a);
    graphic->setAlign(horizontalAlign, verticalAlign);
    graphic->setPixAlPos(x, y);
    graphic->setNeverContains(true);
    // The window gets a plain pointer while graphics owns the object. This must come before the
    // move, which leaves graphic null.
    addWindow(graphic.get());
    graphics.push_back(std::move(graphic));
}

Colour FancyWindow::getRandomColour(TRandom& random)
{
    // Uses 53 random bits, as many as a double holds.
    const auto channel = [&] {
        // 27 high and 26 low bits make a fraction from 0 up to 1, which is then squeezed into 0.4
        // to 1. With high at 2^26 and low at 0 the fraction is 0.5 and the channel 0.7.
        const double high = random.Rand32() >> 5;
        const double low = random.Rand32() >> 6;
        return static_cast<float>(0.4 + 0.6 * (high * 0x1p26 + low) * 0x1p-53);
    };
    // Separate statements fix the order of the random draws. C++ leaves the order of evaluating
    // arguments open, so calls inside the constructor's brackets could swap the channels.
    const float red = channel();
    const float green = channel();
    const float blue = channel();
    return Colour(red, green, blue, 1);
}

void FancyWindow::draw()
{
    drawFancyParts();
    Window::draw();
}

void FancyWindow::drawFancyParts()
{
    if (windowType == small)
        drawFancyPartsSmall();
    else if (windowType == big)
        drawFancyPartsBig();
}

// One corner and two edges, flipped, make the whole frame. It stands out on every side.
void FancyWindow::drawFancyPartsSmall()
{
    const Colour tint = grey(1, getOpacity());
    const ClipRect area = screenRect(*this);
    if (fillBackground)
        background.drawTiles(area, tint);

    // The sides run from the lower end of the top corners to the upper end of the bottom ones, so
    // they fit either corner size.
    const int sidesTop = drawSmallEdge(false, useBigOnTop);
    const int sidesBottom = drawSmallEdge(true, useBigOnBottom);
    leftEdge.drawColumn(area.left - smallOverhang, sidesTop, sidesBottom, tint);
    leftEdge.drawColumn(area.right + smallOverhang - leftEdge.getWidth(), sidesTop, sidesBottom,
                        tint, {.x = true});
    if (hasTitle)
        drawTitleSmall();
}

// Draws two corners and the edge between them. Returns where the sides continue.
int FancyWindow::drawSmallEdge(bool atBottom, bool useBigCorner)
{
    const Colour tint = grey(1, getOpacity());
    const CellImage& corner = useBigCorner ? bigCorner : middleCorner;
    // Corners stand out a little further than the edges, which use smallOverhang. For a window
    // from 100 to 300 and a big corner 20 wide, the corners start at 94 and 286, and the edge
    // fills 114 to 286.
    const int overhang = useBigCorner ? 6 : 5;
    const int left = getLeft() - overhang;
    const int right = getRight() + overhang - corner.getWidth();
    const int cornerY =
        atBottom ? getBottom() + overhang - corner.getHeight() : getTop() - overhang;
    const int edgeY =
        atBottom ? getBottom() + smallOverhang - topEdge.getHeight() : getTop() - smallOverhang;

    corner.draw(left, cornerY, tint, {.y = atBottom});
    corner.draw(right, cornerY, tint, {.x = true, .y = atBottom});
    topEdge.drawRow(left + corner.getWidth(), right, edgeY, tint, {.y = atBottom});
    return atBottom ? cornerY : cornerY + corner.getHeight();
}

void FancyWindow::drawTitleSmall()
{
    Font& font = *getTitleFont();
    setColour(font, faded(Colour(Palette::titleShadowColourR, Palette::titleShadowColourG,
                                 Palette::titleShadowColourB, Palette::titleShadowColourA),
                          getOpacity()));
    // The shadow lies one pixel up and left, and has to be drawn first to end up behind the title.
    font.drawStringCentered(title, getLeft() - 1, getRight() - 1, getTitleTop() - 1);
    setColour(font, faded(Colour(Palette::titleColourR, Palette::titleColourG,
                                 Palette::titleColourB, Palette::titleColourA),
                          getOpacity()));
    font.drawStringCentered(title, getLeft(), getRight(), getTitleTop());
}

void FancyWindow::drawFancyPartsBig()
{
    static const Colour backgroundColour("dbc400");

    const int outside = mainMenuOutside ? outsideWidth : 0;
    const Options& options = Options::instance();
    // A window that fills the options' height loses its top and bottom borders, one that fills
    // only the width its sides. Full height rules out full width, so at least one pair is left.
    // With a height of 768 in the options, a main menu frame 800 high counts as full.
    const bool isFullHeight = getPixHeight() - outside >= options.getHeight();
    const bool isFullWidth = !isFullHeight && getPixWidth() - outside >= options.getWidth();
    const bool onTopAndBottom = forceAllSides || !isFullHeight;
    const bool onSides = forceAllSides || !isFullWidth;

    if (fillBackground)
        fillRect({getLeft() + borderWidth, getTop() + borderWidth, getRight() - borderWidth,
                  getBottom() - borderWidth},
                 faded(backgroundColour, getOpacity()));
    drawBorder(onTopAndBottom, onSides);
    drawRivets(onTopAndBottom, onSides);
    if (hasTitle)
        drawTitleBig();
}

// Corners stand where two sides meet. The sides go on below them up to where the frame turns: a scaled
// corner has soft edges, through which dashes of what lies behind the window would show.
void FancyWindow::drawBorder(bool onTopAndBottom, bool onSides)
{
    static const Colour borderColour("65768b");

    const Colour colour = faded(borderColour, getOpacity());
    const auto [left, top, right, bottom] = screenRect(*this);
    const bool hasCorners = onTopAndBottom && onSides;
    // Leaves the corner squares to the corner cells and keeps two strips from overlapping there,
    // which would show while the window is translucent. A window from 0 to 200 gets a top strip
    // from 16 to 184.
    const int turn = hasCorners ? borderWidth : 0;

    if (onTopAndBottom) {
        fillRect({left + turn, top, right - turn, top + borderWidth}, colour);
        fillRect({left + turn, bottom - borderWidth, right - turn, bottom}, colour);
    }
    if (onSides) {
        fillRect({left, top + turn, left + borderWidth, bottom - turn}, colour);
        fillRect({right - borderWidth, top + turn, right, bottom - turn}, colour);
    }
    if (hasCorners) {
        const int width = bigCorner.getWidth();
        const int height = bigCorner.getHeight();
        const Colour tint = grey(1, getOpacity());
        bigCorner.draw(left, top, tint);
        bigCorner.draw(right - width, top, tint, {.x = true});
        bigCorner.draw(right - width, bottom - height, tint, {.x = true, .y = true});
        bigCorner.draw(left, bottom - height, tint, {.y = true});
    }
}

// Spaces the rivets evenly between the corners, whether or not the corners are drawn.
void FancyWindow::drawRivets(bool onTopAndBottom, bool onSides)
{
    const Colour tint = grey(1, getOpacity());
    const auto [left, top, right, bottom] = screenRect(*this);
    const int corner = bigCorner.getWidth();
    const auto along = [&](int start, int end, int rivetSize, auto drawAt) {
        // From 0 to 400 with corners 40 wide the span is 312, which rounds to 8 steps of 39 and so
        // 9 rivets. A span of 19 rounds to 0 steps: one rivet at the start, and no division by
        // zero.
        const int span = end - start - 2 * corner - 8;
        const int count = static_cast<int>(span / static_cast<double>(rivetDistance) + 0.5);
        const int step = count > 0 ? span / count : 0;
        for (int i = 0; i <= count; ++i)
            drawAt(start + corner - rivetSize / 2 + 5 + i * step);
    };

    if (onTopAndBottom)
        along(left, right, rivet.getWidth(), [&](int x) {
            rivet.draw(x, top + 3, tint);
            rivet.draw(x, bottom - 13, tint);
        });
    if (onSides)
        along(top, bottom, rivet.getHeight(), [&](int y) {
            rivet.draw(left + 3, y, tint);
            rivet.draw(right - 13, y, tint);
        });
}

void FancyWindow::drawTitleBig()
{
    static const Colour lineColour("bca800");

    Font& font = *getTitleFont();
    font.setColour(1, 1, 1, getOpacity());
    // The text hangs upwards from here. After setTitle with a height of 40, titleLinePosY is 64,
    // so the text starts at 24 and ends at the line.
    const int titleBottom = titleLinePosFixed ? fixedTitleBottom : titleLinePosY;
    font.drawMultiline(title, getLeft() + titleMargin, getRight() - titleMargin,
                       getTop() + titleBottom - getTitleHeight(), titleStyle, font.getKerning(),
                       -1);

    const int line = getTop() + titleLinePosY;
    fillRect({getLeft() + borderWidth, line, getRight() - borderWidth, line + 2},
             faded(lineColour, getOpacity()));
}

void FancyWindow::messageMousePressed(int x, int y, int button)
{
    const int ownY = pixParToCurY(y);
    // Decided anew at each press, in the window's own pixels: rows 0 to 29 start a drag.
    dragging = draggable && ownY >= 0 && ownY < dragBandHeight;
    dragStartX = x;
    dragStartY = y;
    dragStartAlPosX = horizontal.pixAlPos;
    dragStartAlPosY = vertical.pixAlPos;
    Window::messageMousePressed(x, y, button);
}

void FancyWindow::messageMouseDrag(int x, int y, int button, bool moved)
{
    // Works from the start of the drag instead of the last message, so no error adds up. Pressed
    // at 100 with the position at 20, a pointer at 130 gives 50.
    if (dragging)
        setPixAlPos(x + dragStartAlPosX - dragStartX, y + dragStartAlPosY - dragStartY);
    Window::messageMouseDrag(x, y, button, moved);
}

}
