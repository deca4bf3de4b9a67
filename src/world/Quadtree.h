#pragma once

#include "world/EntitySearcher.h"
#include "world/WorldBox.h"
#include "world/elements/LevelEntity.h"

#include <array>
#include <limits>
#include <memory>
#include <vector>

namespace BGUI {
class ConvexPolygon;
}

// The best entity that a search has found so far. One search runs through many trees, and each
// replaces the result only with a better one.
struct ClosestEntity {
    std::shared_ptr<LevelEntity> entity;
    double distance = std::numeric_limits<double>::max(); // or the score that stands for it
};

// Files the elements of a layer by place and size. Each is in exactly one node, whose square holds the
// centre of its box and is larger than the box. An element may therefore stick out of its node, and
// searches look one node size further in each direction. A new element goes to the smallest such node,
// down to a size of 256, and leaves it only when it no longer fits.
// Elements outside the world's square are in the root, which every search visits.
//
// Nodes are created on demand. Empty nodes are kept, since in play they are soon used again; the
// element engine removes them now and then.
class Quadtree {
public:
    using Elements = std::vector<std::shared_ptr<Element>>;
    using ElementPointers = std::vector<Element*>;

    static constexpr WorldBox world = {-32768, -32768, 32768, 32768};

    Quadtree() : Quadtree(nullptr, 65536, -32768, -32768) {} // the root, as large as the world
    Quadtree(Quadtree* parent, int size, int left, int top);
    ~Quadtree();

    Quadtree(const Quadtree&) = delete;
    Quadtree& operator=(const Quadtree&) = delete;

    Quadtree* getParent() const { return parent; }
    Quadtree* getRoot();
    WorldBox getSquare() const;
    bool isEmpty() const;
    bool noEmptyLeafQuadtree() const; // true if no leaf except the root is empty
    int getNumElements() const;
    void removeEmptyQuadtrees(); // below this one

    void addElement(const std::shared_ptr<Element>& element);
    void addElement(const std::shared_ptr<Element>& element, double centreX, double centreY,
                    double bigDim);
    bool elementContained(const Element& element) const; // it may stay in this node

    // These search at the element's current position. `slack`, in node sizes, widens the search for
    // an element that has moved without being re-filed.
    bool findElement(const Element* element, Quadtree*& node);
    Quadtree* findQuadtreeWithElement(const WorldBox& box, const Element* element);
    bool removeElement(const Element* element, int slack);

    std::shared_ptr<Element> removeElementInThis(const Element* element); // from this node only
    void removeElementsAt(const BGUI::Vector2d& point, double radius, Elements& removed);
    void removeRemoveFromEngines(const WorldBox& box);

    // All of these append. An element belongs to a box when its own box overlaps it.
    void getUnsortedElements(const WorldBox& box, Elements& found) const;
    void getUnsortedElements(const WorldBox& box, ElementPointers& found) const;
    // Sorts the whole list, not only the new part.
    void getSortedElements(const WorldBox& box, Elements& found) const;
    void getAllUnsortedElements(ElementPointers& found) const;
    void getUnsortedElementsTransfers(int transferCount, const WorldBox& box,
                                      Elements& found) const;
    void getAllEntities(Elements& found) const;
    void getAllElements(Elements& found) const;

    // By position. Without `withinOnly`, everything that is filed nearby.
    void getElementsAt(const BGUI::Vector2d& point, double radius, bool withinOnly,
                       Elements& found) const;
    void getVisualIntersecting(const WorldBox& box, BGUI::ConvexPolygon& polygon,
                               Elements& found) const;

    // Searches for an entity. Those for something to eat or bite rank by distance, plus 100 units
    // for each time that the searcher is larger than the candidate.
    void getClosestEntity(EntitySearcher& searcher, bool ignoreJustEmitted, const WorldBox& box,
                          ClosestEntity& best) const;
    void getClosestEntityWithArea(EntitySearcher& searcher, double withinRadius,
                                  const WorldBox& levelEdges, const WorldBox& box,
                                  double maximumArea, ClosestEntity& best) const;
    void getClosestTouch(EntitySearcher& searcher, const BGUI::Vector2d& touchPoint,
                         double withinRadius, const WorldBox& box, ClosestEntity& best) const;
    void getEntitiesInRadius(const BGUI::Vector2d& point, double withinRadius, double maximumArea,
                             const WorldBox& box, std::vector<LevelEntity*>& found) const;
    void getEntitiesInRadiusShared(const BGUI::Vector2d& point, double withinRadius,
                                   double maximumArea, const WorldBox& box,
                                   std::vector<std::shared_ptr<LevelEntity>>& found) const;

    // Passes over every element. What they call may add, move or remove elements.
    void initPostLoadVars(bool editing);
    void initPostAddElement();
    void setNeededImages();
    void setNeededSounds();
    void initEntityVisualReps();
    void updateAll();
    void updateNonRemoveFromEngine();
    void update(const WorldBox& box);

    void drawUnsorted(const SpriteToScreen& mapping, const WorldBox& box) const;
    void drawSorted(const SpriteToScreen& mapping, const WorldBox& box) const;
    void drawGrid(const SpriteToScreen& mapping, const WorldBox& box) const; // for developers
    void drawHighlight(const SpriteToScreen& mapping, float r, float g, float b, float a) const;

private:
    bool holds(double x, double y) const; // left and top edges included
    bool isNear(const WorldBox& box) const;

    template <class Accept>
    Quadtree* findNode(const Element* element, const Accept& accept);
    template <class Choose>
    void removeIf(const WorldBox& box, const Choose& choose, Elements& removed);

    template <class Visit>
    void visitNodes(const WorldBox& box, const Visit& visit) const;
    template <class Visit>
    void visitElements(const WorldBox& box, const Visit& visit) const;
    template <class Visit>
    void visitEntities(const WorldBox& box, const Visit& visit) const;
    template <class Visit>
    void visitAll(const Visit& visit) const;
    template <class Call>
    void callAll(const Call& call);

    Quadtree* parent;
    int size;
    int left;
    int top;
    // Top left, top right, bottom left, bottom right.
    std::array<std::unique_ptr<Quadtree>, 4> children;
    Elements elements;
};
