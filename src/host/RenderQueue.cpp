/*
 * Gathers a frame's triangles, quads and callbacks in memory and plays them back through OpenGL
 * ES. A frame goes through open, the adding calls, close and execute, in that order. Adding
 * appends to the pools; close sorts the commands where needed and lays their indices out anew, so
 * that neighbours in the queue are neighbours in the index pool too. Execute relies on this when
 * it joins commands into one draw call, and it leaves the pools as they are.
 */
#include "host/RenderQueue.h"

#include "host/Log.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <cstddef>
#include <tuple>
#include <utility>

namespace host {

namespace {

// The values must match the layout locations in the vertex shader.
enum Attribute : GLuint { position, colour, textureCoordinates };

// Maps design points to clip space, which runs from -1 to 1. With an area 800 wide, scale.x is 2 /
// 800, so x = 400 lands at 0, the middle.
constexpr const char* vertexShader = R"(#version 300 es
layout(location = 0) in vec2 position;
layout(location = 1) in vec4 colour;
layout(location = 2) in vec2 textureCoordinates;
uniform vec2 scale;
out mediump vec4 tint;
out vec2 place;
void main()
{
    gl_Position = vec4(position * scale - 1.0, 0.0, 1.0);
    tint = colour;
    place = textureCoordinates;
}
)";

constexpr const char* fragmentShader = R"(#version 300 es
precision mediump float;
in vec4 tint;
in highp vec2 place;
uniform sampler2D picture;
out vec4 result;
void main()
{
    result = tint * texture(picture, place);
}
)";

GLuint compile(GLenum kind, const char* source)
{
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);

    GLint succeeded = GL_FALSE;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &succeeded);
    if (!succeeded) {
        char text[1024] = "";
        glGetShaderInfoLog(shader, sizeof text, nullptr, text);
        log(LogPriority::error, "render", text);
    }
    return shader;
}

GLuint linkProgram()
{
    const GLuint program = glCreateProgram();
    for (const auto& [kind, source] : {std::pair(GL_VERTEX_SHADER, vertexShader),
                                       std::pair(GL_FRAGMENT_SHADER, fragmentShader)}) {
        const GLuint shader = compile(GLenum(kind), source);
        glAttachShader(program, shader);
        // An attached shader is only marked here; GL frees it together with the program.
        glDeleteShader(shader);
    }
    glLinkProgram(program);
    return program;
}

void place(const Vertex& from, const Transform& transform, Vertex& to)
{
    const Point position = transform(from.x, from.y);
    to = from;
    to.x = position.x;
    to.y = position.y;
}

// The neighbour's indices follow at once; its vertices may lie anywhere.
void extend(RenderQueue::Command& run, const RenderQueue::Command& neighbour)
{
    // Worked out before firstVertex changes. Vertices 0 to 3 joined with 8 to 11 give a first of 0
    // and a count of 12; the gap is allowed, since the range merely bounds the indices.
    const std::uint32_t end =
        std::max(run.firstVertex + run.vertexCount, neighbour.firstVertex + neighbour.vertexCount);
    run.indexCount += neighbour.indexCount;
    run.firstVertex = std::min(run.firstVertex, neighbour.firstVertex);
    run.vertexCount = end - run.firstVertex;
}

void draw(const RenderQueue::Command& run)
{
    glBindTexture(GL_TEXTURE_2D, run.texture);
    if (run.blend == Blend::additive)
        glBlendFunc(GL_SRC_ALPHA, GL_ONE);
    else
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    // GL wants the last vertex itself, hence the minus 1, and the start as an offset in bytes:
    // index 6 lies at byte 24.
    glDrawRangeElements(GL_TRIANGLES, run.firstVertex, run.firstVertex + run.vertexCount - 1,
                        GLsizei(run.indexCount), GL_UNSIGNED_INT,
                        reinterpret_cast<const void*>(run.firstIndex * sizeof(std::uint32_t)));
}

}

struct RenderQueue::Pipeline {
    GLuint program = linkProgram();
    GLint scale = glGetUniformLocation(program, "scale");
    GLuint attributes = 0;
    GLuint vertices = 0;
    GLuint indices = 0;

    Pipeline()
    {
        glGenVertexArrays(1, &attributes);
        glGenBuffers(1, &vertices);
        glGenBuffers(1, &indices);

        // The vertex array remembers the index buffer and, for each attribute, the vertex buffer
        // bound at that moment, so both are bound before the attributes are set up.
        glBindVertexArray(attributes);
        glBindBuffer(GL_ARRAY_BUFFER, vertices);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
        const auto enable = [](GLuint attribute, GLint count, GLenum type, std::size_t offset) {
            glEnableVertexAttribArray(attribute);
            glVertexAttribPointer(attribute, count, type, type == GL_UNSIGNED_BYTE, sizeof(Vertex),
                                  reinterpret_cast<const void*>(offset));
        };
        enable(position, 2, GL_FLOAT, offsetof(Vertex, x));
        enable(colour, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, r));
        enable(textureCoordinates, 2, GL_FLOAT, offsetof(Vertex, u));
    }

    ~Pipeline()
    {
        glDeleteBuffers(1, &indices);
        glDeleteBuffers(1, &vertices);
        glDeleteVertexArrays(1, &attributes);
        glDeleteProgram(program);
    }

    Pipeline(const Pipeline&) = delete;
    Pipeline& operator=(const Pipeline&) = delete;

    // Also after a callback, which may have changed anything.
    void bind(Size area) const
    {
        glUseProgram(program);
        glUniform2f(scale, 2 / float(area.width), 2 / float(area.height));
        glBindVertexArray(attributes);
        glActiveTexture(GL_TEXTURE0);
        // Without the depth test the order of the commands decides what covers what, and without
        // culling a mirroring transform doesn't make triangles vanish. The scissor isn't touched,
        // so one set by a callback holds for later draws.
        glEnable(GL_BLEND);
        glDisable(GL_DEPTH_TEST);
        glDisable(GL_CULL_FACE);
    }

    template <class Item>
    static void upload(GLenum target, std::span<const Item> items)
    {
        glBufferData(target, GLsizeiptr(items.size_bytes()), items.data(), GL_STREAM_DRAW);
    }
};

// Room for a full frame, so that none of the first ones has to grow: quads, strips and clips.
RenderQueue::RenderQueue()
{
    constexpr std::size_t quads = 6000, stripVertices = 5000, stripIndices = 15000, clips = 10;
    commandPool.reserve(quads);
    vertexPool.reserve(4 * quads + stripVertices);
    indexPool.reserve(6 * quads + stripIndices);
    callbacks.reserve(clips);
}

// Defined here because unique_ptr needs the complete Pipeline to delete it.
RenderQueue::~RenderQueue() = default;

void RenderQueue::open()
{
    commandPool.clear();
    vertexPool.clear();
    indexPool.clear();
    callbacks.clear();
    isOpen = true;
}

void RenderQueue::addTriangles(int order, const Texture& texture, Blend blend,
                               std::span<const Vertex> vertices,
                               std::span<const std::uint16_t> indices, const Transform& transform)
{
    if (!isOpen || indices.empty())
        return;
    if (*std::max_element(indices.begin(), indices.end()) >= vertices.size()) {
        log(LogPriority::error, "render", "triangles with an index beyond their vertices");
        return;
    }

    // Indices become absolute in the shared pool: if it already holds 4 vertices, index 2 is
    // stored as 6.
    const std::uint32_t firstVertex = vertexPool.size(), firstIndex = indexPool.size();
    const auto vertexCount = std::uint32_t(vertices.size());
    const auto indexCount = std::uint32_t(indices.size());
    Vertex* vertex = vertexPool.take(vertexCount);
    for (const Vertex& from : vertices)
        place(from, transform, *vertex++);
    std::uint32_t* index = indexPool.take(indexCount);
    for (const std::uint16_t from : indices)
        *index++ = firstVertex + from;
    *commandPool.take(1) = {order,      texture.name(), blend,      firstIndex,
                            indexCount, firstVertex,    vertexCount};
}

void RenderQueue::addQuad(int order, const Texture& texture, Blend blend,
                          const Vertex (&corners)[4], const Transform& transform)
{
    Vertex* const vertices = addQuad(order, texture, blend);
    for (int i = 0; vertices && i < 4; ++i)
        place(corners[i], transform, vertices[i]);
}

// Texture 0 marks the command as a callback. It has no indices but still records the pool's size,
// which sort uses to find its place among the calls.
void RenderQueue::addCustom(int order, std::function<void()> callback)
{
    if (!isOpen)
        return;
    *commandPool.take(1) = {.order = order,
                            .firstIndex = indexPool.size(),
                            .callback = std::uint32_t(callbacks.size())};
    callbacks.push_back(std::move(callback));
}

void RenderQueue::close()
{
    if (isOpen && !std::ranges::is_sorted(commands(), {}, &Command::order))
        sort();
    isOpen = false;
}

// The pools grow with every call, so they tell the order of the calls.
void RenderQueue::sort()
{
    // With equal order, a callback has the same firstIndex as the triangles added right after it,
    // say 12; false sorts before true, so the callback stays first. Callbacks in a row differ in
    // their number alone. No two keys are equal, so std::sort needn't be stable.
    const auto key = [](const Command& command) {
        return std::tuple(command.order, command.firstIndex, command.texture != 0,
                          command.callback);
    };
    const std::span<Command> commands = commandPool.all();
    std::sort(commands.begin(), commands.end(),
              [&](const Command& a, const Command& b) { return key(a) < key(b); });

    // A joined run is one stretch of indices, so they must lie in the new order. If commands with
    // orders 5 and 1 have six indices apiece, the second moves from 6 to 0 and the first from 0 to
    // 6. Vertices can stay where they are.
    sortedIndices.clear();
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
    const std::span<const Command> queued = commands();
    if (queued.empty())
        return;
    if (!pipeline)
        pipeline = std::make_unique<Pipeline>();

    // Must come before the index upload, because the index buffer's binding belongs to the vertex
    // array. That of GL_ARRAY_BUFFER doesn't, so it is made separately.
    pipeline->bind(area);
    glBindBuffer(GL_ARRAY_BUFFER, pipeline->vertices);
    Pipeline::upload(GL_ARRAY_BUFFER, vertices());
    Pipeline::upload(GL_ELEMENT_ARRAY_BUFFER, indices());

    for (auto command = queued.begin(); command != queued.end();) {
        if (!command->texture) {
            callbacks[command->callback]();
            pipeline->bind(area);
            ++command;
            continue;
        }
        // A copy, because extend changes it and the queue may be executed again. A callback's
        // texture of 0 ends the run, while a different order doesn't.
        Command run = *command;
        while (++command != queued.end() && command->texture == run.texture &&
               command->blend == run.blend)
            extend(run, *command);
        draw(run);
        ++drawCallCount;
    }
}

}
