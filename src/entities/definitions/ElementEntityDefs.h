#pragma once

#include "core/Singleton.h"
#include "core/math/Colour.h"
#include "world/EntityDefinitions.h"

#include <map>
#include <memory>
#include <string>

class ElementEntity;

// One fully configured prototype for each kind of creature and object, by name. Every entity of a
// level is a copy of one.
//
// The catalogue fills it in this order: the definitions built from scratch, readIntersectionsXML,
// the definitions that are copies of those, EatenEntityDefs::initDefs, setAICategoriesFromStrings.
class ElementEntityDefs final : public BGUI::Singleton<ElementEntityDefs>,
                                public EntityDefinitions {
public:
    using Definitions = std::map<std::string, std::shared_ptr<ElementEntity>>;

    // Start-up sets this before the first use; without it the registry starts empty. It runs inside
    // the constructor, so it must not call instance().
    static inline void (*buildCatalogue)(ElementEntityDefs& defs) = nullptr;

    static inline int gooAIcategory = -1; // that of the players' creatures

    void addDef(const std::shared_ptr<ElementEntity>& definition); // replaces one of its name
    void removeDef(const std::string& name) { definitions.erase(name); }
    std::shared_ptr<ElementEntity> getDef(const std::string& name) const; // null when unknown
    ElementEntity* getDefRawPointer(const std::string& name) const { return getDef(name).get(); }
    const Definitions& getDefs() const { return definitions; }

    // Builds and adds a definition that never moves, shows one cell and is an eatable kind of its own.
    // With `reactsToAll` it gets the rule to do nothing on touching any other entity.
    void createStaticEntity(const std::string& name, const std::string& displayNameKey,
                            const std::string& cellName, const BGUI::Colour& effectColour,
                            const std::string& eatenSound, bool reactsToAll);

    std::shared_ptr<LevelEntity> findDefinition(const std::string& name) const override;
    std::shared_ptr<LevelEntity> createPlainEntity() const override;

    // The definitions' sizes, shapes and shadows: "entityintersections.xml" in the editable-assets
    // folder. The reader first gives every definition new, empty shape lists.
    bool readIntersectionsXML();
    [[nodiscard]] bool writeIntersectionsXML() const;
    // "entityintersections.bin" beside it holds a part of the same, for tools.
    bool readIntersectionsBinary();
    [[nodiscard]] bool writeIntersectionsBinary() const;

    // Passes over all definitions.
    void setAICategoriesFromStrings();
    void initializeAnimatingEntities();
    void initializeWavyImages();
    void calcSizeAndCoverage(); // these three are for tools
    void calcDiameters();
    void generateSmallScaleShapes();

private:
    friend class BGUI::Singleton<ElementEntityDefs>;
    ElementEntityDefs();
    ~ElementEntityDefs() = default;

    Definitions definitions;
};
