/*
 * Defines structs of editable values and one command template that sets them so that it can be
 * undone. The command keeps two copies of a struct: execute reads the present values into the old
 * one and then writes the new one, and undo writes the old one back. A further set of values needs
 * a commandName, a read and a write to work with the template.
 */
#pragma once

#include "editor/Grid.h"
#include "editor/commands/Command.h"
#include "world/WorldBox.h"

class LevelEditor;

// The sets of values that the property dialogs edit. `read` takes them from what the editor has open.
// `write` puts them back, and returns false if that is not possible.

struct LayerProperties {
    // The command takes this as its name, which the menu shows after "Undo ".
    static constexpr char commandName[] = "Set Layer Properties";

    // Has to be set before read or write is called; read does not change it.
    int layerIndex = -1; // which layer `read` and `write` mean
    std::string name;    // must not be empty
    bool sortedDraw = true;
    bool drawAbove = false;
    double parallaxX = 1;
    double parallaxY = 1;
    bool horizonLocked = false;

    void read(const LevelEditor& editor);
    bool write(LevelEditor& editor) const;
};

struct LevelProperties {
    static constexpr char commandName[] = "Set Level Properties";

    bool sideScroll = false;
    double waterLevel = 0;
    WorldBox edges;
    double growthRate = 0;
    int characterLayer = 0;
    int farBackWaterAfterLayer = 0;
    int backWaterAfterLayer = 0;
    int frontWaterAfterLayer = 0;

    void read(const LevelEditor& editor);
    bool write(LevelEditor& editor) const;
};

struct MultiLevelProperties {
    static constexpr char commandName[] = "Set MultiLevel Properties";

    int timeLimit = 0;
    int victoryType = 0;
    int numSpecialEntities = 0;
    int goldTime = 0;
    int silverTime = 0;
    int bronzeTime = 0;
    std::string smallerFailureStringID;
    std::string tipScriptFunction;
    std::string comicStartFunction;
    std::string comicEndFunction;
    std::string musicLevelFunction;

    void read(const LevelEditor& editor);
    bool write(LevelEditor& editor) const;
};

struct GridProperties {
    static constexpr char commandName[] = "Grid Properties";

    Grid grid;

    void read(const LevelEditor& editor);
    bool write(LevelEditor& editor) const;
};

// Sets one of those sets of values.
template <class Properties>
class CommandSetProperties : public Command {
public:
    // The old values start as a copy of the new ones because read does not fill in layerIndex.
    // Without the copy, undo would not know which layer to restore.
    CommandSetProperties(LevelEditor& editor, const Properties& values)
        : editor(editor),
          newValues(values),
          oldValues(values)
    {
        setName(Properties::commandName);
    }

private:
    bool execute() override
    {
        // Read on each execution, a redo included, and before the write that replaces these values
        // in the editor.
        oldValues.read(editor);
        // Compiled in just for a set with a member called `name`, which here is LayerProperties.
        // It comes before the write, so an empty name fails without changing the layer.
        if constexpr (requires { newValues.name; })
            if (newValues.name.empty())
                return false;
        return newValues.write(editor);
    }

    // Restores what the latest execute has read; before that, oldValues is no more than a copy of
    // the new values.
    void undo() override { oldValues.write(editor); }

    LevelEditor& editor;
    Properties newValues;
    Properties oldValues;
};

using CommandSetLayerProperties = CommandSetProperties<LayerProperties>;
using CommandSetLevelProperties = CommandSetProperties<LevelProperties>;
using CommandSetMultiLevelProperties = CommandSetProperties<MultiLevelProperties>;
using CommandGridProperties = CommandSetProperties<GridProperties>;
