#pragma once

#include <vector>

class ElementEntity;

// Tints an entity for a moment with the effect colours of what it has just eaten.
class EntityColourModifier {
public:
    void eatEntity(const ElementEntity& eater, const ElementEntity& prey);
    void update();
    void copyInto(const EntityColourModifier& other) { *this = other; } // takes over its meals

    double getR() const { return red; }
    double getG() const { return green; }
    double getB() const { return blue; }

private:
    struct TintEntry {
        double red;
        double green;
        double blue;
        double weight;
        double age = 0; // seconds
    };

    double red = 1;
    double green = 1;
    double blue = 1;
    std::vector<TintEntry> tints;
};
