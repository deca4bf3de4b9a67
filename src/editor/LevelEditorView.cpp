/*
 * Shows the edited level and the other sub-levels around it, and converts points between the
 * screen and the selected layer. The editor's camera is the shared state: panning and zooming
 * change it, getLayerView turns it into the view of one layer, and getSubLevelCamera derives from
 * it a camera for another sub-level. A frame is drawn from back to front, first the levels, then
 * the overlays, then the base screen. The timed updates of background and water advance by the
 * frame time and are separate from drawing.
 */
#include "editor/LevelEditor.h"

#include "core/math/RandomNumbers.h"
#include "core/time/Timer.h"
#include "editor/Keys.h"
#include "editor/tools/ToolRuler.h"
#include "effects/water/WaveEngine.h"
#include "graphics/Shapes.h"
#include "gui/Manager.h"
#include "gui/input/Input.h"
#include "profile/DeveloperSwitches.h"
#include "profile/Options.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/MultiLevel.h"
#include "world/elements/ElementWater.h"
#include "world/elements/ShapedElement.h"
#include "world/physics/ShapeDefs.h"

using BGUI::Vector2d;

namespace {

constexpr double leastShownOpacity = 0.01; // of another sub-level

DisplayRect wholeScreen()
{
    return {0, 0, Options::instance().getWidth(), Options::instance().getHeight()};
}

bool canDrawLevel(const SpriteCamera& camera)
{
    // Both limits are exclusive. The same test guards water updates and drawing, so water that
    // would be out of range isn't simulated for the view either.
    return camera.getZoom() > 0.01 && camera.getZoom() < 500;
}

void updateWater(const Level& level, const SpriteCamera& camera)
{
    WaveEngine* waves = waveEngineOf(level);
    if (!waves || !canDrawLevel(camera))
        return;
    waves->setCameraCenterX(camera.getPos().x);
    waves->update(ElementEngine::plainView(camera, {}).getMatrix(), camera.getPos());
}

// Player starts, emitters, and walls and areas without shapes draw nothing.
bool isUnseen(Element& element)
{
    // For a shaped element the shapes alone decide; the tests below are not reached.
    if (const auto* shaped = dynamic_cast<const ShapedElement*>(&element))
        return shaped->getShapeDefs()->getShapes().empty();
    return element.getElementType() == ElementType::gooStart ||
           (element.asEntity() && element.asEntity()->hasEntityEmitter());
}

void frameUnseenElements(const Layer& layer, const SpriteToScreen& view)
{
    Layer::ElementPointers elements;
    // Asks only for elements within the view's edges, given in the layer's own coordinates. Their
    // order doesn't matter for frames.
    layer.getUnsortedElements(
        {view.getSpriteLeft(), view.getSpriteTop(), view.getSpriteRight(), view.getSpriteBottom()},
        elements);
    for (Element* element : elements) {
        if (!isUnseen(*element))
            continue;
        const WorldBox box = element->getExtent();
        BGUI::Shapes::instance().drawRectEdge(&view, box.left, box.top, box.right, box.bottom, 1,
                                              0.5, 0, 1);
    }
}

}

SpriteToScreen LevelEditor::getLayerView(int index) const
{
    const DisplayRect screen = wholeScreen();
    SpriteToScreen view;
    if (const Layer* layer = getLayer(index))
        view.setToCameraLayer(editorCamera, *layer, 0, 0, screen.width, screen.height, {});
    else
        view.setToCamera(editorCamera, 1, 1, 0, 0, screen.width, screen.height, false, {});
    return view;
}

Vector2d LevelEditor::screenToSpriteCurrentLayer(const Vector2d& point) const
{
    // Without a selected layer the point comes back unconverted, and the caller can't tell this
    // from the result.
    if (getSelectedLayer() < 0)
        return point;
    const SpriteToScreen view = getLayerView(getSelectedLayer());
    return {view.screenToSpriteX(point.x), view.screenToSpriteY(point.y)};
}

Vector2d LevelEditor::spriteToScreenCurrentLayer(const Vector2d& point) const
{
    if (getSelectedLayer() < 0)
        return point;
    // Uses the same view as screenToSpriteCurrentLayer, so the two undo each other as long as
    // camera and selected layer don't change.
    const SpriteToScreen view = getLayerView(getSelectedLayer());
    return {view.spriteToScreenX(point.x), view.spriteToScreenY(point.y)};
}

void LevelEditor::setGrid(const Grid& newGrid)
{
    grid = newGrid;
    grid.x.normalise();
    grid.y.normalise();
}

void LevelEditor::setZoom(double zoom)
{
    constexpr double farthest = 1e6; // far beyond what is drawn; it keeps the coordinates finite
    editorCamera.setZoom(std::min(zoom, farthest));
    // Read back from the camera, so that actual and desired zoom are equal after this call.
    editorCamera.setDesiredZoom(editorCamera.getZoom());
}

void LevelEditor::panWithKeys()
{
    constexpr double pixelsPerSecond = 600;
    const auto held = [](int key) { return BGUI::Input::instance().isDown(key) ? 1 : 0; };
    // The zoom converts pixels to level units, so that the picture moves at the same speed on the
    // screen at any zoom. At zoom 2 and a frame of 0.01 seconds the step is 12 units, or 120 with
    // the F key held.
    const double step = editorCamera.getZoom() * pixelsPerSecond * BGUI::Timer::dt *
                        (held(letterKey('F')) ? 10 : 1);
    // Opposite keys cancel each other, as 1 - 1 is 0.
    editorCamera.moveCameraBy(step * (held(keyRight) - held(keyLeft)),
                              step * (held(keyDown) - held(keyUp)));
}

void LevelEditor::updateBackground()
{
    // The timer runs down only while rainbow is on. It is set anew rather than added to, so a long
    // frame gives one new colour and not several.
    if (rainbow && (rainbowTimer -= BGUI::Timer::dt) <= 0) {
        using BGUI::randomFloat0to1;
        backgroundColour = {randomFloat0to1(), randomFloat0to1(), randomFloat0to1(), 1};
        rainbowTimer = 0.15;
    }
    BGUI::Manager::instance().setFillBack(backgroundColour.r, backgroundColour.g,
                                          backgroundColour.b);
}

void LevelEditor::updateWaveEngine()
{
    constexpr double rebuildSeconds = 5;
    if (!level)
        return;
    // Time counts only while updateWave is set. The rebuild comes before the updates below, which
    // then already work with the new pools.
    if (updateWave && (waveRebuildTimer += BGUI::Timer::dt) > rebuildSeconds) {
        waveRebuildTimer = 0;
        rebuildWater();
    }

    updateWater(*level, editorCamera);
    for (int i = 0; multiLevel && i < multiLevel->getNumLevels(); ++i) {
        const Level& other = *multiLevel->getLevel(i);
        // The edited level has had its update with the editor's own camera. Sub-levels too faint
        // for drawOtherSubLevel to draw are left out.
        if (&other != level && other.editorOpacity > leastShownOpacity)
            updateWater(other, getSubLevelCamera(i, other.editorOpacity));
    }
}

void LevelEditor::rebuildWater()
{
    // Needs a level; updateWaveEngine has checked that before it calls.
    LevelWater* water = level->getWaveEngine();
    if (!water)
        return;

    // Without this the water regions would be added again on top of the pools from the last
    // rebuild.
    water->clearPools();
    ElementEngine::Elements elements;
    getElementEngine()->getAllElements(elements);
    for (const std::shared_ptr<Element>& element : elements)
        if (const auto* region = dynamic_cast<const ElementWater*>(element.get()))
            water->addElementWater(*region, *level);
}

// Returns a camera that shows the same place of the sea in another sub-level.
SpriteCamera LevelEditor::getSubLevelCamera(int index, double opacity) const
{
    SpriteCamera camera;
    camera.setIsLevelEditor(true);
    camera.setLevel(multiLevel->getLevel(index));
    camera.setPos(multiLevel->convertLevelPoint(editorCamera.getPos(), currentLevelIndex, index));
    // Zoom is converted as a distance because it is level units per pixel; both sub-levels then
    // show the same stretch of sea across the screen.
    camera.setZoom(
        multiLevel->convertLevelDistance(editorCamera.getZoom(), currentLevelIndex, index));
    camera.setDesiredZoom(camera.getZoom());
    camera.setOpacity(opacity);
    return camera;
}

void LevelEditor::draw()
{
    if (level)
        drawLevels();
    drawOverlays();
    EditorScreen::draw();
}

void LevelEditor::drawLevels()
{
    if (canDrawLevel(editorCamera)) {
        const std::vector<bool> visible = getVisibleLayers();
        // The tool's exclusions hold for the two draws below and are cleared right after, so they
        // don't pile up from frame to frame.
        editorCamera.addDontDrawElements(currentTool->getDontDrawElements());
        getElementEngine()->drawDontDrawAboveLayers(editorCamera, wholeScreen(), {}, &visible);
        getElementEngine()->drawDrawAboveLayers(editorCamera, wholeScreen(), {}, &visible);
        editorCamera.clearDontDrawElements();

        // The flags in visible are indexed by layer number. Frames come after both draws, so no
        // element covers them.
        for (int i = 0; i < getNumLayers(); ++i)
            if (visible[i])
                frameUnseenElements(*getLayer(i), getLayerView(i));
    }

    // Starts at -1 without a multi-level, so nothing runs. Going down puts lower indices on top.
    // This stands outside the zoom test above because another sub-level can be in range when the
    // edited one isn't.
    for (int i = multiLevel ? multiLevel->getNumLevels() - 1 : -1; i >= 0; --i)
        if (i != currentLevelIndex)
            drawOtherSubLevel(i);
}

void LevelEditor::drawOtherSubLevel(int index)
{
    const Level& other = *multiLevel->getLevel(index);
    SpriteCamera camera = getSubLevelCamera(index, other.editorOpacity);
    if (!canDrawLevel(camera))
        return;

    if (other.editorOpacity > leastShownOpacity)
        other.getElementEngine()->draw(camera, wholeScreen(), {});
    // Transfers have their own opacity, so they can show while the sub-level itself is hidden.
    // Only sub-levels with a lower index qualify, and the difference is then positive: from index
    // 1 to current index 3 it is 2.
    if (other.editorTransferOpacity > leastShownOpacity && index < currentLevelIndex) {
        camera.setOpacity(other.editorTransferOpacity);
        other.getElementEngine()->drawTransfers(currentLevelIndex - index, camera, wholeScreen());
    }
}

void LevelEditor::drawOverlays()
{
    BGUI::Shapes& shapes = BGUI::Shapes::instance();
    const SpriteToScreen view = getLayerView(getSelectedLayer());

    currentTool->draw(view);
    toolRuler->drawFromEditor(view);
    if (grid.show)
        grid.draw(view);
    if (level && level->sideScroll && developerSwitches.showCollisionInfo) {
        // The height is converted to the screen here, as the line is drawn without a view and
        // spans the screen's full width.
        const double y = view.spriteToScreenY(level->waterLevel);
        shapes.drawLine(nullptr, 0, y, wholeScreen().width, y, 0, 0, 1, 1);
    }
    if (level)
        level->drawLevelEdge(view);
    shapes.drawDelayDraws(&view);
}
