/*
 * Keeps the layers of a level in step with one physics world. Edits and searches check the layer
 * index here and leave the work to the layers; searches over several layers append their results
 * in layer order. Each update steps the physics, handles the contacts, purges, and only then
 * collects plain pointers to the elements that are due, so that the purge cannot leave one of them
 * dangling.
 */
#include "world/ElementEngine.h"

#include "core/math/ConvexPolygon.h"
#include "core/text/Text.h"
#include "core/time/Timer.h"
#include "graphics/SpriteToScreen.h"
#include "graphics/sprites/Sprite.h"
#include "host/Log.h"
#include "world/elements/ElementPosition.h"
#include "world/physics/PhysicsBody.h"

#include <cmath>
#include <utility>

using BGUI::Vector2d;

ElementEngine::ElementEngine(BGUI::Window* window)
    : window(window),
      world(std::make_shared<b2World>(b2Vec2(0, 0)))
{
    world->SetContactListener(&contactListener);
    world->SetContactFilter(&contactFilter);
    world->SetDebugDraw(&debugDraw);
}

ElementEngine::~ElementEngine()
{
    clear();
    // Box2D keeps plain pointers to these three members. Elements may still hold the world after
    // the engine is gone, so the pointers must not stay behind.
    world->SetContactListener(nullptr);
    world->SetContactFilter(nullptr);
    world->SetDebugDraw(nullptr);
}

Layer* ElementEngine::getLayer(int i) const
{
    return hasLayer(i) ? layers[i].get() : nullptr;
}

// A null layer is refused here and in addLayer, because the loops over the layers use each pointer
// unchecked. The layer that was at this index is destroyed.
void ElementEngine::setLayer(int i, std::unique_ptr<Layer> layer)
{
    if (hasLayer(i) && layer)
        layers[i] = std::move(layer);
}

Layer& ElementEngine::addLayer()
{
    layers.push_back(std::make_unique<Layer>(*this));
    layers.back()->setEditing(editing);
    return *layers.back();
}

void ElementEngine::addLayer(int i, std::unique_ptr<Layer> layer)
{
    // With three layers, an index of 7 is clamped to 3 and appends, while -2 is clamped to 0 and
    // inserts at the front.
    if (layer)
        layers.insert(layers.begin() + std::clamp(i, 0, getNumLayers()), std::move(layer));
}

std::unique_ptr<Layer> ElementEngine::removeLayer(int i)
{
    if (!hasLayer(i))
        return nullptr;
    std::unique_ptr<Layer> layer = std::move(layers[i]);
    layers.erase(layers.begin() + i);
    return layer;
}

void ElementEngine::clear()
{
    // Contacts go first, so that none is left waiting for elements that the next step lets go.
    contactListener.clearContacts();
    layers.clear();
    tileAnimations.clear();
}

// With three layers, layer 5 means the last one and is not logged; layer -1 also means the last
// one, but is logged. Without any layers the element is dropped, and postAddElement is not called.
void ElementEngine::addElement(const std::shared_ptr<Element>& element, int layer)
{
    if (layers.empty() || layer < 0)
        host::log(host::LogPriority::warning, "level",
                  element->getDebugName() + " was added to layer " + BGUI::intToString(layer) +
                      " of " + BGUI::intToString(getNumLayers()));
    if (layers.empty())
        return;
    (hasLayer(layer) ? layers[layer] : layers.back())->addElement(element);
    element->postAddElement();
}

int ElementEngine::removeElement(const std::shared_ptr<Element>& element)
{
    // Tries all layers with no slack before it widens the search in any of them. If both rounds
    // fail, nothing is removed and the result is the number of layers.
    for (const int slack : {0, 1})
        for (int i = 0; i < getNumLayers(); ++i)
            if (layers[i]->removeElement(element, slack)) {
                layers[i]->removeEmptyQuadtrees();
                return i;
            }
    return getNumLayers();
}

void ElementEngine::removeElement(const std::shared_ptr<Element>& element, int layer)
{
    constexpr int mostSlack = 9; // for an element that has moved without being re-filed

    if (!hasLayer(layer))
        return;
    // Starts with the narrowest search and widens it only as long as the element is not found.
    for (int slack = 0; slack <= mostSlack; ++slack)
        if (layers[layer]->removeElement(element, slack))
            break;
    layers[layer]->removeEmptyQuadtrees();
}

void ElementEngine::removeElementsAt(const Vector2d& point, int layer, double radius,
                                     Elements& removed)
{
    if (!hasLayer(layer))
        return;
    layers[layer]->removeElementsAt(point, radius, removed);
    layers[layer]->removeEmptyQuadtrees();
}

bool ElementEngine::findElement(const Element* element, int& layer, Quadtree*& node)
{
    for (layer = 0; layer < getNumLayers(); ++layer)
        if (layers[layer]->findElement(element, node))
            return true;
    // After a failed search the loop has left the number of layers here, which is no valid answer.
    layer = -1;
    return false;
}

int ElementEngine::findElementLayer(const Element* element)
{
    int layer = -1;
    Quadtree* node = nullptr;
    findElement(element, layer, node);
    return layer;
}

int ElementEngine::getNumElements() const
{
    int count = 0;
    for (const auto& layer : layers)
        count += layer->getNumElements();
    return count;
}

bool ElementEngine::isEmpty() const
{
    // A level without layers counts as empty.
    return std::all_of(layers.begin(), layers.end(),
                       [](const auto& layer) { return layer->isEmpty(); });
}

void ElementEngine::getAllEntities(Elements& found) const
{
    for (const auto& layer : layers)
        layer->getAllEntities(found);
}

void ElementEngine::getAllElements(Elements& found) const
{
    for (const auto& layer : layers)
        layer->getAllElements(found);
}

void ElementEngine::getElementsAt(const Vector2d& point, int layer, double radius, bool withinOnly,
                                  Elements& found) const
{
    if (hasLayer(layer))
        layers[layer]->getElementsAt(point, radius, withinOnly, found);
}

void ElementEngine::getElementsAtAllLayers(const Vector2d& point, double radius, bool withinOnly,
                                           Elements& found) const
{
    for (const auto& layer : layers)
        layer->getElementsAt(point, radius, withinOnly, found);
}

void ElementEngine::getUnsortedElementsCam(const SpriteCamera& camera, const DisplayRect& display,
                                           Elements& found) const
{
    for (const auto& layer : layers)
        layer->getUnsortedElementsCam(camera, display, found);
}

// Each layer sorts only its own elements, so the result as a whole follows the layer order first.
void ElementEngine::getSortedElementsCam(const SpriteCamera& camera, const DisplayRect& display,
                                         Elements& found) const
{
    for (const auto& layer : layers)
        layer->getSortedElementsCam(camera, display, found);
}

void ElementEngine::getVisualIntersecting(int x1, int y1, int x2, int y2, Elements& found,
                                          std::vector<int>& foundLayers,
                                          const LayerMask& mask) const
{
    // The corners may come in any order, as when a selection is dragged up or to the left.
    const auto [left, right] = std::minmax(x1, x2);
    const auto [top, bottom] = std::minmax(y1, y2);
    const ElementPosition origin; // the rectangle is in world coordinates
    BGUI::ConvexPolygon rectangle;
    rectangle.setElement(&origin);
    rectangle.createRect(left, top, right, bottom);
    const WorldBox box = {double(left), double(top), double(right), double(bottom)};

    for (int i = 0; i < getNumLayers(); ++i)
        if (isIn(mask, i)) {
            // Keeps foundLayers parallel to found: if layer 2 appends three elements, 2 is
            // appended three times. Both lists must have the same length on entry.
            const std::size_t before = found.size();
            layers[i]->getVisualIntersecting(box, rectangle, found);
            foundLayers.insert(foundLayers.end(), found.size() - before, i);
        }
}

void ElementEngine::update(std::span<const SpriteCamera* const> cameras)
{
    constexpr int velocityIterations = 8;
    constexpr int positionIterations = 3;

    world->Step(BGUI::Timer::fdt, velocityIterations, positionIterations);
    // Box2D locks its world during a step, so bodies cannot be created or destroyed in its
    // callbacks. Contacts are therefore handled once the step is over.
    contactListener.runContacts();
    removeWhatHasLeft();

    gatherDue(cameras);
    for (Element* element : due)
        if (!element->getRemoveFromEngine())
            element->update();
    for (const auto& [name, sprite] : tileAnimations)
        sprite->update();
}

void ElementEngine::removeWhatHasLeft()
{
    constexpr double interval = 10; // seconds
    constexpr WorldBox everywhere = {-1e6, -1e6, 1e6, 1e6};

    // A marked element can stay in its layer for about ten seconds, so code that walks the
    // elements in between has to check the mark itself.
    timeSincePurge += BGUI::Timer::dt;
    if (timeSincePurge < interval)
        return;
    timeSincePurge = 0;

    for (const auto& layer : layers) {
        layer->removeRemoveFromEngines(everywhere);
        layer->removeEmptyQuadtrees();
    }
}

// Stores what the cameras show in updateAreas, and collects each element that needs an update once.
void ElementEngine::gatherDue(std::span<const SpriteCamera* const> cameras)
{
    due.clear();
    for (const auto& layer : layers)
        layer->getAllUnsortedAlwaysUpdateElements(due);
    // Elements before this index update regardless of the cameras; those after it come from the
    // camera views. An index stays valid when the vector grows, which an iterator would not.
    const auto visible = static_cast<std::ptrdiff_t>(due.size());

    // The list is static, so it describes whichever engine was updated last.
    updateAreas.clear();
    for (const SpriteCamera* camera : cameras) {
        const SpriteToScreen view = plainView(*camera, {});
        const WorldBox& area =
            updateAreas.emplace_back(WorldBox{view.getSpriteLeft(), view.getSpriteTop(),
                                              view.getSpriteRight(), view.getSpriteBottom()});
        // Rounds outwards, so that a view from 10.4 to 99.2 is searched from 10 to 100.
        // updateAreas keeps the exact edges.
        const WorldBox box = {std::floor(area.left), std::floor(area.top), std::ceil(area.right),
                              std::ceil(area.bottom)};
        for (const auto& layer : layers)
            layer->getUnsortedVisUpdateElements(box, due);
    }
    if (cameras.size() < 2)
        return;

    // Several cameras may see the same element, and unique only drops neighbours. The pointer
    // breaks ties between equal priorities: A B A B becomes A A B B and then A B. The part before
    // visible is not compared, so the two layer queries must not return the same element.
    std::sort(due.begin() + visible, due.end(), [](const Element* a, const Element* b) {
        return std::pair(a->getDrawPriority(), a) < std::pair(b->getDrawPriority(), b);
    });
    due.erase(std::unique(due.begin() + visible, due.end()), due.end());
}
