/*
 * Keeps the animations by name and fills itself from the XML file on construction. Definitions are
 * shared by pointer, so renaming or deleting one moves the same object and a sprite that plays it
 * goes on undisturbed. Deleted entries go to a second map, which getName searches after the live
 * one.
 */
#include "graphics/sprites/AnimationDefs.h"

#include "core/files/Pathnames.h"

#include <algorithm>

namespace BGUI {

AnimationDefs::AnimationDefs()
    : xmlPath(Pathnames::instance().getEditableAssets() + "animationdefs.xml"),
      binaryPath(Pathnames::instance().getEditableAssets() + "animationdefs.bin")
{
    readXML();
}

AnimationDefs::DefPtr AnimationDefs::operator[](std::string_view name) const
{
    const auto found = defs.find(name);
    return found != defs.end() ? found->second : nullptr;
}

std::string AnimationDefs::getName(const AnimationDef* definition) const
{
    const auto isIt = [definition](const auto& entry) { return entry.second.get() == definition; };
    if (const auto found = std::ranges::find_if(defs, isIt); found != defs.end())
        return found->first;
    const auto deleted = std::ranges::find_if(deletedDefs, isIt);
    return deleted != deletedDefs.end() ? deleted->first : std::string();
}

void AnimationDefs::addAnimation(const std::string& name)
{
    addCopiedAnimation(name, {});
}

void AnimationDefs::addCopiedAnimation(const std::string& name, const AnimationDef& definition)
{
    if (!animationExists(name))
        defs.emplace(name, std::make_shared<AnimationDef>(definition));
}

bool AnimationDefs::changeName(const DefPtr& definition, const std::string& newName)
{
    // The definition's own present name also counts as taken. A deleted definition passes: nothing
    // is erased below, and it is registered again under the new name.
    if (!definition || newName.empty() || animationExists(newName))
        return false;
    const DefPtr kept = definition; // the argument may refer to the entry that is erased below
    std::erase_if(defs, [&kept](const auto& entry) { return entry.second == kept; });
    defs.emplace(newName, kept);
    return true;
}

void AnimationDefs::deleteAnimation(std::string_view name)
{
    const auto found = defs.find(name);
    // The entry moves over whole. It goes into a multimap because one name can be deleted, added
    // again and deleted again.
    if (found != defs.end())
        deletedDefs.insert(defs.extract(found));
}

}
