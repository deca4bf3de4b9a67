#pragma once

#include "core/files/BinaryFile.h"
#include "core/files/XmlElement.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <list>
#include <utility>

// The keyframes of one animation of a bone or a cell. A frame's time is its place in the cycle of the
// animation, from 0 to 1, and the frames lie in ascending time. Values change evenly from one frame to
// the next, and from the last one on to the first.
//
// Frames don't move in memory, so an editor may add and sort while it holds on to one.
template <class Frame>
class KeyFrames {
public:
    bool isEmpty() const { return frames.empty(); }
    int getNumFrames() const { return static_cast<int>(frames.size()); }
    auto begin() { return frames.begin(); }
    auto end() { return frames.end(); }
    auto begin() const { return frames.begin(); }
    auto end() const { return frames.end(); }

    Frame& addFrame(float time); // inserts it after frames of the same time
    void removeFrame(const Frame& frame);
    void sortFrames(); // for an editor that changed their times

    // With capped ends, the first and last frame hold their values instead of wrapping round the
    // cycle. A bone's ends are capped when its last frame is at the end of the cycle. Adding,
    // removing and reading frames keep this up to date.
    void computeCapEnds();

    // Returns the frames before and after the time: the same frame twice where one holds, and nulls
    // if there are no frames.
    std::pair<const Frame*, const Frame*> getFrames(float time) const;

    struct Blend {
        const Frame* first = nullptr;  // none without frames
        const Frame* second = nullptr; // null where the first frame holds
        float ratio = 0;               // 0 at the first, 1 at the second
    };
    Blend getFramesAndRatio(float time) const;

    void readXML(BGUI::XmlElement& element); // adds to the frames, as readBinary does
    void writeXML(BGUI::XmlElement& element) const;
    void readBinary(BGUI::BinaryFile& file);
    void writeBinary(BGUI::BinaryFile& file) const;

protected:
    Frame* getNearestFrame(float time); // null unless one is within 0.01 of the time

private:
    std::list<Frame> frames;
    bool capEnds = false;
};

template <class Frame>
Frame& KeyFrames<Frame>::addFrame(float time)
{
    const auto later =
        std::ranges::find_if(frames, [time](const Frame& f) { return f.time > time; });
    Frame& added = *frames.emplace(later);
    added.time = time;
    computeCapEnds();
    return added;
}

template <class Frame>
void KeyFrames<Frame>::removeFrame(const Frame& frame)
{
    frames.remove_if([&frame](const Frame& f) { return &f == &frame; });
    computeCapEnds();
}

template <class Frame>
void KeyFrames<Frame>::sortFrames()
{
    frames.sort([](const Frame& a, const Frame& b) { return a.time < b.time; });
}

template <class Frame>
void KeyFrames<Frame>::computeCapEnds()
{
    capEnds = Frame::canCapEnds && !frames.empty() && std::abs(frames.back().time - 1.0) < 0.005;
}

template <class Frame>
std::pair<const Frame*, const Frame*> KeyFrames<Frame>::getFrames(float time) const
{
    if (frames.empty())
        return {};

    const auto next =
        std::ranges::find_if(frames, [time](const Frame& f) { return f.time >= time; });
    if (next != frames.begin() && next != frames.end())
        return {&*std::prev(next), &*next};
    if (!capEnds)
        return {&frames.back(), &frames.front()};
    const Frame* held = next == frames.end() ? &frames.back() : &frames.front();
    return {held, held};
}

template <class Frame>
typename KeyFrames<Frame>::Blend KeyFrames<Frame>::getFramesAndRatio(float time) const
{
    const auto [first, second] = getFrames(time);
    if (first == second)
        return {first};

    // Both time differences may wrap round the end of the cycle.
    const auto onwards = [first](float to) {
        const float way = to - first->time;
        return way < 0 ? way + 1 : way;
    };
    const float span = onwards(second->time);
    if (span > 0)
        return {first, second, onwards(time) / span};
    // Frames at both ends of the cycle have no time between them: the second one begins the next cycle.
    return {time < first->time ? second : first};
}

template <class Frame>
Frame* KeyFrames<Frame>::getNearestFrame(float time)
{
    const auto distance = [time](const Frame& f) { return std::abs(f.time - time); };
    const auto nearest = std::ranges::min_element(frames, {}, distance);
    return nearest != frames.end() && distance(*nearest) <= 0.01 ? &*nearest : nullptr;
}

template <class Frame>
void KeyFrames<Frame>::readXML(BGUI::XmlElement& element)
{
    while (BGUI::XmlElement child = element.iterateChildren("frame"))
        frames.emplace_back().readXML(child);
    computeCapEnds();
}

template <class Frame>
void KeyFrames<Frame>::writeXML(BGUI::XmlElement& element) const
{
    for (const Frame& frame : frames) {
        BGUI::XmlElement child("frame");
        frame.writeXML(child);
        element.insertEndChild(child);
    }
}

template <class Frame>
void KeyFrames<Frame>::readBinary(BGUI::BinaryFile& file)
{
    const int count = file.readCount(Frame::bytes);
    for (int i = 0; i < count; ++i)
        frames.emplace_back().readBinary(file);
    computeCapEnds();
}

template <class Frame>
void KeyFrames<Frame>::writeBinary(BGUI::BinaryFile& file) const
{
    file.writeInt(getNumFrames());
    for (const Frame& frame : frames)
        frame.writeBinary(file);
}
