#pragma once

#include "host/Geometry.h"
#include "host/drawing/Texture.h"

#include <algorithm>
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <vector>

namespace host {

class Painter;

struct Vertex {
    float x, y, z;
    std::uint8_t r, g, b, a; // premultiplied
    float u, v;

    bool operator==(const Vertex&) const = default;
};
static_assert(sizeof(Vertex) == 24);

enum class Blend : std::uint8_t {
    premultiplied, // one, one minus source alpha
    additive,      // source alpha, one
};

// What one frame draws, in design points with the origin at the bottom left. Vertices are copied and
// transformed at the call, so the caller may reuse its own at once. Commands run in ascending order
// and, where that is equal, in the order of the calls. Outside a scene's draw nothing is taken.
class RenderQueue {
public:
    struct Command {
        int order = 0;
        unsigned texture = 0; // Texture::name(); 0 for a callback
        Blend blend = Blend::premultiplied;
        bool isQuad = false;
        std::uint32_t firstIndex = 0;
        std::uint32_t indexCount = 0;
        std::uint32_t firstVertex = 0; // the range of vertices that its indices use
        std::uint32_t vertexCount = 0;
        std::uint32_t callback = 0; // into the callbacks, when there is no texture
        const TextureFacts* picture = nullptr;

        bool operator==(const Command&) const = default;
    };

    RenderQueue();
    ~RenderQueue();

    void addTriangles(int order, const Texture& texture, Blend blend,
                      std::span<const Vertex> vertices, std::span<const std::uint16_t> indices,
                      const Transform& transform);

    // Corners in the order top left, top right, bottom left, bottom right.
    void addQuad(int order, const Texture& texture, Blend blend, const Vertex (&corners)[4],
                 const Transform& transform);

    // The fast path for sprites: returns the four corners for the caller to fill in at once,
    // already transformed. Returns null while the queue is closed.
    Vertex* addQuad(int order, const Texture& texture, Blend blend);

    // `doesAsBefore` promises that the callback does the same as the one at its place in the last frame.
    void addCustom(int order, std::function<void()> callback, bool doesAsBefore = false);

    // The frame as plain data, for tests.
    std::span<const Command> commands() const { return commandPool.all(); }
    std::span<const Vertex> vertices() const { return vertexPool.all(); }
    std::span<const std::uint32_t> indices() const { return indexPool.all(); }

    void open();             // a new frame: empties the queue and takes commands
    void close();            // takes no more
    void execute(Size area); // the design points that fill the viewport; may be run again
    bool looksAsBefore() const { return isAsBefore; } // the closed frame, if no texture has changed

    int drawCalls() const { return drawCallCount; } // GL draws of the last execution

private:
    // Memory that is filled anew in each frame and only ever grows.
    template <class Item>
    class Pool {
    public:
        std::span<const Item> all() const { return {items.data(), used}; }
        std::span<Item> all() { return {items.data(), used}; }
        std::uint32_t size() const { return std::uint32_t(used); }
        void clear() { used = 0; }
        void reserve(std::size_t count) { items.resize(std::max(items.size(), count)); }

        Item* take(std::size_t count)
        {
            if (used + count > items.size()) [[unlikely]]
                grow(count);
            used += count;
            return items.data() + used - count;
        }

    private:
        // Not inlined: growing is rare, and its code would slow down the callers.
        [[gnu::noinline]] void grow(std::size_t count) { items.resize(2 * (used + count)); }

        std::vector<Item> items;
        std::size_t used = 0;
    };

    void sort();

    Pool<Command> commandPool;
    Pool<Vertex> vertexPool;
    Pool<std::uint32_t> indexPool;
    Pool<std::uint32_t> sortedIndices; // kept for its memory
    Pool<Command> lastCommands;        // these three are the last frame's
    Pool<Vertex> lastVertices;
    Pool<std::uint32_t> lastIndices;
    std::vector<std::function<void()>> callbacks;
    std::unique_ptr<Painter> painter; // made at the first execution
    bool isOpen = false;
    bool wasSorted = false; // the commands are no longer in the order of their vertices
    bool isAsBefore = false;
    int drawCallCount = 0;
};

// Inline, so that thousands of corners and commands per frame are built in place.
inline Vertex* RenderQueue::addQuad(int order, const Texture& texture, Blend blend)
{
    if (!isOpen)
        return nullptr;

    const std::uint32_t first = vertexPool.size();
    const std::uint32_t firstIndex = indexPool.size();
    Vertex* const vertices = vertexPool.take(4);
    std::uint32_t* const indices = indexPool.take(6);
    indices[0] = first;
    indices[1] = first + 1;
    indices[2] = first + 2;
    indices[3] = first + 1;
    indices[4] = first + 3;
    indices[5] = first + 2;
    *commandPool.take(1) = {order, texture.name(), blend, true, firstIndex,
                            6,     first,          4,     0,    &texture.facts()};
    return vertices;
}

}
