/*
 * Collects a frame's triangles and callbacks into flat pools, puts them in order and replays them
 * through a Painter. The calls go in the order open, add, close, execute; the add functions append
 * vertices, indices and one command each. close sorts if needed and compares the result with the
 * previous frame, whose pools open has set aside. execute hands the stretches between callbacks to
 * the painter, and can be repeated because the pools and callbacks last until the next open.
 */
#include "host/drawing/RenderQueue.h"

#include "host/Log.h"
#include "host/drawing/Painter.h"

#include <algorithm>
#include <tuple>
#include <utility>

namespace host {

namespace {

// Moves x and y only; z, colour and texture coordinates pass through unchanged.
void place(const Vertex& from, const Transform& transform, Vertex& to)
{
    const Point position = transform(from.x, from.y);
    to = from;
    to.x = position.x;
    to.y = position.y;
}

}

// Reserves memory for a full frame, so that the pools need not grow during play. They change places with
// the last frame's.
RenderQueue::RenderQueue()
{
    constexpr std::size_t quads = 6000, stripVertices = 5000, stripIndices = 15000, clips = 10;
    for (auto* const pool : {&commandPool, &lastCommands})
        pool->reserve(quads);
    for (auto* const pool : {&vertexPool, &lastVertices})
        pool->reserve(4 * quads + stripVertices);
    for (auto* const pool : {&indexPool, &lastIndices})
        pool->reserve(6 * quads + stripIndices);
    callbacks.reserve(clips);
}

RenderQueue::~RenderQueue() = default;

void RenderQueue::open()
{
    // Swapping keeps both sets of memory in use; clearing then affects just the new frame, and the
    // old one stays for the comparison in close.
    std::swap(commandPool, lastCommands);
    std::swap(vertexPool, lastVertices);
    std::swap(indexPool, lastIndices);
    commandPool.clear();
    vertexPool.clear();
    indexPool.clear();
    callbacks.clear();
    isOpen = true;
    wasSorted = false;
    isAsBefore = true;
}

void RenderQueue::addTriangles(int order, const Texture& texture, Blend blend,
                               std::span<const Vertex> vertices,
                               std::span<const std::uint16_t> indices, const Transform& transform)
{
    if (!isOpen || indices.empty())
        return;
    // Checked before anything is taken from the pools, so a rejected call leaves no trace. The
    // empty case has to be ruled out earlier, as there is no largest element then.
    if (*std::max_element(indices.begin(), indices.end()) >= vertices.size()) {
        log(LogPriority::error, "render", "triangles with an index beyond their vertices");
        return;
    }

    const std::uint32_t firstVertex = vertexPool.size(), firstIndex = indexPool.size();
    const auto vertexCount = std::uint32_t(vertices.size());
    const auto indexCount = std::uint32_t(indices.size());
    Vertex* vertex = vertexPool.take(vertexCount);
    for (const Vertex& from : vertices)
        place(from, transform, *vertex++);
    std::uint32_t* index = indexPool.take(indexCount);
    // Turns indices into the caller's vertices into indices into the whole pool: with 400 vertices
    // before it, index 2 becomes 402.
    for (const std::uint16_t from : indices)
        *index++ = firstVertex + from;
    *commandPool.take(1) = {order,      texture.name(), blend,       false, firstIndex,
                            indexCount, firstVertex,    vertexCount, 0,     &texture.facts()};
}

void RenderQueue::addQuad(int order, const Texture& texture, Blend blend,
                          const Vertex (&corners)[4], const Transform& transform)
{
    Vertex* const vertices = addQuad(order, texture, blend);
    for (int i = 0; vertices && i < 4; ++i)
        place(corners[i], transform, vertices[i]);
}

void RenderQueue::addCustom(int order, std::function<void()> callback, bool doesAsBefore)
{
    if (!isOpen)
        return;
    // Callbacks cannot be compared, so a single one without the promise makes the whole frame
    // count as changed.
    isAsBefore &= doesAsBefore;
    *commandPool.take(1) = {.order = order,
                            .firstIndex = indexPool.size(),
                            .callback = std::uint32_t(callbacks.size())};
    callbacks.push_back(std::move(callback));
}

// Sorting comes before the comparison, since the last frame's pools are also in their final order.
// Commands that already ascend are left alone, which keeps the painter's depth hiding available.
void RenderQueue::close()
{
    if (isOpen && !std::ranges::is_sorted(commands(), {}, &Command::order))
        sort();
    isOpen = false;
    isAsBefore = isAsBefore && std::ranges::equal(commands(), lastCommands.all()) &&
                 std::ranges::equal(vertices(), lastVertices.all()) &&
                 std::ranges::equal(indices(), lastIndices.all());
}

// Every call appends to the pools, so a command's place in them gives the order of the calls.
void RenderQueue::sort()
{
    // std::sort does not keep equal items in order, so the key must settle every tie. A callback
    // has no indices and shares its firstIndex with the triangles added next; false sorts before
    // true, so it goes first. Callbacks in a row differ by their number.
    const auto key = [](const Command& command) {
        return std::tuple(command.order, command.firstIndex, command.texture != 0,
                          command.callback);
    };
    const std::span<Command> commands = commandPool.all();
    std::sort(commands.begin(), commands.end(),
              [&](const Command& a, const Command& b) { return key(a) < key(b); });

    wasSorted = true;
    sortedIndices.clear();
    // Rewrites the indices in the new order, so that neighbouring commands have adjoining indices
    // again, as Painter needs to join them. Vertices stay where they are, which is why wasSorted
    // is set.
    for (Command& command : commands) {
        const std::uint32_t* const from = indexPool.all().data() + command.firstIndex;
        command.firstIndex = sortedIndices.size();
        std::copy_n(from, command.indexCount, sortedIndices.take(command.indexCount));
    }
    std::swap(indexPool, sortedIndices);
}

void RenderQueue::execute(Size area)
{
    drawCallCount = 0;
    std::span<const Command> rest = commands();
    if (rest.empty())
        return;
    // Made this late because the painter needs a current GL context, which the queue itself does
    // not.
    if (!painter)
        painter = std::make_unique<Painter>();

    painter->beginFrame(area, vertices(), indices(), !wasSorted);
    while (!rest.empty()) {
        // Texture 0 marks a callback. Two quads, a callback and a quad become a paint of two
        // commands, the call, and a paint of one.
        const auto callback = std::ranges::find(rest, 0u, &Command::texture);
        if (callback != rest.begin())
            drawCallCount += painter->paint({rest.begin(), callback});
        if (callback == rest.end())
            break;
        callbacks[callback->callback]();
        rest = {callback + 1, rest.end()};
    }
}

}
