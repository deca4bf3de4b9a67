/*
 * Files the elements of one layer by update type and passes each request on to the quadtrees it
 * concerns. The update type picks the tree on adding, finding and removing, so it must not change
 * while an element is filed. In the editor the priority table has to follow each addition and
 * removal. For drawing, the camera gives a view, the view a box, and the box the elements, which
 * are then sorted and drawn. Searches through several trees share one result or list.
 */
#include "world/Layer.h"

#include "core/math/Numbers.h"
#include "graphics/SpriteToScreen.h"
#include "world/ElementEngine.h"

#include <limits>

using BGUI::Vector2d;

namespace {

// What the view shows of the world, in whole units.
WorldBox boxOf(const SpriteToScreen& view)
{
    // A view from 10.4 to 99.6 gives a box from 10 to 100, so an edge moves by half a unit at
    // most.
    const auto rounded = [](double x) { return static_cast<double>(BGUI::roundToInt(x)); };
    return {rounded(view.getSpriteLeft()), rounded(view.getSpriteTop()),
            rounded(view.getSpriteRight()), rounded(view.getSpriteBottom())};
}

}

void Layer::setParallax(double x, double y)
{
    parallaxX = x;
    parallaxY = y;
}

Quadtree& Layer::getUpdateRoot(const Element& element)
{
    // The enum value is the index, so the values must stay within 0 to 2. Their order matters too:
    // entityRoots() takes the first two trees, and updateAlwaysUpdate() the first.
    return roots[static_cast<std::size_t>(element.getUpdateType())];
}

void Layer::addElement(const std::shared_ptr<Element>& element)
{
    getUpdateRoot(*element).addElement(element);
    if (!editing) {
        // The world must be known before the body is created in it.
        element->setb2world(engine.getB2World());
        element->createB2Body();
    } else if (std::shared_ptr<Element>& slot = byPriority[element->getDrawPriority()]; !slot) {
        // Looking up the priority creates a missing slot. One that was reserved by
        // createNewFrontPriority() or emptied by a removal is filled here, while a slot in use
        // keeps its element.
        slot = element;
    }
}

bool Layer::findElement(const Element* element, Quadtree*& node)
{
    return getUpdateRoot(*element).findElement(element, node);
}

Quadtree* Layer::findQuadtreeWithElement(const WorldBox& box, const Element* element)
{
    return getUpdateRoot(*element).findQuadtreeWithElement(box, element);
}

bool Layer::removeElement(const std::shared_ptr<Element>& element, int slack)
{
    if (!getUpdateRoot(*element).removeElement(element.get(), slack))
        return false;
    emptyPrioritySlot(*element);
    return true;
}

void Layer::removeElementsAt(const Vector2d& point, double radius, Elements& removed)
{
    // The list may already hold elements from elsewhere, and only the ones added here concern this
    // layer's priority table.
    const std::size_t firstNew = removed.size();
    for (Quadtree& root : roots)
        root.removeElementsAt(point, radius, removed);
    for (std::size_t i = firstNew; i < removed.size(); ++i)
        emptyPrioritySlot(*removed[i]);
}

void Layer::emptyPrioritySlot(const Element& element)
{
    // The entry stays with a null pointer, so users of the table must expect null. It also keeps
    // the number taken: once the front element at 7 is removed, the next new front priority is 8.
    // Using find() avoids creating entries in play, where the table isn't filled.
    if (const auto slot = byPriority.find(element.getDrawPriority()); slot != byPriority.end())
        slot->second.reset();
}

void Layer::addExtraPriorityGap(Element& element) const
{
    constexpr int gap = 1000;
    // Limits the value before adding, so the sum can't overflow. A priority of 5 becomes 1005, and
    // one within 1000 of the largest int becomes the largest int.
    if (!editing)
        element.setDrawPriority(
            std::min(element.getDrawPriority(), std::numeric_limits<int>::max() - gap) + gap);
}

int Layer::createNewFrontPriority()
{
    const int front = byPriority.empty() ? -1 : byPriority.rbegin()->first;
    // An empty table gives 0 and a front of 7 gives 8. A front below -1 also gives 0, so the
    // result is never negative. The upper limit keeps the addition from overflowing.
    const int priority = std::clamp(front, -1, std::numeric_limits<int>::max() - 1) + 1;
    // Reserves the number at once, so that a second call before any element is added gives the
    // next one.
    byPriority.try_emplace(priority);
    return priority;
}

int Layer::getNumElements() const
{
    int count = 0;
    for (const Quadtree& root : roots)
        count += root.getNumElements();
    return count;
}

bool Layer::isEmpty() const
{
    return std::all_of(roots.begin(), roots.end(), [](const auto& root) { return root.isEmpty(); });
}

bool Layer::noEmptyLeafQuadtree() const
{
    return std::all_of(roots.begin(), roots.end(),
                       [](const auto& root) { return root.noEmptyLeafQuadtree(); });
}

void Layer::getAllEntities(Elements& found) const
{
    for (const Quadtree& root : roots)
        root.getAllEntities(found);
}

void Layer::getAllElements(Elements& found) const
{
    for (const Quadtree& root : roots)
        root.getAllElements(found);
}

void Layer::getElementsAt(const Vector2d& point, double radius, bool withinOnly,
                          Elements& found) const
{
    for (const Quadtree& root : roots)
        root.getElementsAt(point, radius, withinOnly, found);
}

void Layer::getVisualIntersecting(const WorldBox& box, BGUI::ConvexPolygon& polygon,
                                  Elements& found) const
{
    for (const Quadtree& root : roots)
        root.getVisualIntersecting(box, polygon, found);
}

void Layer::getUnsortedNeverUpdateRoot(const WorldBox& box, Elements& found) const
{
    rootOf(UpdateType::never).getUnsortedElements(box, found);
}

void Layer::getAllUnsortedAlwaysUpdateElements(ElementPointers& found) const
{
    rootOf(UpdateType::always).getAllUnsortedElements(found);
}

void Layer::getSortedElementsTransfers(int transferCount, const WorldBox& box,
                                       Elements& found) const
{
    for (const Quadtree& root : roots)
        root.getUnsortedElementsTransfers(transferCount, box, found);
    // Each tree adds its own unordered run, so sorting has to wait until all three have been
    // collected.
    std::sort(found.begin(), found.end(), ElementVisualCmp);
}

void Layer::getUnsortedElementsCam(const SpriteCamera& camera, const DisplayRect& display,
                                   Elements& found) const
{
    getUnsortedElements(boxOf(viewOf(camera, display, {})), found);
}

void Layer::getSortedElementsCam(const SpriteCamera& camera, const DisplayRect& display,
                                 Elements& found) const
{
    getSortedElements(boxOf(viewOf(camera, display, {})), found);
}

void Layer::getClosestEntity(EntitySearcher& searcher, bool ignoreJustEmitted, const WorldBox& box,
                             ClosestEntity& best) const
{
    // Only the first two trees can answer searches for entities. `best` goes from one to the
    // other, so the second tree competes with what the first one found.
    for (const Quadtree& root : entityRoots())
        root.getClosestEntity(searcher, ignoreJustEmitted, box, best);
}

void Layer::getClosestEntityWithArea(EntitySearcher& searcher, double withinRadius,
                                     const WorldBox& levelEdges, const WorldBox& box,
                                     double maximumArea, ClosestEntity& best) const
{
    for (const Quadtree& root : entityRoots())
        root.getClosestEntityWithArea(searcher, withinRadius, levelEdges, box, maximumArea, best);
}

void Layer::getClosestTouch(EntitySearcher& searcher, const Vector2d& touchPoint,
                            double withinRadius, const WorldBox& box, ClosestEntity& best) const
{
    for (const Quadtree& root : entityRoots())
        root.getClosestTouch(searcher, touchPoint, withinRadius, box, best);
}

void Layer::getEntitiesInRadius(const Vector2d& point, double withinRadius, double maximumArea,
                                const WorldBox& box, std::vector<LevelEntity*>& found) const
{
    for (const Quadtree& root : entityRoots())
        root.getEntitiesInRadius(point, withinRadius, maximumArea, box, found);
}

void Layer::getEntitiesInRadiusShared(const Vector2d& point, double withinRadius,
                                      double maximumArea, const WorldBox& box,
                                      std::vector<std::shared_ptr<LevelEntity>>& found) const
{
    for (const Quadtree& root : entityRoots())
        root.getEntitiesInRadiusShared(point, withinRadius, maximumArea, box, found);
}

SpriteToScreen Layer::viewOf(const SpriteCamera& camera, const DisplayRect& display,
                             const TransferLevelInfo& transfer) const
{
    SpriteToScreen view;
    // The layer passes itself along, so that its parallax and horizon lock can shape the view.
    // Under one camera, two layers may therefore show different parts of the world.
    view.setToCameraLayer(camera, *this, display.left, display.top, display.width, display.height,
                          transfer);
    return view;
}

void Layer::draw(const SpriteCamera& camera, const DisplayRect& display,
                 const TransferLevelInfo& transfer)
{
    const SpriteToScreen view = viewOf(camera, display, transfer);
    const WorldBox box = boxOf(view);
    // Without sorting, each tree draws its own elements directly, so the order between elements of
    // different trees is that of the trees and not of the priorities.
    if (!sortedDraw) {
        for (const Quadtree& root : roots)
            root.drawUnsorted(view, box);
        return;
    }

    // Clearing keeps the memory for the next draw. The plain pointers left over from the last draw
    // may be stale by now, so the list must not be read before it is filled again.
    drawn.clear();
    getSortedElements(box, drawn);
    // The box is only a first choice, and the view then decides for each element. Elements marked
    // for removal can still be in the trees and are skipped. Erasing keeps the sorted order.
    std::erase_if(drawn, [&](const Element* element) {
        return element->getRemoveFromEngine() || !view.shouldDrawElement(element);
    });
    // All shadows come before all elements. If each element drew both at once, its shadow would
    // fall on the elements behind it.
    for (Element* element : drawn)
        element->drawShadow1(view);
    for (Element* element : drawn)
        element->drawNormal1(view);
}

void Layer::drawTransfers(int transferCount, const SpriteCamera& camera,
                          const DisplayRect& display) const
{
    const SpriteToScreen view = viewOf(camera, display, {});
    // Unlike draw(), this uses a list of its own that shares ownership, so it leaves `drawn` alone
    // and can be const.
    Elements found;
    getSortedElementsTransfers(transferCount, boxOf(view), found);
    for (const std::shared_ptr<Element>& element : found)
        if (!element->getRemoveFromEngine())
            element->draw(view);
}

void Layer::drawGrid(const SpriteCamera& camera, const DisplayRect& display) const
{
    const SpriteToScreen view = viewOf(camera, display, {});
    for (const Quadtree& root : roots)
        root.drawGrid(view, boxOf(view));
}
