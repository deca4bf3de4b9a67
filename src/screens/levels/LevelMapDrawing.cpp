/*
 * Draws a level page in two parts: `drawBackdrop` under the screen's children, and `draw` at the
 * map's place among them. The path is a strip of triangles coloured section by section from the
 * progress in `levels`; the glow, the level buttons and the bonus button follow in that order,
 * each over the one before. Path points are relative to the page, so `getOrigin` moves them to the
 * screen and lets them follow the scrolling. The alpha values carry the screen's opacity, so that
 * the map fades with it.
 */
#include "screens/levels/LevelMap.h"

#include "core/math/Numbers.h"
#include "core/text/Text.h"
#include "effects/water/TileImages.h"
#include "graphics/Shapes.h"
#include "graphics/text/Font.h"
#include "graphics/text/Fonts.h"
#include "gui/scrolling/TouchScrollArea.h"
#include "gui/widgets/Dialog.h"
#include "gui/widgets/WidgetDrawing.h"
#include "profile/Options.h"

using namespace BGUI;

namespace {

// A flash of 0 gives `colour` and 1 gives the default `Colour`; 0.25 mixes in a quarter of the
// latter.
Colour flashing(const Colour& colour, double flash)
{
    return Colour() * float(flash) + colour * float(1 - flash);
}

// At right angles to the line between two points, and half as long as a band is wide.
Vector2d halfAcross(const Vector2d& from, const Vector2d& to, double width)
{
    Vector2d along = to - from;
    along.normalize();
    // A line that runs right, along (1, 0), with a width of 8 gives (0, -4), which is four pixels
    // up on the screen.
    return Vector2d(along.y, -along.x) * (width / 2);
}

Vector2d centreOf(const Window& window)
{
    return Vector2d(window.getLeft() + window.getRight(), window.getTop() + window.getBottom()) *
           0.5;
}

}

double LevelMap::getConvertWindowScale()
{
    return Options::instance().useSmallScreen() ? 0.78125 : 1;
}

Vector2d LevelMap::getOrigin() const
{
    return Vector2d(content->getChildsParentAbsX(), content->getChildsParentAbsY());
}

// The bonus page has a sea of tiles and a title, which show through the clear parts of its picture.
void LevelMap::drawBackdrop()
{
    static const Colour titleColour("fff0a8");

    if (!isBonusPage)
        return;
    const int left = content->getChildsParentAbsX();
    // The tiles cover the whole scrolled width from the page's own left edge, so they move along
    // with the picture.
    const int width = scrollArea ? scrollArea->getContentWidth() : screen.getPixWidth();
    waterTile.drawTiles({left, screen.getTop(), left + width, screen.getBottom()},
                        grey(1, screen.getOpacity()));

    Font& font = *Fonts::instance().getFont(FontSlot::title);
    setColour(font, faded(titleColour, screen.getOpacity()));
    font.drawStringFromLeft(stringToUpper(localText("bonuslevelstitle")), left + 20,
                            screen.getTop() + 20);
}

// The second, wider and fainter band smooths the edge of the first.
void LevelMap::draw(const Highlight& highlight)
{
    drawPath(8, screen.getOpacity(), highlight);
    drawPath(9, screen.getOpacity() * 0.5, highlight);
    drawHighlightFlash(highlight);
    for (const LevelButton& level : levels)
        drawLevelButton(level);
    if (bonusButton.isVisible())
        bonusButton.draw();
}

// The colour of the path between a level and the next one.
Colour LevelMap::sectionColour(std::size_t after, const Highlight& highlight) const
{
    const LevelButton& level = levels[after];
    const std::size_t next = after + 1;
    // The section is open only if the level before it is completed, here or at a harder
    // difficulty, and the next button is enabled. The size test has to come first, since nothing
    // follows the last level.
    if (next == levels.size() || !(level.completed || level.completedHarder) ||
        !levels[next].button->isEnabled())
        return closedColour;
    // Only the section that leads to the highlighted level pulses, and it holds still while the
    // start panel is open.
    const bool flashes = static_cast<int>(next) == highlight.level && !highlight.isUnderPanel;
    return flashes ? flashing(openColour, highlight.flash) : openColour;
}

void LevelMap::drawPath(double width, double alpha, const Highlight& highlight)
{
    constexpr int steps = 1000;

    Matrix2d toScreen;
    toScreen.translate(getOrigin().x, getOrigin().y);
    // Room for two points per step, one on each edge of the band. If the strip cannot begin, the
    // connector is left out too.
    if (!band.begin(&TileImages::instance().getWhiteTile(), toScreen, 2 * steps))
        return;

    Colour colour = openColour;
    std::size_t level = 0;
    for (int i = 0; i < steps; ++i) {
        const double position = double(i) / steps;
        // Changes colour at the first step beyond a level. A level at 0.25 is passed at step 251,
        // because step 250 lies exactly on it. Step 0 has passed nothing and keeps the open
        // colour.
        if (level < levels.size() && position > levels[level].pathPosition)
            colour = sectionColour(level++, highlight);

        // The points are taken at the end of the step, so the last one reaches the end of the path
        // at 1.
        const Vector2d point = path.getPos(position + 1.0 / steps);
        const Vector2d side = halfAcross(path.getPos(position), point, width);
        // The edges have to alternate, as each triangle of the strip shares two points with the
        // one before.
        band.add(point + side, {0, 2 * position}, faded(colour, alpha));
        band.add(point - side, {1, 2 * position}, faded(colour, alpha));
    }
    band.draw();

    // Called from here, the connector gets the same two passes as the path, and so the same smooth
    // edge.
    if (bonusButton.isVisible())
        drawBonusConnector(width * getConvertWindowScale(), alpha, highlight);
}

void LevelMap::drawBonusConnector(double width, double alpha, const Highlight& highlight)
{
    const Colour colour =
        highlight.isOnBonusButton ? flashing(openColour, highlight.flash) : openColour;
    const Vector2d pathEnd = path.getPos(isBonusPage ? 0 : 1);
    const Vector2d from = getOrigin() + Vector2d(roundToInt(pathEnd.x), roundToInt(pathEnd.y));
    const Vector2d to = getOrigin() + bonusCentre;
    const Vector2d side = halfAcross(from, to, width);
    // The corners go round the quad: along one side to the button, then back along the other. A
    // different order would make the sides cross.
    Shapes::instance().drawFillQuad(nullptr, from.x + side.x, from.y + side.y, to.x + side.x,
                                    to.y + side.y, to.x - side.x, to.y - side.y, from.x - side.x,
                                    from.y - side.y, colour.r, colour.g, colour.b,
                                    colour.a * alpha);
}

void LevelMap::drawHighlightFlash(const Highlight& highlight)
{
    const auto drawGlow = [&](const Window& button, double size) {
        // With a centre at x 200 and a size of 90, the glow reaches from 155 to 245.
        const Vector2d centre = centreOf(button);
        const int left = roundToInt(centre.x - size / 2);
        const int top = roundToInt(centre.y - size / 2);
        glow.drawStretched({left, top, left + roundToInt(size), top + roundToInt(size)},
                           grey(1, highlight.flash * 0.7 * screen.getOpacity()));
    };

    if (highlight.isUnderPanel)
        return;
    // An index of -1 or past the end lights no level, and leaves the glow to the bonus button if
    // that is highlighted.
    if (highlight.level >= 0 && highlight.level < static_cast<int>(levels.size()))
        drawGlow(*levels[highlight.level].button, 90);
    else if (highlight.isOnBonusButton)
        drawGlow(bonusButton, 150 * getConvertWindowScale());
}

void LevelMap::drawLevelButton(const LevelButton& level)
{
    GraphicButton& button = *level.button;
    button.draw();
    if (level.medal == LevelDefinitions::noMedal)
        return;

    // The medal type is used as an index, so `medals` must keep its order of gold, silver, bronze.
    // The return above keeps `noMedal` from being used as one.
    const CellImage& medal = medals[level.medal];
    // Centred on the button, and darkened to 0.8 with it, the same factor as its down colour.
    medal.draw(button.getLeft() + (button.getPixWidth() - medal.getWidth()) / 2,
               button.getTop() + (button.getPixHeight() - medal.getHeight()) / 2,
               grey(button.getState() == Button::stateDown ? 0.8 : 1, screen.getOpacity()));
}
