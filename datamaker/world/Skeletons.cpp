/*
 * Turns text descriptions into skeletons and saves them together in one file. For each description
 * a Builder takes line after line: bones, the pictures on them, and the animations that move both.
 * Lines may refer only to what stands above them, and the canvas line must precede the bones,
 * because their positions are taken relative to its middle. The motions are read as channels,
 * sampled at key frame times and written into the slot of their animation. Once the last line is
 * in, `finish` fills the slots that were not described.
 */
#include "datamaker/Lines.h"
#include "datamaker/Makers.h"
#include "datamaker/Output.h"
#include "datamaker/Problems.h"
#include "datamaker/world/Cycle.h"
#include "graphics/images/ImageMaps.h"
#include "graphics/skeleton/SkeletonManager.h"
#include "graphics/skeleton/SkeletonState.h"
#include "host/Files.h"

#include <bitset>
#include <cmath>
#include <map>

namespace datamaker {

namespace fs = std::filesystem;

namespace {

using BGUI::Vector2d;

// Builds a skeleton from the lines of its description. It adds bone after bone and moves each bone's
// end to its place, as a person does in the skeleton editor.
class Builder {
public:
    explicit Builder(const std::string& name) { skeleton->setName(name); }

    // Returns what is wrong with the line, or an empty text.
    std::string add(const Line& line);

    std::shared_ptr<Skeleton> finish();

private:
    std::string add(Words& words);
    std::string addBone(Words& words, bool turns);
    std::string addCell(Words& words);
    std::string addBite(Words& words);
    std::string addMotion(int slot, Words& words);
    std::string addBoneMotion(int slot, const SkeletonBoneState& state, Words& words);
    std::string addCellMotion(int slot, const std::vector<ImageBoneLink*>& cells, Words& words);
    void copyAnimation(int from, int to);
    SkeletonBone& addBone(SkeletonBone& parent, const std::string& name, bool turns, Vector2d end);

    // Must stay above `pose`, which is made from it: members are initialised in the order of their
    // declaration.
    std::shared_ptr<Skeleton> skeleton = std::make_shared<Skeleton>();
    SkeletonState pose{skeleton}; // the rest pose of the bones so far
    Vector2d middle;              // of the canvas, which is the skeleton's origin
    // the number of pictures so far, and so the draw priority of the next
    int links = 0;
    // the slots that a line has spoken of; `finish` fills the others from the idle animation
    std::bitset<AnimationSlot::count> described;
};

constexpr double nearly = 0.01; // points of the canvas that are closer together count as the same

// The game moves in straight lines from key frame to key frame. With this many a cycle looks smooth.
constexpr int framesPerCycle = 24;

// How far each animation of the mouth opens it, as a share of the wide opening.
constexpr std::pair<int, double> mouthOpenings[] = {
    {AnimationSlot::mouthOpenSmall, 0.3},      {AnimationSlot::mouthOpenNormal, 0.7},
    {AnimationSlot::mouthOpenMedWide, 0.85},   {AnimationSlot::mouthOpenWide, 1},
    {AnimationSlot::mouthOpenSuperWide, 1.15},
};

// The values that an animation changes, by their names, such as "turn" or "opacity".
using Channels = std::map<std::string_view, Cycle>;

// Reads the rest of a line as pairs of a channel's name and its keys.
bool readChannels(Words& words, Channels& channels)
{
    // At least one pair is needed, so a line that ends too early is refused. The map already holds
    // the channels that are allowed; those the line leaves out keep the values they came with.
    do {
        const auto channel = channels.find(words.next());
        if (channel == channels.end() || !channel->second.readKeys(words))
            return false;
    } while (!words.atEnd());
    return true;
}

std::vector<float> frameTimes(const Channels& channels)
{
    const bool isStill =
        std::ranges::all_of(channels, [](const auto& named) { return named.second.isConstant(); });
    // A motion that never changes needs a single frame at 0. Otherwise the last of the 24 frames
    // is at 23/24, because time 1 is already the beginning of the next cycle.
    std::vector<float> times(isStill ? 1 : framesPerCycle);
    for (std::size_t i = 0; i < times.size(); ++i)
        times[i] = float(i) / framesPerCycle;
    return times;
}

// Writes the channels of a bone as key frames. A bone that cannot turn moves down by "turn" instead.
void setFrames(int slot, const SkeletonBoneState& state, const Channels& channels)
{
    SkeletonBone& bone = state.getBone();
    // Emptied first, so a later line for the same bone and animation replaces the earlier one
    // instead of adding frames to it.
    BoneAnimation& animation = bone.getBoneAnimations()[slot] = {};
    for (const float time : frameTimes(channels)) {
        BoneAnimationFrame& frame = animation.addFrame(time);
        const double turn = channels.at("turn").at(time);
        const Vector2d shift(channels.at("right").at(time), channels.at("down").at(time) + turn);
        if (bone.getTranslationOnly())
            bone.moveEndPointAnimObject(state, Vector2d(state.getEndPos()) + shift, frame);
        else
            frame.angle = float(std::remainder(turn, 360));
    }
}

// Holds the three channels that `setFrames` looks up with `at`, which throws if one is missing.
// The shift is 0 until a line changes it.
Channels boneChannels(const Cycle& turn)
{
    return {{"turn", turn}, {"right", 0}, {"down", 0}};
}

bool readPosition(Words& words, Vector2d& point)
{
    return words.readNumber(point.x) && words.readNumber(point.y);
}

std::string unknownBone(const std::string& name)
{
    return "names no bone \"" + name + "\" above it: mend the name or the order";
}

// Words left over after an otherwise good line are a fault too, so the methods for the single
// kinds needn't check that they have reached the end.
std::string Builder::add(const Line& line)
{
    Words words(line);
    const std::string fault = add(words);
    return fault.empty() && !words.next().empty() ? words.notUnderstood() : fault;
}

std::string Builder::add(Words& words)
{
    const std::string_view kind = words.next();
    if (kind == "canvas") {
        if (!readPosition(words, middle))
            return words.notUnderstood();
        // "canvas 400 300" puts the origin at (200, 150).
        middle /= 2;
        return {};
    }
    if (kind == "bone" || kind == "point")
        return addBone(words, kind == "bone");
    if (kind == "cell")
        return addCell(words);
    if (kind == "bite")
        return addBite(words);
    // Any other first word has to be the name of an animation.
    const int slot = BoneAnimations::getAnimNameIndex(kind);
    return AnimationSlot::exists(slot) ? addMotion(slot, words) : words.notUnderstood();
}

std::string Builder::addBone(Words& words, bool turns)
{
    const std::string name(words.next()), on(words.next());
    Vector2d from, to;
    // A point has no beginning of its own: its line gives only the end.
    if ((turns && !readPosition(words, from)) || !readPosition(words, to))
        return words.notUnderstood();
    SkeletonBone* parent = skeleton->getBone(on);
    if (!parent)
        return unknownBone(on);
    // Bones and their states are looked up by name, so a name can stand for one bone only.
    if (skeleton->getBone(name))
        return "has a bone of this name above it: rename one";

    // If a bone doesn't begin where its parent ends, a joint leads from there to its beginning.
    from -= middle;
    const Vector2d parentEnd = pose.getBoneState(on)->getEndPos();
    if (turns && !parentEnd.roughlyEqual(from, nearly))
        parent = &addBone(*parent, name + "_joint", false, from);
    addBone(*parent, name, turns, to - middle);
    return {};
}

// The order matters. The end can only be moved with the bone's state at hand, so the pose is built
// once to get that state, and again afterwards so that the next bone finds this one's end where it
// now is. An end that nearly meets the start is set exactly onto it, which gives a bone without
// length.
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
    // Pictures get their priorities in the order of their lines, starting at 0, whichever bones
    // they hang on.
    link.drawPriority = links++;
    // Brings the new picture into the pose, from which `finish` takes the pictures it puts in
    // place.
    pose.buildFromSkeleton();
    return {};
}

std::string Builder::addBite(Words& words)
{
    const std::string on(words.next());
    const SkeletonBoneState* state = pose.getBoneState(on);
    if (!state)
        return unknownBone(on);
    double widest;
    if (!words.readNumber(widest))
        return words.notUnderstood();

    // One number describes all five openings: with 40 as the widest they are 12, 28, 34, 40 and
    // 46. A bone that turns takes them as degrees, a point as a distance downwards. Each is
    // constant and so gets a single frame.
    for (const auto& [slot, share] : mouthOpenings) {
        described.set(slot);
        setFrames(slot, *state, boneChannels(widest * share));
    }
    return {};
}

std::string Builder::addMotion(int slot, Words& words)
{
    described.set(slot);
    if (words.take("like")) {
        const int other = BoneAnimations::getAnimNameIndex(words.next());
        if (!AnimationSlot::exists(other))
            return words.notUnderstood();
        // Copies what the other animation holds at this moment, for every bone and picture so far.
        // Its lines must therefore stand above this one, while lines below can still replace the
        // motion of single bones or pictures.
        copyAnimation(other, slot);
        return {};
    }

    const std::string on(words.next());
    std::vector<ImageBoneLink*> cells;
    skeleton->getCellVector(cells);
    // Pictures are looked for before bones, so a name that both share means the picture. If the
    // same cell hangs on several bones, all its links get the motion.
    std::erase_if(cells, [&on](const ImageBoneLink* link) { return link->cellName != on; });
    if (!cells.empty())
        return addCellMotion(slot, cells, words);
    if (const SkeletonBoneState* state = pose.getBoneState(on))
        return addBoneMotion(slot, *state, words);
    return "names neither a bone nor a picture \"" + on + "\" above it: mend the name";
}

std::string Builder::addBoneMotion(int slot, const SkeletonBoneState& state, Words& words)
{
    // There are three ways to write a motion: "spin" with a number of turns, three numbers for a
    // swing, or channels with their keys. They are tried in this order, and a failed attempt must
    // leave its word in place for the next.
    Channels channels = boneChannels(0);
    double turn, swing, late;
    if (words.take("spin")) {
        // Only whole turns end at the angle where they began, so that the cycle closes. With 11
        // turns the bone moves 165 degrees from frame to frame; with 12 it would be 180, and
        // nothing would tell one direction from the other.
        if (!words.readNumber(turn) || turn != int(turn) || std::abs(turn) >= framesPerCycle / 2)
            return "needs a whole number of turns from -11 to 11";
        channels.at("turn") = Cycle::rising(360 * turn);
    } else if (words.readNumber(turn)) {
        if (!words.readNumber(swing) || !words.readNumber(late))
            return words.notUnderstood();
        channels.at("turn") = Cycle::swinging(turn, swing, late);
    } else if (!state.getBone().getTranslationOnly() && words.peek() != "turn") {
        return "can only turn or spin this bone: hang it on a point and move the point";
    } else if (!readChannels(words, channels)) {
        return words.notUnderstood();
    }
    setFrames(slot, state, channels);
    return {};
}

std::string Builder::addCellMotion(int slot, const std::vector<ImageBoneLink*>& cells, Words& words)
{
    Channels channels = {{"wide", 1}, {"high", 1}, {"opacity", 1}};
    // Two plain numbers are a fixed scale, which gives a single frame. Channels that aren't named
    // stay at 1: natural size and fully opaque.
    if (Vector2d size; readPosition(words, size)) {
        channels.at("wide") = size.x;
        channels.at("high") = size.y;
    } else if (!readChannels(words, channels)) {
        return words.notUnderstood();
    }

    CellAnimation animation;
    for (const float time : frameTimes(channels)) {
        CellAnimationFrame& frame = animation.addFrame(time);
        frame.scale = Vector2d(channels.at("wide").at(time), channels.at("high").at(time));
        frame.colour = BGUI::Colour(1, 1, 1, channels.at("opacity").at(time));
    }
    for (ImageBoneLink* link : cells)
        link->animations[slot] = animation;
    return {};
}

// Replaces whatever the target slot held, in bones and pictures alike, so that both keep moving
// together.
void Builder::copyAnimation(int from, int to)
{
    std::vector<SkeletonBone*> bones;
    skeleton->getBoneVector(bones);
    for (SkeletonBone* bone : bones)
        bone->getBoneAnimations()[to] = bone->getBoneAnimations()[from];

    std::vector<ImageBoneLink*> cells;
    skeleton->getCellVector(cells);
    for (ImageBoneLink* link : cells)
        link->animations[to] = link->animations[from];
}

std::shared_ptr<Skeleton> Builder::finish()
{
    // This has to wait for the last line, since a line further down may still describe a slot or
    // add to the idle animation. Without an idle description these slots get the idle slot as it
    // stands.
    for (int slot = 0; slot < AnimationSlot::count; ++slot)
        if (!described[slot])
            copyAnimation(AnimationSlot::idle, slot);

    // The pose still shows the bones at rest, as animations are written to the skeleton and not to
    // it.
    for (ImageBoneLinkState* link : pose.getOrderedBoneLinks())
        link->getBoneState().setToDefaultPos(*link);
    return skeleton;
}

}

void makeSkeletons(const fs::path& gamedata, const fs::path& data, Problems& problems)
{
    const fs::path target = data / "game/editabledirect/skeletons.bin";
    // With an error code these calls don't throw. The outcome is judged by the save at the end.
    std::error_code error;
    fs::create_directories(target.parent_path(), error);
    fs::remove(target, error); // it may hold skeletons whose sources are gone
    host::files::setAssetRoot(data.string());
    SkeletonManager& skeletons = SkeletonManager::instance();

    for (const fs::path& file : sourcesIn(gamedata / "skeletons", ".txt", problems)) {
        Builder builder(file.stem().string());
        // A faulty line is reported and left behind, and the skeleton is still finished and added,
        // so one run shows the faults of all files.
        for (const Line& line : readLines(file, problems))
            if (const std::string fault = builder.add(line); !fault.empty())
                problems.add(line.place, fault);
        skeletons.addSkeleton(builder.finish());
    }
    if (!skeletons.save())
        problems.add(target, notWritten);
}

}
