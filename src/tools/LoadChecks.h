#pragma once

// Each returns whether a registry holds all that its file does, so that saving it loses nothing. A
// missing file counts as loaded. Call them before the registry is edited.
bool animationsLoadedWhole();
bool skeletonsLoadedWhole();
bool intersectionsLoadedWhole();

inline constexpr char animationsFile[] = "animationdefs.xml";
inline constexpr char skeletonsFile[] = "skeletons.bin";
inline constexpr char intersectionsFile[] = "entityintersections.xml";
