#pragma once

#include "core/math/Vector2d.h"

#include <map>
#include <optional>
#include <string>

// Remembers where the level editor's camera last stood in each level, from one run to the next. It
// reads its file when it is made and writes it when it is destroyed.
class EditingMemory {
public:
    EditingMemory();
    ~EditingMemory();
    EditingMemory(const EditingMemory&) = delete;
    EditingMemory& operator=(const EditingMemory&) = delete;

    void remember(const std::string& levelName, const BGUI::Vector2d& cameraPos);
    std::optional<BGUI::Vector2d> recall(const std::string& levelName) const;

    // Notes in the preferences which multi-level is open; nothing for a single level.
    static void writeLastLevel(const std::optional<std::string>& multiLevelName);

private:
    std::map<std::string, BGUI::Vector2d> editingData;
};
