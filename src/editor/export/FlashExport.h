#pragma once

#include "editor/export/FlashAdjustments.h"

class ElementEntityDefs;

// The Flash export: a second XML form of the game's content, which the game itself never reads.
// Player starts and shapes write their own, with writeFlashXML.

// Writes "flashlevels/entitydefs.xml" in the editable-assets folder.
[[nodiscard]] bool
writeIntersectionsFlashXML(const ElementEntityDefs& definitions,
                           const FlashAdjustments& adjustments = flashAdjustments());

// Writes a controller that belongs to an entity, and its target rules, into the element.
void writeFlashNormalXML(const EntityController& controller, BGUI::XmlElement& element,
                         const Level& level,
                         const FlashAdjustments& adjustments = flashAdjustments());
