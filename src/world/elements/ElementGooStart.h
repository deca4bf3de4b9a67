#pragma once

#include "world/elements/BoxElement.h"

#include <string>

// Where a player's creature begins a level, and which creature that is. One start may count for
// several ways of playing.
class ElementGooStart : public BoxElement {
public:
    ElementGooStart() : BoxElement(10) {}

    std::string getDebugName() const override { return "Goo Start"; }
    ElementType getElementType() const override { return ElementType::gooStart; }

    // Setting the width or the area computes the other from the creature's proportions;
    // calcOtherVars computes the height. If the creature is unknown, only the value that is set
    // changes.
    void setDefaultSize() { setWidth(100); }
    void setWidth(double newWidth) override;
    void setArea(double newArea); // not below 0
    double getArea() const { return area; }
    void scaleFromCurrent(double factor) override { setWidth(getWidth() * factor); }
    void calcOtherVars() override { setHeight(getWidth()); }

    void setSinglePlayer(bool on) { singlePlayer = on; }
    bool getSinglePlayer() const { return singlePlayer; }
    void setMultiPlayer1(bool on) { multiPlayer1 = on; }
    bool getMultiPlayer1() const { return multiPlayer1; }
    void setMultiPlayer2(bool on) { multiPlayer2 = on; }
    bool getMultiPlayer2() const { return multiPlayer2; }

    // The creature by its number: 0 dolphin, 1 shark, 2 goldfish. A second player without a start
    // plays its partner.
    void setEntityTypeIndex(int index) { entityType = index; }
    int getEntityTypeIndex() const { return entityType; }
    std::string getEntityTypeString() const { return convertEntityType(entityType); }
    int getDefaultPartnerEntity() const;
    std::string getDefaultPartnerEntityString() const;
    static std::string convertEntityType(int index); // "none" when unknown

    void readXML(BGUI::XmlElement& element) override;
    void writeXML(BGUI::XmlElement& element) const override;
    void writeFlashXML(BGUI::XmlElement& element) const; // its export form

    void draw(const SpriteToScreen&) override {}
    std::shared_ptr<Element> clone() const override;

private:
    double area = 10;
    bool singlePlayer = true;
    bool multiPlayer1 = false;
    bool multiPlayer2 = false;
    int entityType = 0;
};
