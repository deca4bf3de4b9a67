#pragma once

#include "world/elements/BoxElement.h"

#include <array>
#include <string>

// One body of water as the level's file describes it. It does nothing itself: the level's water is
// created from it at loading, and keeps no reference to it.
//
// The water fills the rectangle between two corners, which are relative to the position and always
// in order. The box is only the handle by which it is moved.
class ElementWater : public BoxElement {
public:
    std::string getDebugName() const override { return "Water"; }
    ElementType getElementType() const override { return ElementType::water; }

    // If the corners cross, their coordinates on that axis are swapped.
    void setTopLeft(const BGUI::Vector2d& corner);
    void setBottomRight(const BGUI::Vector2d& corner);
    const BGUI::Vector2d& getTopLeft() const { return topLeft; }
    const BGUI::Vector2d& getBottomRight() const { return bottomRight; }
    void setWorldTopLeft(const BGUI::Vector2d& corner) { setTopLeft(corner - pos); }
    void setWorldBottomRight(const BGUI::Vector2d& corner) { setBottomRight(corner - pos); }
    BGUI::Vector2d getWorldTopLeft() const { return pos + topLeft; }
    BGUI::Vector2d getWorldBottomRight() const { return pos + bottomRight; }
    void setPosLeavePathUnchanged(const BGUI::Vector2d& newPos) { setPos(newPos); }
    void scaleFromCurrent(double factor) override; // the corners too

    void setName(const std::string& newName) { name = newName; }
    const std::string& getName() const { return name; }

    // The sky above it and the ground behind it, in world units.
    void setDrawSkyBackground(bool on) { drawSkyBackground = on; }
    bool getDrawSkyBackground() const { return drawSkyBackground; }
    void setDelayDrawBackground(bool on) { delayDrawBackground = on; }
    bool getDelayDrawBackground() const { return delayDrawBackground; }
    void setSkyBottomOffsetY(double offset) { skyBottomOffsetY = offset; }
    double getSkyBottomOffsetY() const { return skyBottomOffsetY; }
    void setSkyHeightWorld(double height) { skyHeightWorld = height; }
    double getSkyHeightWorld() const { return skyHeightWorld; }
    void setDrawWaterBackground(bool on) { drawWaterBackground = on; }
    bool getDrawWaterBackground() const { return drawWaterBackground; }
    void setWaterDepthWorld(double depth) { waterDepthWorld = depth; }
    double getWaterDepthWorld() const { return waterDepthWorld; }

    void setDrawFrontWater(bool on) { drawFrontWater = on; }
    bool getDrawFrontWater() const { return drawFrontWater; }
    void setDrawBackWater(bool on) { drawBackWater = on; }
    bool getDrawBackWater() const { return drawBackWater; }
    void setFadeEdges(bool on) { fadeEdges = on; }
    bool getFadeEdges() const { return fadeEdges; }

    // 1 is the normal size of each.
    void setWaveSize(double size) { waveSize = size; }
    double getWaveSize() const { return waveSize; }
    void setDebrisScale(double scale) { debrisScale = scale; }
    double getDebrisScale() const { return debrisScale; }

    void setLightRay1(bool on) { lightRay1 = on; }
    bool getLightRay1() const { return lightRay1; }
    void setLightRay2(bool on) { lightRay2 = on; }
    bool getLightRay2() const { return lightRay2; }
    void setWaterType(int type) { waterType = type; } // 0 tropical, 1 temperate, 2 arctic
    int getWaterType() const { return waterType; }

    // There are three kinds of debris. For any other number these return false or do nothing.
    void setDebrisVisible(int kind, bool on);
    bool getDebrisVisible(int kind) const;

    void readXML(BGUI::XmlElement& element) override; // position and size only, as in writeXML
    void writeXML(BGUI::XmlElement& element) const override;
    void readBinary(BGUI::BinaryFile& file, LevelRecords& records) override;
    void writeBinary(BGUI::BinaryFile& file, LevelRecords& records) const override;

    void draw(const SpriteToScreen& mapping) override; // for developers
    std::shared_ptr<Element> clone() const override;

private:
    void orderCorners();

    BGUI::Vector2d topLeft;
    BGUI::Vector2d bottomRight;
    std::string name;
    bool drawSkyBackground = false;
    bool delayDrawBackground = false;
    double skyBottomOffsetY = 0;
    double skyHeightWorld = 2000;
    bool drawWaterBackground = false;
    double waterDepthWorld = 1500;
    bool drawFrontWater = false;
    bool drawBackWater = false;
    bool fadeEdges = false;
    double waveSize = 1;
    double debrisScale = 1;
    bool lightRay1 = true;
    bool lightRay2 = true;
    int waterType = 0;
    std::array<bool, 3> debrisVisible = {true, true, true};
};
