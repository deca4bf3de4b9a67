#pragma once

#include "effects/water/LightRayEngine.h"
#include "effects/water/TriangleStrip.h"
#include "effects/water/WaterDebrisEngine.h"
#include "effects/water/WaterLook.h"
#include "effects/water/WaveColumns.h"
#include "effects/water/WaveMaker.h"
#include "effects/water/WavePoolEngines.h"
#include "effects/water/WavePoolSettings.h"
#include "world/WorldBox.h"

#include <optional>
#include <string>
#include <vector>

class Level;
class SpriteToScreen;
class Swimmer;
struct TransferLevelInfo;

// One rectangular body of water with the sky above it: its waves, light rays and debris, and, while
// its visuals are active, its particles. Only the drawing passes need a screen.
//
// The surface is drawn as a plane in perspective: bands recede from the line of the waves to the
// far-back water line. The camera difference is the height of one band in world units. It is
// negative while the camera is high and sees the top of the surface, and positive when the camera is
// deep and sees the underside.
class WavePool {
public:
    // The level, if there is one, gives the scale at which bubbles rise.
    explicit WavePool(const WavePoolSettings& settings, const Level* level = nullptr);
    ~WavePool();
    WavePool(const WavePool&) = delete;
    WavePool& operator=(const WavePool&) = delete;

    // Borrows and returns the particle engines. Without them, the getters return null.
    void activateVisuals();
    void deactivateVisuals();
    WaterParticleEngine* getWaterParticleEngine() const { return lent ? &lent->water : nullptr; }
    BloodParticleEngine* getBloodParticleEngine() const { return lent ? &lent->blood : nullptr; }
    AirParticleEngine* getAirParticleEngine() const { return lent ? &lent->air : nullptr; }
    SpeedDebrisEngine* getSpeedDebrisEngine() const { return lent ? &lent->speedDebris : nullptr; }

    void initialize(const BGUI::Matrix2d& worldToScreen, double farBackLine);
    void update(const BGUI::Matrix2d& worldToScreen);
    void setCameraCenterX(double x) { columns.centreOn(x); }

    // The sky above the water belongs to the pool; "close" ends a little above the surface.
    bool isPointInPool(const BGUI::Vector2d& point) const;
    bool isPointInPoolClose(const BGUI::Vector2d& point) const;

    // The y of the surface: still, at the nearest column, and between columns.
    double getWaterLevel() const { return settings.topLeft.y; }
    double getWaveHeight(double x) const { return getWaterLevel() + columns.heightAt(x); }
    double getWaveHeightPrecise(double x) const;
    double getDistUnderwater(const BGUI::Vector2d& point) const;
    double getDistUnderwaterPrecise(const BGUI::Vector2d& point) const;

    // A positive push or strength presses the water down.
    void splash(int column, float push) { columns.push(column, push); }
    void splashPosition(double x, float push) { columns.pushAround(x, push); }
    void splashPositionWithParticles(double x, float strength, const BGUI::Vector2d& velocity,
                                     const Swimmer& entity);
    void createSurfaceFoam(const Swimmer& entity); // if it is fast and just below the surface

    const WavePoolSettings& getSettings() const { return settings; }
    const BGUI::Vector2d& getTopLeft() const { return settings.topLeft; }
    const BGUI::Vector2d& getBottomRight() const { return settings.bottomRight; }
    double getWavePoolWidth() const { return getBottomRight().x - getTopLeft().x; }
    double getWavePoolHeight() const { return getBottomRight().y - getTopLeft().y; }
    bool getDrawBackWater() const { return settings.drawBackWater; }
    bool getFadeEdges() const { return settings.fadeEdges; }
    double getMeterPerPix() const;
    const WaveColumns& getColumns() const { return columns; }

    int getWaterType() const { return settings.waterType; }
    void setWaterType(int type);
    const WaterLook& getLook() const { return WaterLook::of(settings.waterType); }
    static std::string waterTypeToString(int type) { return WaterLook::of(type).name; }
    static int stringToWaterType(const std::string& name); // 0 for an unknown name

    // The most that cameras can show of the world, and of this pool.
    double getMaxVisibleWorldWidth() const { return maxVisible.x; }
    double getMaxVisibleWorldHeight() const { return maxVisible.y; }
    double getMaxVisibleWorldAndPoolWidth() const;
    double getMaxVisibleWorldAndPoolHeight() const;

    // The largest view around a centre, moved into the pool, relative to that centre.
    WorldBox getViewWindow(const BGUI::Vector2d& centre) const;
    static BGUI::Vector2d getScreenCentre(const BGUI::Matrix2d& worldToScreen); // in the world

    // While play moves between sub-levels, this blends the camera differences of both.
    double getCamDiff(const BGUI::Matrix2d& worldToScreen, const TransferLevelInfo& transfer) const;

    // The lines of the far sea: where it begins, where its two layers overlap, and the far-back line.
    double getPosY4(double camDiff) const { return getWaterLevel() + 3 * camDiff; }
    double getPosY45Middle1(double camDiff) const { return getWaterLevel() + 3.94 * camDiff; }
    double getPosY45Middle2(double camDiff) const { return getWaterLevel() + 4.06 * camDiff; }
    double getPosY5(double camDiff) const { return getWaterLevel() + 5 * camDiff; }

    // The passes, back to front.
    void drawSky(const SpriteToScreen& mapping, const TransferLevelInfo& transfer) const;
    void drawFarBack(const SpriteToScreen& mapping, const TransferLevelInfo& transfer);
    void drawBack(const SpriteToScreen& mapping, const TransferLevelInfo& transfer);
    void drawParticles(const SpriteToScreen& mapping) const;
    void drawFront(const SpriteToScreen& mapping, const TransferLevelInfo& transfer);
    void draw(const SpriteToScreen& mapping, const TransferLevelInfo& transfer); // back, then front

    // The edge columns of the level being left reach far out, so that no gap opens beside them.
    bool getTransferLevelExtendEdge(const TransferLevelInfo& transfer) const;

    void testChangeWaterTextureSize(double factor) { textureScale *= static_cast<float>(factor); }

private:
    struct SurfaceView;
    struct Row;

    void updateDebrisEngines(const BGUI::Matrix2d& worldToScreen, double farBackLine,
                             bool initialising);

    double getCamDiffHelper(const BGUI::Matrix2d& worldToScreen, double surfaceY) const;
    void drawWaterBackground(const SpriteToScreen& mapping, double camDiff) const;
    void drawRow3FillBackRow(const SpriteToScreen& mapping, double camDiff) const;
    void drawBackLayers(const SpriteToScreen& mapping, double camDiff);
    void drawWaterBackLayer(const SpriteToScreen& mapping, const EffectCell& picture, double startX,
                            double top, double bottom);
    void drawDebris(const SpriteToScreen& mapping, WaterDebrisEngine::Depth depth) const;

    SurfaceView viewSurface(const SpriteToScreen& mapping, const TransferLevelInfo& transfer) const;
    void drawRow(const SurfaceView& view, const Row& row);
    void drawFoam(const SurfaceView& view, bool back);
    void drawColourizeFront(const SurfaceView& view);
    void drawTintBottomEdge(const SurfaceView& view, const BGUI::Colour& tint);

    WavePoolSettings settings;
    const Level* level;
    BGUI::Vector2d maxVisible;
    WaveColumns columns;
    std::vector<WaveMaker> waveMakers;
    BGUI::Vector2df textureScroll;            // pixels of the tile
    BGUI::Vector2df textureScale = {1, 0.5f}; // along the surface, and into the distance
    std::optional<WaterDebrisEngine> debris;
    std::optional<LightRayEngine> backRays;
    std::optional<LightRayEngine> frontRays;
    LentEngines* lent = nullptr; // owned by WavePoolEngines

    TriangleStrip strip;
    EffectCell foamCell = "waterfoam";
    EffectCell backCell;
    EffectCell farBackCell;
};
