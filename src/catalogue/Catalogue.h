#pragma once

class ElementEntityDefs;

// Fills the registry with every creature and object of the game, by running the steps below in
// their order. Start-up hands it to ElementEntityDefs, whose constructor calls it.
//
// The definitions are tables. A base (bases/) is built from scratch and has a look, sounds and a
// body. A variant (variants/) is a copy of a base with the rules and controllers for one level.
// Level files store the definitions' names and profiles store the kinds' names, so never change one.
void buildCatalogue(ElementEntityDefs& defs);

// Steps 1 to 4 and 7 to 9 are free for additions.
inline void elementEntityDefsInit1(ElementEntityDefs&) {}
inline void elementEntityDefsInit2(ElementEntityDefs&) {}
inline void elementEntityDefsInit3(ElementEntityDefs&) {}
inline void elementEntityDefsInit4(ElementEntityDefs&) {}
void elementEntityDefsInit5(ElementEntityDefs& defs);  // bases: creatures and craft
void elementEntityDefsInit5b(ElementEntityDefs& defs); // bases: objects; geometry; first variants
void elementEntityDefsInit6(ElementEntityDefs& defs);  // variants: life of the open sea
void elementEntityDefsInit6b(ElementEntityDefs& defs); // variants: the coast, the surface, the sky
inline void elementEntityDefsInit7(ElementEntityDefs&) {}
inline void elementEntityDefsInit8(ElementEntityDefs&) {}
inline void elementEntityDefsInit9(ElementEntityDefs&) {}
void elementEntityDefsInit10(ElementEntityDefs& defs); // numbers the kinds and the categories
