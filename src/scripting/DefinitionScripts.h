#pragma once

#include "scripting/ScriptBindings.h"

#include <memory>
#include <optional>
#include <string>

class ControllerAttack;
class ControllerAvoid;
class ControllerEvade;
class ControllerZodiDed;
class ElementEntity;
class ElementEntityDefs;
class VisualRepAnimations;
class VisualRepImages;

// Lets a Lua script build entity definitions step by step, as the catalogue does in code. The game
// has no such script of its own; start-up runs one if the data holds it.
//
// There is one current object of each kind: a definition, two visual reps and four controllers. A
// "...New" function replaces it, and the other functions change it, also after it has been added or
// registered. A call is ignored while its current object is missing.
class DefinitionScripts {
public:
    explicit DefinitionScripts(ElementEntityDefs& registry) : registry(registry) {}

    // Adds the 18 basic functions to the game's Lua state, for as long as this object lives.
    void setElementEntityDefs();

    // Runs "elemententitydefs.lua" in a state of its own, which has all the functions and no
    // standard library. Returns false if the script is missing or fails.
    bool loadElementEntityDefs();
    static std::string getScriptPath();

private:
    template <class Rep>
    struct CurrentRep {
        std::shared_ptr<Rep> rep; // once added, this shares the ownership of its definition
        bool isAdded = false;
    };

    void bindBasics(ScriptBindings& bindings);
    void bindDefinitions(ScriptBindings& bindings);
    void bindVisualReps(ScriptBindings& bindings);
    void bindControllers(ScriptBindings& bindings);
    void bindRegistries(ScriptBindings& bindings);

    std::shared_ptr<ElementEntity> findDefinition(const std::string& name) const; // or null
    template <class Rep>
    void addToDefinition(CurrentRep<Rep>& current);
    template <class Controller>
    void bindController(ScriptBindings& bindings, const char* newName, const char* addName,
                        std::shared_ptr<Controller>& current);

    ElementEntityDefs& registry;

    std::shared_ptr<ElementEntity> entityDef;
    CurrentRep<VisualRepAnimations> visualRepAnimations;
    CurrentRep<VisualRepImages> visualRepImages;
    std::shared_ptr<ControllerZodiDed> contZodiDed;
    std::shared_ptr<ControllerEvade> contEvade;
    std::shared_ptr<ControllerAvoid> contAvoid;
    std::shared_ptr<ControllerAttack> contAttack;

    std::optional<ScriptBindings> gameBindings;
};
