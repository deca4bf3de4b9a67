#pragma once

class ElementEntity;

// Chooses the skeleton animations of a creature that swims and bites: idle or swim for the body, and
// over it an opening of the mouth.
class SwimBiteAnim {
public:
    void setEntity(ElementEntity* newEntity) { entity = newEntity; }
    void copyFrom(const SwimBiteAnim* other); // whether the mouth is open; no effect for null

    void playSwimAnimation(double speed);
    void playIdleAnimation(double speed);
    // `ratio` is the prey's area over the creature's, or below 0 for talking alone.
    void playOpenMouthAnimation(double ratio, bool talking);
    void playCloseMouthAnimation(); // tells the entity once the mouth has closed

private:
    ElementEntity* entity = nullptr; // owns this
    bool mouthOpen = false;
};
