#include "datamaker/Lines.h"
#include "datamaker/Makers.h"
#include "datamaker/Output.h"
#include "datamaker/Problems.h"
#include "graphics/images/ImageMaps.h"
#include "graphics/skeleton/SkeletonManager.h"
#include "graphics/skeleton/SkeletonState.h"
#include "host/Files.h"

#include <bitset>
#include <cmath>
#include <numbers>

namespace datamaker {

namespace fs = std::filesystem;

namespace {

using BGUI::Vector2d;

// Builds a skeleton from the lines of its description, as a person does in the skeleton editor: bone
// by bone, each end put in its place.
class Builder {
public:
    explicit Builder(const std::string& name) { skeleton->setName(name); }

    // What is wrong with the line, if anything is.
    std::string add(const Line& line);

    std::shared_ptr<Skeleton> finish();

private:
    std::string add(Words& words);
    std::string addBone(Words& words, bool turns);
    std::string addCell(Words& words);
    std::string addMotion(int slot, Words& words);
    SkeletonBone& addBone(SkeletonBone& parent, const std::string& name, bool turns, Vector2d end);
    static void addSwing(const SkeletonBoneState& state, int slot, double turn, double swing,
                         double late);

    std::shared_ptr<Skeleton> skeleton = std::make_shared<Skeleton>();
    SkeletonState pose{skeleton}; // the rest pose of what is there
    Vector2d middle;              // of the canvas: the skeleton's origin
    int links = 0;
    std::bitset<AnimationSlot::count> described;
};

constexpr double nearly = 0.01; // of the canvas's points: the same one

bool readPoint(Words& words, Vector2d& point)
{
    return words.readNumber(point.x) && words.readNumber(point.y);
}

std::string unknownBone(const std::string& name)
{
    return "names no bone \"" + name + "\" above it: mend the name or the order";
}

std::string Builder::add(const Line& line)
{
    Words words(line);
    const std::string fault = add(words);
    return fault.empty() && !words.atEnd() ? notUnderstood : fault;
}

std::string Builder::add(Words& words)
{
    const std::string_view kind = words.next();
    if (kind == "canvas") {
        if (!readPoint(words, middle))
            return notUnderstood;
        middle /= 2;
        return {};
    }
    if (kind == "bone" || kind == "point")
        return addBone(words, kind == "bone");
    if (kind == "cell")
        return addCell(words);
    const int slot = BoneAnimations::getAnimNameIndex(kind);
    return AnimationSlot::exists(slot) ? addMotion(slot, words) : notUnderstood;
}

std::string Builder::addBone(Words& words, bool turns)
{
    const std::string name(words.next()), on(words.next());
    Vector2d from, to;
    if ((turns && !readPoint(words, from)) || !readPoint(words, to))
        return notUnderstood;
    SkeletonBone* parent = skeleton->getBone(on);
    if (!parent)
        return unknownBone(on);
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

std::string Builder::addCell(Words& words)
{
    const std::string cell(words.next()), on(words.next());
    SkeletonBone* bone = skeleton->getBone(on);
    if (!bone)
        return unknownBone(on);
    if (!BGUI::ImageMaps::instance().pairExists(cell))
        return "names no cell \"" + cell + "\": mend the name or draw " + cell + ".svg";

    ImageBoneLink& link = bone->addCell(std::make_unique<ImageBoneLink>());
    link.cellName = cell;
    link.drawPriority = links++;
    pose.buildFromSkeleton();
    return {};
}

std::string Builder::addMotion(int slot, Words& words)
{
    const std::string on(words.next());
    double first, second, late;
    if (!words.readNumber(first) || !words.readNumber(second))
        return notUnderstood;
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
    if (!words.readNumber(late))
        return notUnderstood;
    addSwing(*bone, slot, first, second, late);
    return {};
}

void Builder::addSwing(const SkeletonBoneState& state, int slot, double turn, double swing,
                       double late)
{
    SkeletonBone& bone = state.getBone();
    const int keys =
        swing == 0 ? 1 : 12; // enough to look round, though the ways between are straight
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
        if (!described[slot])
            for (SkeletonBone* bone : bones)
                bone->getBoneAnimations()[slot] = bone->getBoneAnimations()[AnimationSlot::idle];

    for (ImageBoneLinkState* link : pose.getOrderedBoneLinks())
        link->getBoneState().setToDefaultPos(*link);
    return skeleton;
}

}

void makeSkeletons(const fs::path& gamedata, const fs::path& data, Problems& problems)
{
    const fs::path target = data / "game/editabledirect/skeletons.bin";
    std::error_code error;
    fs::create_directories(target.parent_path(), error);
    fs::remove(target, error); // what it holds may not be described any more
    host::files::setAssetRoot(data.string());
    SkeletonManager& skeletons = SkeletonManager::instance();

    for (const fs::path& file : sourcesIn(gamedata / "skeletons", ".txt", problems)) {
        Builder builder(file.stem().string());
        for (const Line& line : readLines(file, problems))
            if (const std::string fault = builder.add(line); !fault.empty())
                problems.add(line.place, fault);
        skeletons.addSkeleton(builder.finish());
    }
    if (!skeletons.save())
        problems.add(target, notWritten);
}

}
