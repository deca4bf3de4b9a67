/*
 * Finds out whether the registries in memory hold all that their files contain, so that an editor
 * can tell if saving would lose something. The XML files are walked entry by entry and compared
 * with the registry, while the skeleton file is read through once more. A file that does not exist
 * counts as whole, since there is nothing in it to lose.
 */
#include "tools/LoadChecks.h"

#include "core/files/BinaryFile.h"
#include "core/files/Pathnames.h"
#include "core/files/XmlDocument.h"
#include "entities/ElementEntity.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "graphics/skeleton/Skeleton.h"
#include "graphics/sprites/AnimationDefs.h"
#include "host/Files.h"

using namespace BGUI;

namespace {

std::string pathOf(const char* fileName)
{
    return Pathnames::instance().getEditableAssets() + fileName;
}

int countChildren(XmlElement& element)
{
    // The element keeps its own place in the iteration, so counting uses it up.
    int count = 0;
    while (element.iterateChildren())
        ++count;
    return count;
}

// Returns false if the file is damaged, or if `isLoaded` refuses one of its entries.
bool allEntriesLoaded(const char* fileName, bool (*isLoaded)(const std::string&, XmlElement&))
{
    if (!host::files::exists(pathOf(fileName)))
        return true;
    XmlDocument document;
    if (!document.loadFile(pathOf(fileName)))
        return false;

    XmlElement root = document.getRoot();
    while (XmlElement entry = root.iterateChildren()) {
        std::string name;
        entry.queryStringAttribute("name", name);
        if (!isLoaded(name, entry))
            return false;
    }
    return true;
}

}

// The reader drops frames whose cell is unknown.
bool animationsLoadedWhole()
{
    return allEntriesLoaded(animationsFile, [](const std::string& name, XmlElement& entry) {
        const auto animation = AnimationDefs::get(name);
        // An entry with 8 children that gave only 7 frames fails here, as does one with no
        // animation.
        return animation && animation->getNumFrames() == countChildren(entry);
    });
}

bool skeletonsLoadedWhole()
{
    if (!host::files::exists(pathOf(skeletonsFile)))
        return true;
    BinaryFile file;
    if (!file.openReadFile(pathOf(skeletonsFile)))
        return false;

    const int count = file.readCount(Skeleton::leastBytes);
    // The skeletons are thrown away, because only the success of reading matters. The loop ends at
    // the first failure.
    for (int i = 0; i < count && !file.hasFailed(); ++i)
        Skeleton().readBinary(file);
    return file.close();
}

bool intersectionsLoadedWhole()
{
    return allEntriesLoaded(intersectionsFile, [](const std::string& name, XmlElement&) {
        const auto definition = ElementEntityDefs::instance().getDef(name);
        // An existing definition is refused too if getUseOthersInterVars is true for it.
        return definition && !definition->getUseOthersInterVars();
    });
}
