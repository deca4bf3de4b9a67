#include "datamaker/Makers.h"
#include "datamaker/PictureSources.h"
#include "datamaker/Problems.h"
#include "graphics/skeleton/SkeletonManager.h"
#include "graphics/skeleton/SkeletonState.h"
#include "host/Files.h"

#include <bitset>
#include <cmath>
#include <fstream>
#include <numbers>
#include <set>
#include <sstream>

namespace datamaker {

namespace fs = std::filesystem;

namespace {

using BGUI::Vector2d;

std::set<std::string> cellNames(const fs::path& gamedata)
{
    std::set<std::string> names;
    Problems toldByPictures;
    for (const Theme& theme : findPictures(gamedata, toldByPictures).themes)
        for (const fs::path& drawing : theme.drawings)
            names.insert(drawing.stem().string());
    return names;
}

// Builds a skeleton from the lines of its description, as a person does in the skeleton editor: bone
// by bone, each end put in its place.
class Builder {
public:
    Builder(const std::string& name, const std::set<std::string>& cells) : cells(cells)
    {
        skeleton->setName(name);
    }

    // What is wrong with the line, if anything is.
    std::string add(const std::string& line);

    std::shared_ptr<Skeleton> finish();

private:
    std::string addBone(std::istream& words, bool turns);
    std::string addCell(std::istream& words);
    std::string addMotion(int slot, std::istream& words);
    SkeletonBone& addBone(SkeletonBone& parent, const std::string& name, bool turns, Vector2d end);
    static void addSwing(const SkeletonBoneState& state, int slot, double turn, double swing,
                         double late);

    const std::set<std::string>& cells;
    std::shared_ptr<Skeleton> skeleton = std::make_shared<Skeleton>();
    SkeletonState pose{skeleton}; // the rest pose of what is there
    Vector2d middle;              // of the canvas: the skeleton's origin
    int links = 0;
    std::bitset<AnimationSlot::count> described;
};

constexpr double nearly = 0.01; // of the canvas's points: the same one
constexpr const char* unreadable = "cannot be read: compare its neighbours";

std::string Builder::add(const std::string& line)
{
    std::istringstream words(line);
    std::string kind;
    if (!(words >> kind) || kind.front() == '#')
        return {};
    if (kind == "canvas") {
        words >> middle.x >> middle.y;
        middle /= 2;
        return words ? "" : unreadable;
    }
    if (kind == "bone" || kind == "point")
        return addBone(words, kind == "bone");
    if (kind == "cell")
        return addCell(words);
    const int slot = BoneAnimations::getAnimNameIndex(kind);
    return AnimationSlot::exists(slot) ? addMotion(slot, words) : unreadable;
}

std::string Builder::addBone(std::istream& words, bool turns)
{
    std::string name, on;
    Vector2d from, to;
    words >> name >> on >> to.x >> to.y;
    if (turns) {
        from = to;
        words >> to.x >> to.y;
    }
    if (!words)
        return unreadable;
    SkeletonBone* parent = skeleton->getBone(on);
    if (!parent)
        return "names no bone \"" + on + "\" above it: mend the name or the order";
    if (skeleton->getBone(name))
        return "has a bone of this name above it: rename one";

    // A bone that doesn't begin where its parent ends is led there.
    from -= middle;
    const Vector2d parentEnd = pose.getBoneState(on)->getEndPos();
    if (turns && !parentEnd.roughlyEqual(from, nearly))
        parent = &addBone(*parent, name + "_joint", false, from);
    addBone(*parent, name, turns, to - middle);
    return {};
}

SkeletonBone& Builder::addBone(SkeletonBone& parent, const std::string& name, bool turns,
                               Vector2d end)
{
    SkeletonBone& bone = parent.addBone(std::make_unique<SkeletonBone>());
    bone.setName(name);
    bone.setTranslationOnly(!turns);
    pose.buildFromSkeleton();
    const SkeletonBoneState& state = *pose.getBoneState(name);
    const Vector2d start = state.getStartPos();
    bone.moveEndPointObject(state, end.roughlyEqual(start, nearly) ? start : end);
    pose.buildFromSkeleton();
    return bone;
}

std::string Builder::addCell(std::istream& words)
{
    std::string cell, on;
    if (!(words >> cell >> on))
        return unreadable;
    SkeletonBone* bone = skeleton->getBone(on);
    if (!bone)
        return "names no bone \"" + on + "\" above it: mend the name or the order";
    if (!cells.contains(cell))
        return "names no picture of gamedata/pictures: mend the name or draw " + cell + ".svg";

    ImageBoneLink& link = bone->addCell(std::make_unique<ImageBoneLink>());
    link.cellName = cell;
    link.drawPriority = links++;
    pose.buildFromSkeleton();
    return {};
}

std::string Builder::addMotion(int slot, std::istream& words)
{
    std::string on;
    double first, second, late;
    if (!(words >> on >> first >> second))
        return unreadable;
    described.set(slot);

    bool isPicture = false;
    for (const ImageBoneLinkState* link : pose.getOrderedBoneLinks())
        if (link->getLink().cellName == on) {
            link->getLink().animations[slot].addFrame(0).scale = Vector2d(first, second);
            isPicture = true;
        }
    if (isPicture)
        return {};

    const SkeletonBoneState* bone = pose.getBoneState(on);
    if (!bone)
        return "names neither a bone nor a picture \"" + on + "\" above it: mend the name";
    if (!(words >> late))
        return unreadable;
    addSwing(*bone, slot, first, second, late);
    return {};
}

void Builder::addSwing(const SkeletonBoneState& state, int slot, double turn, double swing,
                       double late)
{
    SkeletonBone& bone = state.getBone();
    const int keys =
        swing == 0 ? 1 : 12; // the way between two is straight; with so many it looks round
    for (int i = 0; i < keys; ++i) {
        const double time = double(i) / keys;
        const double value = turn + swing * std::sin(2 * std::numbers::pi * (time - late));
        BoneAnimationFrame& frame = bone.getBoneAnimations()[slot].addFrame(float(time));
        if (bone.getTranslationOnly())
            bone.moveEndPointAnimObject(state, Vector2d(state.getEndPos()) + Vector2d(0, value),
                                        frame);
        else
            frame.angle = float(value);
    }
}

std::shared_ptr<Skeleton> Builder::finish()
{
    std::vector<SkeletonBone*> bones;
    skeleton->getBoneVector(bones);
    for (int slot = 0; slot < AnimationSlot::count; ++slot)
        for (SkeletonBone* bone : bones)
            if (!described[slot])
                bone->getBoneAnimations()[slot] = bone->getBoneAnimations()[AnimationSlot::idle];

    for (ImageBoneLinkState* link : pose.getOrderedBoneLinks())
        link->getBoneState().setToDefaultPos(*link);
    return skeleton;
}

}

void makeSkeletons(const fs::path& gamedata, const fs::path& data, Problems& problems)
{
    const std::set<std::string> cells = cellNames(gamedata);
    const fs::path target = data / "game/editabledirect/skeletons.bin";
    std::error_code error;
    fs::create_directories(target.parent_path(), error);
    fs::remove(target, error); // what it holds may not be described any more
    host::files::setAssetRoot(data.string());
    SkeletonManager& skeletons = SkeletonManager::instance();

    const fs::path folder = gamedata / "skeletons";
    for (const fs::directory_entry& entry : fs::directory_iterator(folder, error)) {
        const fs::path& file = entry.path();
        if (file.extension() != ".txt")
            continue;
        Builder builder(file.stem().string(), cells);
        std::ifstream lines(file);
        int number = 0;
        for (std::string line; std::getline(lines, line);) {
            ++number;
            if (const std::string fault = builder.add(line); !fault.empty())
                problems.add(file, "line " + std::to_string(number) + " " + fault);
        }
        skeletons.addSkeleton(builder.finish());
    }
    if (error)
        problems.add(folder, "is missing: bring it back");
    if (!skeletons.save())
        problems.add(target, "cannot be written: make room or mend the folder's rights");
}

}
