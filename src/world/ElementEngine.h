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
    std::shared_ptr<Element> element; // none when the way is free
    BGUI::Vector2d point;             // where it will be touched
    BGUI::Vector2d normal;            // of its surface there
};

// The world of one level: its layers with all elements, and the physics that their bodies live in.
//
// One step goes: physics, consequences of the contacts, clearing out what has been removed, then the
// elements that are due. Elements leave only in that clearing, so pointers to them stay good from one
// to the next.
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

    // Layers by index, back to front. None, or no effect, for an index outside the list.
    int getNumLayers() const { return static_cast<int>(layers.size()); }
    Layer* getLayer(int i) const;
    void setLayer(int i, std::unique_ptr<Layer> layer);
    Layer& addLayer();
    void addLayer(int i, std::unique_ptr<Layer> layer); // before that one; at most at the end
    std::unique_ptr<Layer> removeLayer(int i);
    void deleteLayer(int i) { removeLayer(i); }
    void clear(); // all layers with all that is in them

    // Uses the last layer if there is no such layer, as when a creature moves to another sub-level.
    void addElement(const std::shared_ptr<Element>& element, int layer);
    // From the layer that it answers; getNumLayers() when in none.
    int removeElement(const std::shared_ptr<Element>& element);
    void removeElement(const std::shared_ptr<Element>& element, int layer);
    void removeElementsAt(const BGUI::Vector2d& point, int layer, double radius, Elements& removed);
    bool findElement(const Element* element, int& layer, Quadtree*& node); // -1 and none when gone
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

    // Searches for an entity on behalf of another one, which is never found itself. Distances are
    // between edges. See Quadtree for what they prefer.
    std::shared_ptr<LevelEntity> getClosestEntity(EntitySearcher& searcher, double maximumDistance,
                                                  bool ignoreJustEmitted) const;
    std::shared_ptr<LevelEntity> getClosestEntityWithArea(EntitySearcher& searcher,
                                                          double withinRadius,
                                                          const Level& withinLevel,
                                                          double maximumArea) const;
    std::shared_ptr<LevelEntity> getClosestTouch(EntitySearcher& searcher,
                                                 const BGUI::Vector2d& touchPoint,
                                                 double withinRadius) const;
    void getEntitiesInRadius(const BGUI::Vector2d& point, double radius, double maximumArea,
                             std::vector<LevelEntity*>& found) const;
    void getEntitiesInRadiusShared(const BGUI::Vector2d& point, double radius, double maximumArea,
                                   std::vector<std::shared_ptr<LevelEntity>>& found) const;

    // Along the way of the searcher's entity, as far as it gets in `seconds` but not less than the
    // minimum: the nearest thing that the searcher avoids, and the largest that the entity would eat.
    Obstacle intersectFuture(EntitySearcher& searcher, double seconds, double minimum) const;
    std::shared_ptr<LevelEntity> intersectFutureLargestEdible(EntitySearcher& searcher,
                                                              double seconds, double minimum) const;

    void update(std::span<const SpriteCamera* const> cameras);

    // What each camera of the last update shows of the world. Elements that nobody sees save effort.
    static inline std::vector<WorldBox> updateAreas;

    // A level is drawn in two goes: layers and water, then the layers above everything. The level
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
    static bool showWater(const SpriteCamera& camera); // but for the sky and the far back

    // The engine's share of the level's files, and what follows once both have been read.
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

    double timeSincePurge = 1000; // seconds; so much that the first step clears out
    Layer::ElementPointers due;   // kept between steps for its memory
};
