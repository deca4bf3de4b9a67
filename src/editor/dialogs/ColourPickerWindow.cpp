/*
 * Edits a colour through four number fields, a hue bar and a square of saturation and value.
 * Typing in a field moves the cursors through setColourCursorAndTexture; dragging goes the other
 * way, setting the cursors and writing the resulting colour to the fields. The square's picture
 * depends on the hue and is rebuilt when that changes, while the bar's picture is the same for
 * every colour.
 */
#include "editor/dialogs/ColourPickerWindow.h"

#include "core/text/Text.h"
#include "graphics/Shapes.h"
#include "gui/widgets/WidgetDrawing.h"
#include "platform/KTSL.h"
#include "platform/drawing/KGraphic.h"

using namespace BGUI;

namespace {

// In the window's own pixels.
constexpr int side = 256;
constexpr ClipRect square = {20, 60, 20 + side, 60 + side};
constexpr ClipRect bar = {280, 60, 300, 60 + side};
constexpr ClipRect newSwatch = {20, 340, 120, 370};
constexpr ClipRect oldSwatch = {20, 370, 120, 400};

// The edges themselves are outside: for the square, x counts from 21 to 275.
bool isInside(const ClipRect& area, int x, int y)
{
    return x > area.left && x < area.right && y > area.top && y < area.bottom;
}

// The clamp lets a drag go on beyond the edge: 64 pixels give 0.25, while 300 give 1 and -5 gives
// 0.
float fraction(int pixels)
{
    return std::clamp(float(pixels) / side, 0.0f, 1.0f);
}

Colour fromHsv(float h, float s, float v, float alpha = 1)
{
    Colour colour;
    colour.setHSV(h, s, v, alpha);
    return colour;
}

template <class ColourAt>
std::unique_ptr<KGraphic> makePicture(const ClipRect& area, ColourAt colourAt)
{
    // The mask keeps a channel within its own eight bits when the four are packed. Red takes the
    // lowest byte, so pure red becomes 0xff0000ff.
    const auto byte = [](float channel) { return unsigned(channel * 255) & 255; };
    const int width = area.right - area.left;
    std::vector<unsigned> pixels;
    pixels.reserve(std::size_t(width) * side);
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < width; ++x) {
            const Colour c = colourAt(x, y);
            pixels.push_back(0xff000000 | byte(c.b) << 16 | byte(c.g) << 8 | byte(c.r));
        }

    // A failure gives a null picture, which drawPicture skips, so the fields and cursors work
    // without it.
    auto picture = KTSL::createKGraphic();
    if (!picture || !picture->makePictureFromArray(pixels.data(), width, side))
        return nullptr;
    return picture;
}

void drawPicture(KGraphic* picture, const ClipRect& area)
{
    if (picture)
        picture->blitAlphaRect(0, 0, area.right - area.left, side, area.left, area.top, false,
                               false);
}

}

ColourPickerWindow::ColourPickerWindow(Window& parent)
    : Form(parent, "colourpicker", "Colour", 430, 420)
{
    for (int i = 0; i < 4; ++i) {
        const std::string name(1, "RGBA"[i]);
        widgets.addLabel(name, {312, 60 + 25 * i});
        channels[i] = &widgets.addInput(name, {330, 60 + 25 * i}, 80,
                                        [this] { setColourCursorAndTexture(); });
        channels[i]->setFloatsOnly(true);
        channels[i]->setText("1.0");
    }
    addOkCancel([this] {
        if (okAction)
            okAction(getColour());
        return true;
    });
}

ColourPickerWindow::~ColourPickerWindow() = default;

void ColourPickerWindow::pick(const Colour& start, std::function<void(const Colour&)> onOk)
{
    okAction = std::move(onOk);
    // Black sets neither hue nor saturation, and a grey sets no hue, so without this reset such a
    // start colour would show the cursors of the previous pick.
    hue = saturation = value = 1;
    startColour = start;
    setColour(start);
    createHGraphic();
    // The call after this one rebuilds the square only if the hue moves visibly away from 1. For a
    // red start it does not, and the square would be missing or left from an earlier pick.
    createSvGraphic(start.getHue());
    setColourCursorAndTexture();
    open();
}

Colour ColourPickerWindow::getColour() const
{
    return {channels[0]->getTextFloat(), channels[1]->getTextFloat(), channels[2]->getTextFloat(),
            channels[3]->getTextFloat()};
}

void ColourPickerWindow::setColour(const Colour& colour)
{
    const float values[] = {colour.r, colour.g, colour.b, colour.a};
    for (int i = 0; i < 4; ++i)
        channels[i]->setText(doubleToString(values[i]));
}

void ColourPickerWindow::createHGraphic()
{
    huePicture = makePicture(bar, [](int, int y) { return fromHsv(1 - fraction(y), 1, 1); });
}

void ColourPickerWindow::createSvGraphic(float ofHue)
{
    svPicture = makePicture(
        square, [=](int x, int y) { return fromHsv(ofHue, fraction(x), 1 - fraction(y)); });
}

// Moves the cursors to the colour of the fields.
void ColourPickerWindow::setColourCursorAndTexture()
{
    const float oldHue = hue;
    const Colour colour = getColour();
    value = colour.getBrightness();
    // A black leaves both cursors where they were and a grey leaves the hue, so typing through
    // such a colour does not lose the user's place.
    if (!floatEqual(value, 0)) {
        saturation = colour.getSaturation();
        if (!floatEqual(saturation, 0))
            hue = colour.getHue();
    }

    const float change = std::abs(hue - oldHue); // the hues 0 and 1 look the same
    // From 0.2 to 0.3 the square is rebuilt; from 0.995 to 0 the change is 0.995 and the picture
    // stays.
    if (change > 0.01f && change < 0.99f)
        createSvGraphic(hue);
}

void ColourPickerWindow::messageMousePressed(int x, int y, int button)
{
    Form::messageMousePressed(x, y, button);
    // The press decides what a drag controls, even after the mouse leaves that area. The two areas
    // do not overlap, so at most one flag is set.
    draggingHue = isInside(bar, pixParToCurX(x), pixParToCurY(y));
    draggingSv = isInside(square, pixParToCurX(x), pixParToCurY(y));
}

void ColourPickerWindow::messageMouseDrag(int x, int y, int button, bool moved)
{
    Form::messageMouseDrag(x, y, button, moved);
    if (!moved)
        return;

    // Read before the fields are overwritten, since the alpha must survive the drag. A hue drag
    // also takes saturation and brightness from here, so on a grey it moves the hue cursor but the
    // colour stays grey.
    const Colour colour = getColour();
    const float height = 1 - fraction(pixParToCurY(y) - square.top);
    if (draggingHue) {
        hue = height;
        setColour(fromHsv(hue, colour.getSaturation(), colour.getBrightness(), colour.a));
        createSvGraphic(hue);
    } else if (draggingSv) {
        saturation = fraction(pixParToCurX(x) - square.left);
        value = height;
        setColour(fromHsv(hue, saturation, value, colour.a));
    }
}

void ColourPickerWindow::draw()
{
    Form::draw();

    const auto onScreen = [this](const ClipRect& area) { return moved(area, getLeft(), getTop()); };
    drawPicture(svPicture.get(), onScreen(square));
    drawPicture(huePicture.get(), onScreen(bar));
    drawCursors();
    fillRect(onScreen(newSwatch), getColour());
    fillRect(onScreen(oldSwatch), startColour);
    drawRectEdge(onScreen({newSwatch.left, newSwatch.top, oldSwatch.right, oldSwatch.bottom}),
                 grey(0, 1));
}

void ColourPickerWindow::drawCursors() const
{
    // Hue 1 is at the top, as in the picture: 0.75 lies 64 pixels below it. The dark copies, one
    // pixel off and drawn first, set the light marks off from bright colours.
    const int barY = getTop() + bar.top + int((1 - hue) * side);
    const ClipRect mark = {getLeft() + bar.left - 2, barY - 2, getLeft() + bar.right + 2, barY + 2};
    drawRectEdge(moved(mark, 1, 1), grey(0, 0.8));
    drawRectEdge(mark, grey(1, 1));

    const int x = getLeft() + square.left + int(saturation * side);
    const int y = getTop() + square.top + int((1 - value) * side);
    Shapes::instance().drawCircleEdge(nullptr, x + 1, y + 1, 4, 0, 0, 0, 0.8);
    Shapes::instance().drawCircleEdge(nullptr, x, y, 4, 1, 1, 1, 1);
}
