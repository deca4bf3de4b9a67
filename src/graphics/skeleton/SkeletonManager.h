#pragma once

#include "core/Singleton.h"
#include "graphics/skeleton/Skeleton.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// Every skeleton by name, read from "skeletons.bin" in the editable-assets folder at the first use.
//
// Skeletons are shared: creatures keep theirs even if it is deleted or replaced here.
class SkeletonManager : public BGUI::Singleton<SkeletonManager> {
public:
    using SkeletonPtr = std::shared_ptr<Skeleton>;

    SkeletonPtr getSkeleton(std::string_view name) const; // none when unknown

    // Registers the skeleton under its name, replacing any other of that name.
    void addSkeleton(const SkeletonPtr& skeleton);
    void removeSkeleton(const SkeletonPtr& skeleton);
    void changeName(const std::string& oldName, const std::string& newName);
    void changeName(const SkeletonPtr& skeleton, const std::string& newName);

    // A copy of the model, or a single bone when there is no such model.
    SkeletonPtr createSkeleton(const std::string& name, std::string_view modelName);

    // Appends skeletons in name order, first those whose name begins with the text, then those that
    // contain it. Stops as soon as the list is longer than maxCount.
    void getSearchedList(std::string_view search, int maxCount,
                         std::vector<SkeletonPtr>& found) const;

    // Readers add to what is registered; a missing or damaged file adds nothing.
    bool load() { return readBinary(); }
    [[nodiscard]] bool save() const { return writeBinary(); }
    bool readXML();
    bool readBinary();
    [[nodiscard]] bool writeXML() const;
    [[nodiscard]] bool writeBinary() const;

private:
    friend class BGUI::Singleton<SkeletonManager>;
    SkeletonManager();

    std::string xmlPath;
    std::string binaryPath;
    std::map<std::string, SkeletonPtr, std::less<>> skeletons;
};
