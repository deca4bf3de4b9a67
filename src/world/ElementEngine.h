#pragma once

#include "world/DisplayRect.h"
#include "world/Layer.h"
#include "world/physics/DebugDraw.h"
#include "world/physics/ElementContactFilter.h"
#include "world/physics/ElementContactListener.h"

#include <map>
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace BGUI {
class Sprite;
class Window;
}
class LevelWater;

// What lies ahead of an entity.
struct Obstacle {
    std::shared_ptr<Element> element; // null if the way is free
    BGUI::Vector2d point;             // where it will be touched
    BGUI::Vector2d normal;            // of its surface there
};

// The world of one level: its layers with all elements, and the physics world of their bodies.
//
// One step runs the physics, resolves the contacts, purges removed elements, and then updates the
// elements that are due. Elements leave only in the purge, so plain pointers to them stay valid
// until the next one.
class ElementEngine {
public:
    using Elements = Layer::Elements;
    using LayerMask = std::vector<bool>; // one for each layer

    explicit ElementEngine(BGUI::Window* window);
    ~ElementEngine();
    ElementEngine(const ElementEngine&) = delete;
    ElementEngine& operator=(const ElementEngine&) = delete;

    void setLevel(Level* newLevel) { level = newLevel; }
    void setEditing(bool on) { editing = on; } // before there are layers
    BGUI::Window* getWindow() const { return window; }
    const std::shared_ptr<b2World>& getB2World() const { return world; }

    // Layers by index, back to front. With an invalid index these return null or do nothing.
    int getNumLayers() const { return static_cast<int>(layers.size()); }
    Layer* getLayer(int i) const;
    void setLayer(int i, std::unique_ptr<Layer> layer);
    Layer& addLayer();
    void addLayer(int i, std::unique_ptr<Layer> layer); // inserts before that index, or at the end
    std::unique_ptr<Layer> removeLayer(int i);
    void deleteLayer(int i) { removeLayer(i); }
    void clear(); // all layers with all that is in them

    // Uses the last layer if the level has fewer, as when a creature moves to another sub-level. A
    // negative layer or a level without any is the caller's mistake, and is logged.
    void addElement(const std::shared_ptr<Element>& element, int layer);
    // Returns the layer that the element was removed from, or getNumLayers() if it was in none.
    int removeElement(const std::shared_ptr<Element>& element);
    void removeElement(const std::shared_ptr<Element>& element, int layer);
    void removeElementsAt(const BGUI::Vector2d& point, int layer, double radius, Elements& removed);
    // Gives -1 and null if it is gone.
    bool findElement(const Element* element, int& layer, Quadtree*& node);
    int findElementLayer(const Element* element);

    int getNumElements() const;
    bool isEmpty() const;

    // These append, layer by layer.
    void getAllEntities(Elements& found) const;
    void getAllElements(Elements& found) const;
    void getElementsAt(const BGUI::Vector2d& point, int layer, double radius, bool withinOnly,
                       Elements& found) const;
    void getElementsAtAllLayers(const BGUI::Vector2d& point, double radius, bool withinOnly,
                                Elements& found) const;
    void getUnsortedElementsCam(const SpriteCamera& camera, const DisplayRect& display,
                                Elements& found) const;
    void getSortedElementsCam(const SpriteCamera& camera, const DisplayRect& display,
                              Elements& found) const;

    // The level editor's selection: what a rectangle between two corners meets, and the layer of each.
    void getVisualIntersecting(int x1, int y1, int x2, int y2, Elements& found,
                               std::vector<int>& foundLayers, const LayerMask& mask) const;

    // These search on behalf of an entity, and never find that entity itself. Distances are between
    // edges. See Quadtree for how they rank the candidates.
    std::shared_ptr<LevelEntity> getClosestEntity(EntitySearcher& searcher, double maximumDistance,
                                                  bool ignoreJustEmitted) const;
    std::shared_ptr<LevelEntity> getClosestEntityWithArea(EntitySearcher& searcher,
                                                          double withinRadius,
                                                          const Level& withinLevel,
                                                          double maximumArea) const;
    std::shared_ptr<LevelEntity> getClosestTouch(EntitySearcher& searcher,
                                                 const BGUI::Vector2d& touchPoint,
                                                 double withinRadius) const;

    // These append the entities smaller than `maximumArea` that reach into the circle, but none that is
    // dead or being eaten. An entity that searches around itself may find itself.
    void getEntitiesInRadius(const BGUI::Vector2d& point, double radius, double maximumArea,
                             std::vector<LevelEntity*>& found) const;
    void getEntitiesInRadiusShared(const BGUI::Vector2d& point, double radius, double maximumArea,
                                   std::vector<std::shared_ptr<LevelEntity>>& found) const;

    // Returns whether no wall would stop the entity on the straight way there.
    bool hasOpenWay(const LevelEntity& entity, const BGUI::Vector2d& to) const;

    // These look ahead of the searcher's entity, as far as it moves in `seconds` but at least the
    // minimum. They find the nearest obstacle, and the largest entity that it would eat.
    Obstacle intersectFuture(EntitySearcher& searcher, double seconds, double minimum) const;
    std::shared_ptr<LevelEntity> intersectFutureLargestEdible(EntitySearcher& searcher,
                                                              double seconds, double minimum) const;

    void update(std::span<const SpriteCamera* const> cameras);

    // The part of the world that each camera showed in the last update. Elements outside may skip
    // work.
    static inline std::vector<WorldBox> updateAreas;

    // A level is drawn in two passes: layers and water, then the layers above everything. The level
    // editor passes a mask of the layers that it shows.
    void drawDontDrawAboveLayers(const SpriteCamera& camera, const DisplayRect& display,
                                 const TransferLevelInfo& transfer,
                                 const LayerMask* mask = nullptr);
    void drawDrawAboveLayers(const SpriteCamera& camera, const DisplayRect& display,
                             const TransferLevelInfo& transfer, const LayerMask* mask = nullptr);
    void draw(const SpriteCamera& camera, const DisplayRect& display,
              const TransferLevelInfo& transfer); // both
    void drawTransfers(int transferCount, const SpriteCamera& camera,
                       const DisplayRect& display) const;

    // On the whole screen, without the parallax of a layer.
    static SpriteToScreen plainView(const SpriteCamera& camera, const TransferLevelInfo& transfer);

    // The passes between the layers.
    void drawSky(const SpriteCamera& camera, const TransferLevelInfo& transfer) const;
    void drawWaveFarBack(const SpriteCamera& camera, const TransferLevelInfo& transfer) const;
    void drawWaveBack(const SpriteCamera& camera, const TransferLevelInfo& transfer) const;
    void drawWaveFront(const SpriteCamera& camera, const TransferLevelInfo& transfer) const;
    void drawTutArrows(const SpriteCamera& camera, const TransferLevelInfo& transfer) const;
    static bool showWater(const SpriteCamera& camera); // does not apply to the sky and the far back

    // These read and write the engine's part of the level's files, and finish the loading.
    void readXML(BGUI::XmlElement& element, Level& level);
    void writeXML(BGUI::XmlElement& element) const;
    void readBinary(BGUI::BinaryFile& file, int version, Level& level);
    void writeBinary(BGUI::BinaryFile& file, int version) const;
    void initPostLoadVars(bool forEditor);
    void initPostAddElement() { pass(&Layer::initPostAddElement); }
    void setNeededImages() { pass(&Layer::setNeededImages); }
    void setNeededSounds() { pass(&Layer::setNeededSounds); }
    void initEntityVisualReps() { pass(&Layer::initEntityVisualReps); }

private:
    bool hasLayer(int i) const { return i >= 0 && i < getNumLayers(); }
    static bool isIn(const LayerMask& mask, int i)
    {
        return static_cast<std::size_t>(i) < mask.size() && mask[i];
    }

    template <class Pass>
    void pass(Pass operation)
    {
        for (const std::unique_ptr<Layer>& layer : layers)
            (layer.get()->*operation)();
    }

    void removeWhatHasLeft();
    void gatherDue(std::span<const SpriteCamera* const> cameras);
    void initTileAnimations();

    LevelWater* getWater() const;
    void drawLayers(int first, int end, bool above, const SpriteCamera& camera,
                    const DisplayRect& display, const TransferLevelInfo& transfer,
                    const LayerMask* mask);
    void drawBodies(const SpriteCamera& camera, const DisplayRect& display,
                    const TransferLevelInfo& transfer); // for developers

    BGUI::Window* window;   // not owned
    Level* level = nullptr; // owns this
    bool editing = false;

    // Elements share the world, so it may outlive the engine.
    std::shared_ptr<b2World> world;
    ElementContactListener contactListener;
    ElementContactFilter contactFilter;
    BGUI::DebugDraw debugDraw;

    std::vector<std::unique_ptr<Layer>> layers;

    // One for each animation that decorations show. They share it, so that all play in step.
    std::map<std::string, std::shared_ptr<BGUI::Sprite>> tileAnimations;

    double timeSincePurge = 1000; // seconds; starts high so that the first step purges
    Layer::ElementPointers due;   // kept between steps for its memory
};
