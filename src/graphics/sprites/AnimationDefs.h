#pragma once

#include "core/Singleton.h"
#include "graphics/sprites/AnimationDef.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace BGUI {

// Every flip-book animation by name, read from "animationdefs.xml" in the editable-assets folder.
// "animationdefs.bin" beside it can hold the same.
class AnimationDefs : public Singleton<AnimationDefs> {
public:
    using DefPtr = std::shared_ptr<AnimationDef>;
    using DefsByName = std::map<std::string, DefPtr, std::less<>>;

    static DefPtr get(std::string_view name) { return instance()[name]; }
    DefPtr operator[](std::string_view name) const; // none when unknown

    // An animation that was deleted keeps its last name, since an open level may still show it. Empty
    // when it was never registered.
    std::string getName(const AnimationDef* definition) const;
    bool animationExists(std::string_view name) const { return defs.contains(name); }
    const DefsByName& getAll() const { return defs; }

    // These change nothing when the name is taken.
    void addAnimation(const std::string& name);
    void addCopiedAnimation(const std::string& name, const AnimationDef& definition);
    bool changeName(const DefPtr& definition, const std::string& newName);

    void deleteAnimation(std::string_view name);

    // Readers add to what is registered; a missing or damaged file adds nothing.
    bool readXML();
    bool readBinary();
    [[nodiscard]] bool writeXML() const;
    [[nodiscard]] bool writeBinary() const;

private:
    friend class Singleton<AnimationDefs>;
    AnimationDefs();

    std::string xmlPath;
    std::string binaryPath;
    DefsByName defs;
    std::multimap<std::string, DefPtr, std::less<>> deletedDefs;
};

}
