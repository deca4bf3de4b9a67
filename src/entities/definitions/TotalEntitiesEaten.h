#pragma once

#include "core/Singleton.h"
#include "profile/ProfileStore.h"

#include <map>
#include <span>
#include <string>

class ElementEntity;

// How many of one eatable kind were eaten.
struct EatenCount {
    int kind = -1; // its number in EatenEntityDefs
    int count = 0;
};

// Every eatable kind, by its name.
using TotalEntitiesEatenProfile = std::map<std::string, EatenCount>;

// How many things of each eatable kind the active profile has eaten over all plays. Adding doesn't
// save. Create it after the catalogue and before a profile becomes active.
class TotalEntitiesEaten : public BGUI::Singleton<TotalEntitiesEaten>, public ProfileStore {
public:
    // Adds the meals of one play and returns their sum, for the platform's statistics.
    int addEatenEntities(std::span<const EatenCount> meals);
    void addEntities(const ElementEntity& entity, int count); // no effect unless it has a kind

    int getTotalEntitiesEaten() const;
    int getNumEatenSpecificType(const std::string& kindName) const;
    const TotalEntitiesEatenProfile& getEatenNumProfile() const { return active; }

    // The gallery shows a copy of the totals, which changes only here and when a file is read.
    void copyActiveToGallery() { gallery = active; }
    const TotalEntitiesEatenProfile& getGalleryEatenNumProfile() const { return gallery; }

private:
    friend class BGUI::Singleton<TotalEntitiesEaten>;
    TotalEntitiesEaten();
    ~TotalEntitiesEaten() override;

    void clear() override;
    bool read(BGUI::XmlElement& root) override;
    BGUI::XmlElement write() const override;

    void add(const EatenCount& meal);

    TotalEntitiesEatenProfile active;
    TotalEntitiesEatenProfile gallery;
};
