#pragma once

#include "host/Geometry.h"

#include <algorithm>
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <vector>

namespace host {

class Texture;

struct Vertex {
    float x, y, z;
    std::uint8_t r, g, b, a; // premultiplied
    float u, v;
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
        std::uint32_t firstIndex = 0;
        std::uint32_t indexCount = 0;
        std::uint32_t firstVertex = 0; // the only ones that its indices name
        std::uint32_t vertexCount = 0;
        std::uint32_t callback = 0; // into the callbacks, when there is no texture
    };

    RenderQueue();
    ~RenderQueue();

    void addTriangles(int order, const Texture& texture, Blend blend,
                      std::span<const Vertex> vertices, std::span<const std::uint16_t> indices,
                      const Transform& transform);

    // Corners in the order top left, top right, bottom left, bottom right.
    void addQuad(int order, const Texture& texture, Blend blend, const Vertex (&corners)[4],
                 const Transform& transform);

    // The same, with the four corners for the caller to write at once, as they are drawn. The fast
    // road of sprites. None when nothing is taken.
    Vertex* addQuad(int order, const Texture& texture, Blend blend);

    void addCustom(int order, std::function<void()> callback);

    // The frame as plain data, for tests.
    std::span<const Command> commands() const { return commandPool.all(); }
    std::span<const Vertex> vertices() const { return vertexPool.all(); }
    std::span<const std::uint32_t> indices() const { return indexPool.all(); }

    void open();             // a new frame: empties the queue and takes commands
    void close();            // takes no more
    void execute(Size area); // the design points that fill the viewport; may be run again

    int drawCalls() const { return drawCallCount; } // GL draws of the last execution

private:
    struct Pipeline; // the GL objects, made at the first execution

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
            if (used + count > items.size())
                reserve(2 * (used + count));
            used += count;
            return items.data() + used - count;
        }

    private:
        std::vector<Item> items;
        std::size_t used = 0;
    };

    void add(const Command& command);
    void sort();

    Pool<Command> commandPool;
    Pool<Vertex> vertexPool;
    Pool<std::uint32_t> indexPool;
    Pool<std::uint32_t> sortedIndices; // kept for its memory
    std::vector<std::function<void()>> callbacks;
    std::unique_ptr<Pipeline> pipeline;
    bool isOpen = false;
    int lastOrder = 0;
    bool isAscending = true;
    int drawCallCount = 0;
};

}
