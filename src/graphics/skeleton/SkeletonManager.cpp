/*
 * Keeps the map of skeletons by name and moves it to and from its files. The key is a copy of the
 * skeleton's own name, so the two have to change together: a rename takes the skeleton out, sets
 * the name and puts it back. Both readers register through addSkeleton, so a skeleton that is read
 * replaces one of the same name.
 */
#include "graphics/skeleton/SkeletonManager.h"

#include "core/files/BinaryFile.h"
#include "core/files/Pathnames.h"
#include "core/files/XmlDocument.h"
#include "graphics/NameSearch.h"
#include "host/Log.h"

#include <functional>

SkeletonManager::SkeletonManager()
    : xmlPath(BGUI::Pathnames::instance().getEditableAssets() + "skeletons.xml"),
      binaryPath(BGUI::Pathnames::instance().getEditableAssets() + "skeletons.bin")
{
    // The result is ignored: without a readable file the manager starts out empty.
    readBinary();
}

SkeletonManager::SkeletonPtr SkeletonManager::getSkeleton(std::string_view name) const
{
    const auto found = skeletons.find(name);
    if (found != skeletons.end())
        return found->second;

    // An empty name counts as asking for no skeleton and is not logged.
    if (!name.empty())
        host::log(host::LogPriority::warning, "graphics", "no skeleton " + std::string(name));
    return nullptr;
}

void SkeletonManager::addSkeleton(const SkeletonPtr& skeleton)
{
    skeletons.insert_or_assign(skeleton->getName(), skeleton);
}

void SkeletonManager::removeSkeleton(const SkeletonPtr& skeleton)
{
    const auto found = skeletons.find(skeleton->getName());
    // Leaves alone another skeleton that has taken the name.
    if (found != skeletons.end() && found->second == skeleton)
        skeletons.erase(found);
}

void SkeletonManager::changeName(const std::string& oldName, const std::string& newName)
{
    // The pointer held here keeps the skeleton alive while it is out of the map.
    if (const SkeletonPtr skeleton = getSkeleton(oldName))
        changeName(skeleton, newName);
}

void SkeletonManager::changeName(const SkeletonPtr& skeleton, const std::string& newName)
{
    // Removal looks the skeleton up by its present name, so it must come before setName. Another
    // skeleton that already has the new name is replaced.
    removeSkeleton(skeleton);
    skeleton->setName(newName);
    addSkeleton(skeleton);
}

SkeletonManager::SkeletonPtr SkeletonManager::createSkeleton(const std::string& name,
                                                             std::string_view modelName)
{
    const SkeletonPtr model = getSkeleton(modelName);
    const auto skeleton = model ? std::make_shared<Skeleton>(*model) : std::make_shared<Skeleton>();
    // Has to come before addSkeleton, which takes the key from the name.
    skeleton->setName(name);
    addSkeleton(skeleton);
    return skeleton;
}

void SkeletonManager::getSearchedList(std::string_view search, int maxCount,
                                      std::vector<SkeletonPtr>& found) const
{
    BGUI::appendByName(skeletons, search, maxCount, found, std::identity());
}

bool SkeletonManager::readXML()
{
    BGUI::XmlDocument document;
    if (!document.loadFile(xmlPath))
        return false;

    BGUI::XmlElement root = document.getRoot();
    while (BGUI::XmlElement element = root.iterateChildren()) {
        const auto skeleton = std::make_shared<Skeleton>();
        skeleton->readXML(element);
        addSkeleton(skeleton);
    }
    return true;
}

bool SkeletonManager::writeXML() const
{
    BGUI::XmlElement root("skeletons");
    for (const auto& [name, skeleton] : skeletons) {
        BGUI::XmlElement element("skeleton");
        skeleton->writeXML(element);
        root.insertEndChild(element);
    }
    BGUI::XmlDocument document;
    document.setRoot(root);
    return document.saveFile(xmlPath);
}

bool SkeletonManager::readBinary()
{
    BGUI::BinaryFile file;
    if (!file.openReadFile(binaryPath))
        return false;

    // Collects the skeletons apart from the map and registers them only once close has reported
    // success. If reading fails in the third of ten, the loop stops there and the map stays as it
    // was.
    std::vector<SkeletonPtr> read;
    const int count = file.readCount(Skeleton::leastBytes);
    for (int i = 0; i < count && !file.hasFailed(); ++i)
        read.emplace_back(std::make_shared<Skeleton>())->readBinary(file);
    if (!file.close()) {
        host::log(host::LogPriority::error, "graphics", "damaged file " + binaryPath);
        return false;
    }
    for (const SkeletonPtr& skeleton : read)
        addSkeleton(skeleton);
    return true;
}

bool SkeletonManager::writeBinary() const
{
    BGUI::BinaryFile file;
    if (!file.openWriteFile(binaryPath))
        return false;

    // The count comes first, as readBinary needs it. The writes aren't checked one by one; the
    // result of close is returned.
    file.writeInt(static_cast<int>(skeletons.size()));
    for (const auto& [name, skeleton] : skeletons)
        skeleton->writeBinary(file);
    return file.close();
}
