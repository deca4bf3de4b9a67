#pragma once

#include "core/Singleton.h"

#include <memory>
#include <string>
#include <utility>
#include <vector>

class ElementEntity;

// One eatable kind, with a private copy of its first definition for the gallery and the displays.
class EatenEntityDef {
public:
    EatenEntityDef(std::shared_ptr<ElementEntity> displayEntity, std::string name)
        : displayEntity(std::move(displayEntity)),
          name(std::move(name))
    {}

    const std::shared_ptr<ElementEntity>& getDef() const { return displayEntity; }
    const std::string& getName() const { return name; }

private:
    std::shared_ptr<ElementEntity> displayEntity;
    std::string name;
};

// The kinds under which meals are counted: the variants of a creature are all one kind. A kind's
// number is its index, and every entity carries the number of its kind.
class EatenEntityDefs : public BGUI::Singleton<EatenEntityDefs> {
public:
    // The catalogue declares which definitions introduce a kind and which count as an existing one.
    void addAndSetEaten(const std::string& name, const std::shared_ptr<ElementEntity>& definition);
    void setEaten(const std::string& name, const std::shared_ptr<ElementEntity>& definition);
    bool nameAlreadyInAddAndSetList(const std::string& name) const;
    void initDefs(); // makes the kinds and numbers the declared definitions

    int getNumDefs() const { return static_cast<int>(kinds.size()); }
    std::shared_ptr<EatenEntityDef> getDef(int index) const;                // null outside the list
    int getIndexFromName(const std::string& name) const;                    // the first, or -1
    std::vector<std::shared_ptr<ElementEntity>> getDisplayEntities() const; // of all kinds

    void initializeWavyImages();

private:
    friend class BGUI::Singleton<EatenEntityDefs>;
    EatenEntityDefs() = default;

    struct Declaration {
        std::string name;
        std::shared_ptr<ElementEntity> definition;
    };

    std::vector<Declaration> addAndSetList;
    std::vector<Declaration> setList;
    std::vector<std::shared_ptr<EatenEntityDef>> kinds;
};
