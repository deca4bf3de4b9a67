#pragma once

class ElementEntity;

// Makes a definition a player's creature: its movement, components, rules and controller.
void setPlayerAttributes(ElementEntity& creature);

// The eyes and bloody mouths that the dolphin and the goldfish also have as creatures of a level.
void addDolphinFace(ElementEntity& creature);
void addGoldfishEye(ElementEntity& creature);
