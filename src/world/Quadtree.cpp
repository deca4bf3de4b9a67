/*
 * Files world elements in a tree of squares by centre and size, so that searches, updates and
 * drawing for a box skip the squares far from it. An element goes into one node, as deep as its
 * size allows, and is told which node that is. It may reach beyond that node's square, so a box
 * search also visits nodes up to one node size away. The searches share a few templated walks that
 * take the test or action as a lambda, and append to the caller's list. Nothing here refiles an
 * element that moves, and nodes that become empty stay until removeEmptyQuadtrees is called.
 */
#include "world/Quadtree.h"

#include "core/math/ConvexPolygon.h"
#include "core/math/Geometry.h"
#include "graphics/Shapes.h"
#include "graphics/SpriteToScreen.h"
#include "world/elements/ElementPosition.h"

#include <algorithm>

using BGUI::Vector2d;

namespace {

// Splitting halves the size, rounded down, so a node of 401 gets children of 200 and a node of 400
// stays whole.
constexpr int leastSplitSize = 401; // a node that is smaller gets no children

// How strongly a search prefers the larger of two entities at the same distance.
constexpr double areaWeight = 100;

}

Quadtree::Quadtree(Quadtree* parent, int size, int left, int top)
    : parent(parent),
      size(size),
      left(left),
      top(top)
{}

// Elements are shared and may outlive the tree, so each one loses its pointer to this node before
// the node goes. The children are destroyed after this body and do the same for their own
// elements.
Quadtree::~Quadtree()
{
    for (const std::shared_ptr<Element>& element : elements) {
        element->setQuadtree(nullptr);
        element->clearReferences();
    }
}

Quadtree* Quadtree::getRoot()
{
    Quadtree* node = this;
    while (node->parent)
        node = node->parent;
    return node;
}

WorldBox Quadtree::getSquare() const
{
    return {double(left), double(top), double(left + size), double(top + size)};
}

// A node with children does not count as empty, even if there are no elements anywhere below it.
bool Quadtree::isEmpty() const
{
    return elements.empty() && std::none_of(children.begin(), children.end(),
                                            [](const auto& child) { return child != nullptr; });
}

// Checks the state that removeEmptyQuadtrees leaves behind. An empty root passes, because it has
// no parent that could drop it.
bool Quadtree::noEmptyLeafQuadtree() const
{
    if (parent && isEmpty())
        return false;
    return std::all_of(children.begin(), children.end(),
                       [](const auto& child) { return !child || child->noEmptyLeafQuadtree(); });
}

// No count is stored, so this walks the whole subtree on each call.
int Quadtree::getNumElements() const
{
    int count = 0;
    visitAll([&](const std::shared_ptr<Element>&) { ++count; });
    return count;
}

void Quadtree::removeEmptyQuadtrees()
{
    for (std::unique_ptr<Quadtree>& child : children) {
        if (!child)
            continue;
        // The child is cleaned before it is tested, so a chain of empty nodes collapses in one
        // call. A node that is dropped holds no elements, so no element filed in the tree is left
        // pointing to it.
        child->removeEmptyQuadtrees();
        if (child->isEmpty())
            child.reset();
    }
}

// The left and top edges belong to the square, the right and bottom ones do not, so a point on the
// line between two siblings is held by just one of them.
bool Quadtree::holds(double x, double y) const
{
    return x >= left && x < left + size && y >= top && y < top + size;
}

// Whether a search of the box can find something here or below.
bool Quadtree::isNear(const WorldBox& box) const
{
    // The margin of one node size on each side covers elements that stick out of the square: a
    // node from 800 to 1200 is searched for boxes that reach into 400 to 1600. The root is
    // searched for any box, since elements whose centre lies outside the whole tree are filed
    // there.
    return !parent || (box.left < left + 2 * size && box.right > left - size &&
                       box.top < top + 2 * size && box.bottom > top - size);
}

void Quadtree::addElement(const std::shared_ptr<Element>& element)
{
    addElement(element, element->getExtentCenterX(), element->getExtentCenterY(),
               element->getExtentBigDim());
}

void Quadtree::addElement(const std::shared_ptr<Element>& element, double centreX, double centreY,
                          double bigDim)
{
    // Goes down from this node and never up, so an insert that should consider the whole tree must
    // start at the root. For example, with a root of 1600 at 0,0, an element centred on 900,300
    // with a big dimension of 150 goes to the 800 node at 800,0 and then to the 400 node at the
    // same corner, which is too small to split. With a big dimension of 500 it stops in the 800
    // node, because 1000 is not below 800.
    Quadtree* node = this;
    while (node->size >= leastSplitSize && 2 * bigDim < node->size &&
           node->holds(centreX, centreY)) {
        const int half = node->size / 2;
        const bool isRight = centreX >= node->left + half;
        const bool isBelow = centreY >= node->top + half;
        // The index is 0 for top left, 1 for top right, 2 for bottom left and 3 for bottom right.
        // Children are made only when an element needs them, so the other code has to expect null
        // ones.
        std::unique_ptr<Quadtree>& child = node->children[2 * isBelow + isRight];
        if (!child)
            child = std::make_unique<Quadtree>(node, half, node->left + isRight * half,
                                               node->top + isBelow * half);
        node = child.get();
    }
    node->elements.push_back(element);
    element->setQuadtree(node);
}

// Tells whether the element may stay in this node after it has moved or grown. True does not mean
// that the node is the best fit: an element that has shrunk could go deeper.
bool Quadtree::elementContained(const Element& element) const
{
    return holds(element.getExtentCenterX(), element.getExtentCenterY()) &&
           element.getExtentBigDim() < size;
}

// Returns the node that holds the element, visiting only the root and the nodes that `accept`
// allows.
template <class Accept>
Quadtree* Quadtree::findNode(const Element* element, const Accept& accept)
{
    // A node that is refused hides its whole subtree, so the test must also accept the ancestors
    // of any node that it would accept.
    if (parent && !accept(*this))
        return nullptr;
    for (const std::shared_ptr<Element>& own : elements)
        if (own.get() == element)
            return this;
    for (const std::unique_ptr<Quadtree>& child : children)
        if (Quadtree* node = child ? child->findNode(element, accept) : nullptr)
            return node;
    return nullptr;
}

bool Quadtree::findElement(const Element* element, Quadtree*& node)
{
    // Goes by where the element's centre is now. If it has left the square of the node that it was
    // filed in, it is not found, unless that node is the one the search started from and has no
    // parent.
    node = findNode(element, [x = element->getExtentCenterX(), y = element->getExtentCenterY()](
                                 const Quadtree& candidate) { return candidate.holds(x, y); });
    return node != nullptr;
}

// More tolerant than findElement: the box selects the nodes, with the same margin as the other box
// searches, and the element's own position plays no part.
Quadtree* Quadtree::findQuadtreeWithElement(const WorldBox& box, const Element* element)
{
    return findNode(element, [&](const Quadtree& candidate) { return candidate.isNear(box); });
}

bool Quadtree::removeElement(const Element* element, int slack)
{
    const double x = element->getExtentCenterX();
    const double y = element->getExtentCenterY();
    Quadtree* node = findNode(element, [&](const Quadtree& candidate) {
        // The slack is counted in node sizes, so that an element that has drifted since it was
        // filed can still be found. With a slack of 1, a node from 800 to 1200 is tried for
        // centres from 400 to 1600. With 0 the centre must lie in the square or on its edge.
        const double reach = static_cast<double>(slack) * candidate.size;
        return x >= candidate.left - reach && x <= candidate.left + candidate.size + reach &&
               y >= candidate.top - reach && y <= candidate.top + candidate.size + reach;
    });
    if (!node)
        return false;
    node->removeElementInThis(element);
    return true;
}

std::shared_ptr<Element> Quadtree::removeElementInThis(const Element* element)
{
    const auto found = std::find_if(elements.begin(), elements.end(),
                                    [&](const auto& own) { return own.get() == element; });
    if (found == elements.end())
        return nullptr;

    // The pointer is taken out before the slot is erased, which keeps the element alive for the
    // call below and for the caller. Its references are not cleared here.
    const std::shared_ptr<Element> removed = std::move(*found);
    elements.erase(found);
    removed->setQuadtree(nullptr);
    return removed;
}

// Removes the chosen elements from every node that a search of the box visits.
template <class Choose>
void Quadtree::removeIf(const WorldBox& box, const Choose& choose, Elements& removed)
{
    if (!isNear(box))
        return;
    std::erase_if(elements, [&](const std::shared_ptr<Element>& element) {
        if (!choose(*element))
            return false;
        element->setQuadtree(nullptr);
        // The list takes its share before the tree gives up its own, so the element survives the
        // erasure. Nodes that lose their last element remain in the tree.
        removed.push_back(element);
        return true;
    });
    for (const std::unique_ptr<Quadtree>& child : children)
        if (child)
            child->removeIf(box, choose, removed);
}

void Quadtree::removeElementsAt(const Vector2d& point, double radius, Elements& removed)
{
    // Measures to the element's position, not to the edge of its extent, and includes a distance
    // of exactly the radius.
    const auto isWithin = [&](const Element& element) {
        return BGUI::distanceBetweenPoints(element.getPos(), point) <= radius;
    };
    removeIf(WorldBox::around(point, radius), isWithin, removed);
}

void Quadtree::removeRemoveFromEngines(const WorldBox& box)
{
    Elements removed;
    removeIf(box, [](const Element& element) { return element.getRemoveFromEngine(); }, removed);
    // References are cleared only after the walk, so that this never runs while a node's list is
    // being changed.
    for (const std::shared_ptr<Element>& element : removed)
        element->clearReferences();
}

template <class Visit>
void Quadtree::visitNodes(const WorldBox& box, const Visit& visit) const
{
    // Leaving here skips the whole subtree, which loses nothing because the margin of a child lies
    // within that of its parent. The visitor gets a node before its children and must not add or
    // remove elements, since the lists are being iterated.
    if (!isNear(box))
        return;
    visit(*this);
    for (const std::unique_ptr<Quadtree>& child : children)
        if (child)
            child->visitNodes(box, visit);
}

// Visits the elements whose own box overlaps the box.
template <class Visit>
void Quadtree::visitElements(const WorldBox& box, const Visit& visit) const
{
    visitNodes(box, [&](const Quadtree& node) {
        for (const std::shared_ptr<Element>& element : node.elements)
            if (box.overlaps(element->getExtent()))
                visit(element);
    });
}

// Visits all entities that are filed near the box; the caller checks the distances.
template <class Visit>
void Quadtree::visitEntities(const WorldBox& box, const Visit& visit) const
{
    visitNodes(box, [&](const Quadtree& node) {
        for (const std::shared_ptr<Element>& element : node.elements)
            if (LevelEntity* entity = element->asEntity())
                visit(*entity);
    });
}

template <class Visit>
void Quadtree::visitAll(const Visit& visit) const
{
    for (const std::shared_ptr<Element>& element : elements)
        visit(element);
    for (const std::unique_ptr<Quadtree>& child : children)
        if (child)
            child->visitAll(visit);
}

void Quadtree::getUnsortedElements(const WorldBox& box, Elements& found) const
{
    visitElements(box, [&](const auto& element) { found.push_back(element); });
}

void Quadtree::getUnsortedElements(const WorldBox& box, ElementPointers& found) const
{
    // These are plain pointers, valid only while the tree or someone else still owns the elements.
    visitElements(box, [&](const auto& element) { found.push_back(element.get()); });
}

void Quadtree::getSortedElements(const WorldBox& box, Elements& found) const
{
    getUnsortedElements(box, found);
    // Sorts the whole list, including whatever the caller had in it already. Elements that compare
    // as equal may come out in any order.
    std::sort(found.begin(), found.end(), ElementVisualCmp);
}

void Quadtree::getAllUnsortedElements(ElementPointers& found) const
{
    visitAll([&](const auto& element) { found.push_back(element.get()); });
}

void Quadtree::getUnsortedElementsTransfers(int transferCount, const WorldBox& box,
                                            Elements& found) const
{
    visitElements(box, [&](const auto& element) {
        const LevelEntity* entity = element->asEntity();
        if (entity && entity->getTransferLevels() >= transferCount)
            found.push_back(element);
    });
}

void Quadtree::getAllEntities(Elements& found) const
{
    visitAll([&](const auto& element) {
        if (element->asEntity())
            found.push_back(element);
    });
}

void Quadtree::getAllElements(Elements& found) const
{
    visitAll([&](const auto& element) { found.push_back(element); });
}

void Quadtree::getElementsAt(const Vector2d& point, double radius, bool withinOnly,
                             Elements& found) const
{
    // Without withinOnly the result is rough: it has everything filed in the nodes near the
    // circle, including elements well outside the radius.
    visitNodes(WorldBox::around(point, radius), [&](const Quadtree& node) {
        for (const std::shared_ptr<Element>& element : node.elements)
            if (!withinOnly || BGUI::distanceBetweenPoints(element->getPos(), point) <= radius)
                found.push_back(element);
    });
}

void Quadtree::getVisualIntersecting(const WorldBox& box, BGUI::ConvexPolygon& polygon,
                                     Elements& found) const
{
    const ElementPosition origin;
    BGUI::ConvexPolygon extent;
    extent.setElement(&origin);
    // The box only selects the nodes, and the polygon alone decides on the elements. The box
    // should therefore enclose the polygon, or hits may be missed. One rectangle is reshaped for
    // each element, and the push vector is not used afterwards.
    visitNodes(box, [&](const Quadtree& node) {
        for (const std::shared_ptr<Element>& element : node.elements) {
            extent.createRect(element->getExtentX1(), element->getExtentY1(),
                              element->getExtentX2(), element->getExtentY2());
            Vector2d push;
            if (extent.intersect(&polygon, push))
                found.push_back(element);
        }
    });
}

// The distance in best is also the limit at the start, so the caller must set it beforehand, and
// can pass the same best through several searches to keep the nearest of them all. The searcher
// must have an entity.
void Quadtree::getClosestEntity(EntitySearcher& searcher, bool ignoreJustEmitted,
                                const WorldBox& box, ClosestEntity& best) const
{
    const LevelEntity& self = *searcher.getEntity();
    visitEntities(box, [&](LevelEntity& entity) {
        // The distance comes first: it rules out most, and reads the least of their memory.
        const double distance = self.distanceToEntityCountRadius(entity);
        // Written as a negated comparison so that a distance that is not a number is rejected too.
        if (!(distance < best.distance) || &entity == &self || entity.isDead() ||
            entity.hasEntityEmitter() || (ignoreJustEmitted && entity.recentlyEmitted()))
            return;
        // The searcher is asked last, and only about an entity that would replace the best one so
        // far.
        if (searcher.affectEntity(entity))
            best = {entity.sharedEntity(), distance};
    });
}

void Quadtree::getClosestEntityWithArea(EntitySearcher& searcher, double withinRadius,
                                        const WorldBox& levelEdges, const WorldBox& box,
                                        double maximumArea, ClosestEntity& best) const
{
    const LevelEntity& self = *searcher.getEntity();
    visitEntities(box, [&](LevelEntity& entity) {
        if (&entity == &self || entity.hasEntityEmitter() ||
            entity.getActualArea() >= maximumArea || entity.isDead())
            return;
        const double distance = BGUI::distanceBetweenPoints(self.getPos(), entity.getPos()) -
                                (self.getRadius() + entity.getRadius());
        if (distance >= withinRadius)
            return;
        // Lower is better. For a searcher of area 4, an entity of area 2 at distance 50 scores 50
        // + 200 = 250 and beats one of area 1 at distance 0, which scores 400. What ends up in
        // best.distance is this score, so it can't be read as a distance or compared with a result
        // of getClosestEntity.
        const double score =
            distance + areaWeight * (self.getActualArea() / entity.getActualArea());
        if (score < best.distance && searcher.affectEntity(entity) &&
            levelEdges.holds(entity.getPos()))
            best = {entity.sharedEntity(), score};
    });
}

void Quadtree::getClosestTouch(EntitySearcher& searcher, const Vector2d& touchPoint,
                               double withinRadius, const WorldBox& box, ClosestEntity& best) const
{
    constexpr double mostTimesSmaller = 20; // a touch ignores anything smaller than this

    const LevelEntity& self = *searcher.getEntity();
    visitEntities(box, [&](LevelEntity& entity) {
        const double area = entity.getActualArea();
        // Only smaller entities qualify, and the ratio must stay below 20: for a searcher of area
        // 100, an entity of area 5 is ignored and one of area 6 is considered. An area of zero
        // gives an infinite ratio and is ignored as well.
        if (&entity == &self || area >= self.getActualArea() || entity.isDead() ||
            entity.getBeingEaten() || self.getActualArea() / area >= mostTimesSmaller)
            return;
        // Measured from the touch to the entity's edge, so it is negative when the touch lands
        // inside. Where the searcher itself is does not matter.
        const double distance =
            BGUI::distanceBetweenPoints(touchPoint, entity.getPos()) - entity.getRadius();
        if (distance >= withinRadius)
            return;
        const double score = distance + areaWeight * (self.getActualArea() / area);
        if (score < best.distance && searcher.affectEntity(entity) &&
            entity.getOutOfBoundsFor() <= 0)
            best = {entity.sharedEntity(), score};
    });
}

namespace {

bool isWithin(const LevelEntity& entity, const Vector2d& point, double radius, double maximumArea)
{
    // The circle only has to reach the entity's edge: with a radius of 100, an entity of radius 30
    // whose centre is 120 away counts, as 90 is below 100.
    return entity.getActualArea() < maximumArea && !entity.getBeingEaten() && !entity.isDead() &&
           BGUI::distanceBetweenPoints(point, entity.getPos()) - entity.getRadius() < radius;
}

}

void Quadtree::getEntitiesInRadius(const Vector2d& point, double withinRadius, double maximumArea,
                                   const WorldBox& box, std::vector<LevelEntity*>& found) const
{
    visitEntities(box, [&](LevelEntity& entity) {
        if (isWithin(entity, point, withinRadius, maximumArea))
            found.push_back(&entity);
    });
}

// Unlike the plain pointers of getEntitiesInRadius, these keep the entities alive if they leave
// the tree while the caller still uses the list.
void Quadtree::getEntitiesInRadiusShared(const Vector2d& point, double withinRadius,
                                         double maximumArea, const WorldBox& box,
                                         std::vector<std::shared_ptr<LevelEntity>>& found) const
{
    visitEntities(box, [&](LevelEntity& entity) {
        if (isWithin(entity, point, withinRadius, maximumArea))
            found.push_back(entity.sharedEntity());
    });
}

template <class Call>
void Quadtree::callAll(const Call& call)
{
    // Works on a copy of the list, so a call may add, remove or refile elements without upsetting
    // the loop. An element removed meanwhile stays alive and still gets its call; one that is
    // added has to wait for the next pass.
    Elements all;
    getAllElements(all);
    for (const std::shared_ptr<Element>& element : all)
        call(*element);
}

void Quadtree::initPostLoadVars(bool editing)
{
    callAll([&](Element& element) { element.initPostLoadVars(editing); });
}

void Quadtree::initPostAddElement()
{
    callAll([](Element& element) { element.postAddElement(); });
}

void Quadtree::setNeededImages()
{
    callAll([](Element& element) { element.setNeededImages(); });
}

void Quadtree::setNeededSounds()
{
    callAll([](Element& element) { element.setNeededSounds(); });
}

void Quadtree::initEntityVisualReps()
{
    callAll([](Element& element) { element.initActiveVisualRep(); });
}

void Quadtree::updateAll()
{
    callAll([](Element& element) { element.update(); });
}

void Quadtree::updateNonRemoveFromEngine()
{
    callAll([](Element& element) {
        // The flag is read when the element's turn comes, so one that an earlier update in the
        // same pass has marked is skipped.
        if (!element.getRemoveFromEngine())
            element.update();
    });
}

void Quadtree::update(const WorldBox& box)
{
    // Collected first for the same reason as in callAll: elements may change nodes while they
    // update. Those marked for removal are updated too.
    Elements due;
    getUnsortedElements(box, due);
    for (const std::shared_ptr<Element>& element : due)
        element->update();
}

void Quadtree::drawUnsorted(const SpriteToScreen& mapping, const WorldBox& box) const
{
    // Draws during the walk, so drawing must not change the tree. The order is that of the nodes,
    // larger squares before the smaller ones inside them, and not the visual order.
    visitElements(box, [&](const auto& element) {
        if (mapping.shouldDrawElement(element.get()))
            element->draw(mapping);
    });
}

void Quadtree::drawSorted(const SpriteToScreen& mapping, const WorldBox& box) const
{
    Elements found;
    getSortedElements(box, found);
    // Unlike drawUnsorted, this does not ask the mapping whether an element should be drawn;
    // overlapping the box is enough.
    for (const std::shared_ptr<Element>& element : found)
        element->draw(mapping);
}

void Quadtree::drawGrid(const SpriteToScreen& mapping, const WorldBox& box) const
{
    // Outlines the nodes that a search of this box would visit, so some squares may lie outside
    // the box.
    visitNodes(box, [&](const Quadtree& node) {
        const WorldBox square = node.getSquare();
        BGUI::Shapes::instance().drawRectEdge(&mapping, square.left, square.top, square.right,
                                              square.bottom, 1, 0, 0, 0.3);
    });
}

void Quadtree::drawHighlight(const SpriteToScreen& mapping, float r, float g, float b,
                             float a) const
{
    const WorldBox square = getSquare();
    BGUI::Shapes::instance().drawFillRect(&mapping, square.left, square.top, square.right,
                                          square.bottom, r, g, b, a);
}
