#pragma once

#include "world/DisplayRect.h"
#include "world/Quadtree.h"

#include <algorithm>
#include <array>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <vector>

class ElementEngine;
class Level;
class SpriteCamera;
struct LevelRecords;
struct TransferLevelInfo;

// One drawing layer of a level with all its elements, filed in one quadtree for each update type.
// The element engine owns the layers and orders them back to front.
//
// In play, an element gets its body when it is added. In the editor it gets none, and the layer
// also indexes its elements by their draw priorities, which are unique there.
class Layer {
public:
    using Elements = Quadtree::Elements;
    using ElementPointers = Quadtree::ElementPointers;

    explicit Layer(ElementEngine& engine) : engine(engine) {}
    Layer(const Layer&) = delete;
    Layer& operator=(const Layer&) = delete;

    void setName(const std::string& newName) { name = newName; }
    const std::string& getName() const { return name; }
    void setEditing(bool on) { editing = on; } // before anything is added
    void setSortedDraw(bool on) { sortedDraw = on; }
    bool getSortedDraw() const { return sortedDraw; }
    void setDrawAbove(bool on) { drawAbove = on; } // above all water and layers that aren't
    bool getDrawAbove() const { return drawAbove; }

    // How far the layer follows the camera, and whether it moves up and down with the horizon.
    void setParallax(double x, double y);
    double getParallaxX() const { return parallaxX; }
    double getParallaxY() const { return parallaxY; }
    void setHorizonLocked(bool on) { horizonLocked = on; }
    bool getHorizonLocked() const { return horizonLocked; }

    void addElement(const std::shared_ptr<Element>& element);
    Quadtree& getUpdateRoot(const Element& element);
    bool findElement(const Element* element, Quadtree*& node);
    bool removeElement(const std::shared_ptr<Element>& element, int slack);
    void removeElementsAt(const BGUI::Vector2d& point, double radius, Elements& removed);
    void removeRemoveFromEngines(const WorldBox& box)
    {
        pass(&Quadtree::removeRemoveFromEngines, box);
    }
    void removeEmptyQuadtrees() { pass(&Quadtree::removeEmptyQuadtrees); }
    Quadtree* findQuadtreeWithElement(const WorldBox& box, const Element* element);

    // Draw priorities. In play, elements from a level's files get 1000 more. The lower numbers are left to
    // creatures from the sub-level before, and to what scripts add behind the level's own elements.
    void addExtraPriorityGap(Element& element) const;
    int createNewFrontPriority(); // in the editor; each call gives a new one
    std::map<int, std::shared_ptr<Element>>& getPriorityTable() { return byPriority; }

    int getNumElements() const;
    bool isEmpty() const;
    bool noEmptyLeafQuadtree() const;

    // Everything below appends to what it is given.
    void getAllEntities(Elements& found) const;
    void getAllElements(Elements& found) const;
    void getElementsAt(const BGUI::Vector2d& point, double radius, bool withinOnly,
                       Elements& found) const;
    void getVisualIntersecting(const WorldBox& box, BGUI::ConvexPolygon& polygon,
                               Elements& found) const;

    // By box. The sorted forms sort all that is in the list. `Found` is Elements or ElementPointers.
    template <class Found>
    void getUnsortedElements(const WorldBox& box, Found& found) const
    {
        for (const Quadtree& root : roots)
            root.getUnsortedElements(box, found);
    }
    template <class Found>
    void getSortedElements(const WorldBox& box, Found& found) const
    {
        getUnsortedElements(box, found);
        std::sort(found.begin(), found.end(),
                  [](const auto& a, const auto& b) { return ElementPointerVisualCmp(&*a, &*b); });
    }
    template <class Found>
    void getUnsortedAlwaysUpdateElements(const WorldBox& box, Found& found) const
    {
        rootOf(UpdateType::always).getUnsortedElements(box, found);
    }
    template <class Found>
    void getUnsortedVisUpdateElements(const WorldBox& box, Found& found) const
    {
        rootOf(UpdateType::whenVisible).getUnsortedElements(box, found);
    }
    void getUnsortedNeverUpdateRoot(const WorldBox& box, Elements& found) const;
    void getAllUnsortedAlwaysUpdateElements(ElementPointers& found) const;
    void getSortedElementsTransfers(int transferCount, const WorldBox& box, Elements& found) const;

    // What a camera shows of this layer.
    void getUnsortedElementsCam(const SpriteCamera& camera, const DisplayRect& display,
                                Elements& found) const;
    void getSortedElementsCam(const SpriteCamera& camera, const DisplayRect& display,
                              Elements& found) const;

    // See Quadtree. A search passes the same result through all layers.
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

    // Passes over every element.
    void initPostLoadVars(bool forEditor) { pass(&Quadtree::initPostLoadVars, forEditor); }
    void initPostAddElement() { pass(&Quadtree::initPostAddElement); }
    void setNeededImages() { pass(&Quadtree::setNeededImages); }
    void setNeededSounds() { pass(&Quadtree::setNeededSounds); }
    void initEntityVisualReps() { pass(&Quadtree::initEntityVisualReps); }
    void updateAll() { pass(&Quadtree::updateAll); }
    void updateAlwaysUpdate() { roots[0].updateNonRemoveFromEngine(); }
    void update(const WorldBox& box) { pass(&Quadtree::update, box); }

    void draw(const SpriteCamera& camera, const DisplayRect& display,
              const TransferLevelInfo& transfer);
    void drawGrid(const SpriteCamera& camera, const DisplayRect& display) const; // for developers

    // Draws only the entities that can be carried over this many more sub-levels.
    void drawTransfers(int transferCount, const SpriteCamera& camera,
                       const DisplayRect& display) const;

    // These read and write the layer's part of the level's two files. Player starts are in the XML
    // file, everything else in the binary one. A bad record marks the file as failed and ends the
    // reading.
    void readXML(BGUI::XmlElement& element, Level& level);
    void writeXML(BGUI::XmlElement& element) const;
    void readBinary(BGUI::BinaryFile& file, LevelRecords& records, Level& level);
    void writeBinary(BGUI::BinaryFile& file, LevelRecords& records) const;

private:
    const Quadtree& rootOf(UpdateType type) const { return roots[static_cast<std::size_t>(type)]; }
    std::span<const Quadtree> entityRoots() const { return std::span(roots).first(2); }
    void emptyPrioritySlot(const Element& element);

    template <class Pass, class... Arguments>
    void pass(Pass operation, const Arguments&... arguments)
    {
        for (Quadtree& root : roots)
            (root.*operation)(arguments...);
    }

    SpriteToScreen viewOf(const SpriteCamera& camera, const DisplayRect& display,
                          const TransferLevelInfo& transfer) const;

    template <class Self, class Attributes>
    static void describe(Self& self, const Attributes& attributes);
    template <class Make, class Join>
    void readGroup(BGUI::BinaryFile& file, LevelRecords& records, const Make& make,
                   const Join& join);

    ElementEngine& engine; // owns this

    std::string name = "Unnamed Layer";
    bool editing = false;
    bool sortedDraw = true;
    bool drawAbove = false;
    double parallaxX = 1;
    double parallaxY = 1;
    bool horizonLocked = false;

    std::array<Quadtree, 3> roots;                      // by update type
    std::map<int, std::shared_ptr<Element>> byPriority; // in the editor; a slot may be empty
    ElementPointers drawn;                              // kept between draws for its memory
};
