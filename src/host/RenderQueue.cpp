#include "host/RenderQueue.h"

#include "host/Log.h"
#include "host/Texture.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <cstddef>
#include <tuple>
#include <utility>

namespace host {

namespace {

enum Attribute : GLuint { position, colour, textureCoordinates };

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
        glDeleteShader(shader);
    }
    glLinkProgram(program);
    return program;
}

void setBlend(Blend blend)
{
    if (blend == Blend::additive)
        glBlendFunc(GL_SRC_ALPHA, GL_ONE);
    else
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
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
        glEnable(GL_BLEND);
        glDisable(GL_DEPTH_TEST);
        glDisable(GL_CULL_FACE);
    }

    template <class Element>
    static void upload(GLenum target, const std::vector<Element>& elements)
    {
        glBufferData(target, GLsizeiptr(elements.size() * sizeof(Element)), elements.data(),
                     GL_STREAM_DRAW);
    }
};

// Room for a full frame, so that none of the first ones has to grow: quads, strips and clips.
RenderQueue::RenderQueue()
{
    constexpr std::size_t quads = 6000, stripVertices = 5000, stripIndices = 15000, clips = 10;
    queued.reserve(quads);
    vertexPool.reserve(4 * quads + stripVertices);
    indexPool.reserve(6 * quads + stripIndices);
    callbacks.reserve(clips);
}

RenderQueue::~RenderQueue() = default;

void RenderQueue::open()
{
    queued.clear();
    vertexPool.clear();
    indexPool.clear();
    callbacks.clear();
    isOpen = true;
    isAscending = true;
}

void RenderQueue::add(const Command& command)
{
    isAscending = isAscending && (queued.empty() || queued.back().order <= command.order);
    queued.push_back(command);
}

void RenderQueue::addTriangles(int order, const Texture& texture, Blend blend,
                               std::span<const Vertex> vertices,
                               std::span<const std::uint16_t> indices, const Transform& transform)
{
    if (!isOpen || indices.empty())
        return;

    const auto firstVertex = std::uint32_t(vertexPool.size());
    const auto firstIndex = std::uint32_t(indexPool.size());
    for (const std::uint16_t index : indices) {
        if (index >= vertices.size()) {
            log(LogPriority::error, "render", "triangles with an index beyond their vertices");
            indexPool.resize(firstIndex);
            return;
        }
        indexPool.push_back(firstVertex + index);
    }
    for (Vertex vertex : vertices) {
        const Point place = transform(vertex.x, vertex.y);
        vertex.x = place.x;
        vertex.y = place.y;
        vertexPool.push_back(vertex);
    }
    add({order, texture.name(), blend, firstIndex, std::uint32_t(indices.size()), 0});
}

void RenderQueue::addQuad(int order, const Texture& texture, Blend blend,
                          const Vertex (&corners)[4], const Transform& transform)
{
    constexpr std::uint16_t indices[] = {0, 1, 2, 1, 3, 2};
    addTriangles(order, texture, blend, corners, indices, transform);
}

void RenderQueue::addCustom(int order, std::function<void()> callback)
{
    if (!isOpen)
        return;
    add({order, 0, Blend::premultiplied, std::uint32_t(indexPool.size()), 0,
         std::uint32_t(callbacks.size())});
    callbacks.push_back(std::move(callback));
}

void RenderQueue::close()
{
    if (isOpen && !isAscending)
        sort();
    isOpen = false;
}

// The pools grow with every call, so they tell the order of the calls.
void RenderQueue::sort()
{
    const auto key = [](const Command& command) {
        return std::tuple(command.order, command.firstIndex, command.texture != 0,
                          command.callback);
    };
    std::sort(queued.begin(), queued.end(),
              [&](const Command& a, const Command& b) { return key(a) < key(b); });

    sortedIndices.clear();
    for (Command& command : queued) {
        const auto first = indexPool.begin() + command.firstIndex;
        command.firstIndex = std::uint32_t(sortedIndices.size());
        sortedIndices.insert(sortedIndices.end(), first, first + command.indexCount);
    }
    std::swap(indexPool, sortedIndices);
}

void RenderQueue::execute(Size area)
{
    drawCallCount = 0;
    if (queued.empty())
        return;
    if (!pipeline)
        pipeline = std::make_unique<Pipeline>();

    pipeline->bind(area);
    glBindBuffer(GL_ARRAY_BUFFER, pipeline->vertices);
    Pipeline::upload(GL_ARRAY_BUFFER, vertexPool);
    Pipeline::upload(GL_ELEMENT_ARRAY_BUFFER, indexPool);

    for (auto command = queued.begin(); command != queued.end();) {
        if (!command->texture) {
            callbacks[command->callback]();
            pipeline->bind(area);
            ++command;
            continue;
        }
        const Command& first = *command;
        std::uint32_t count = 0;
        for (; command != queued.end() && command->texture == first.texture &&
               command->blend == first.blend;
             ++command)
            count += command->indexCount;

        glBindTexture(GL_TEXTURE_2D, first.texture);
        setBlend(first.blend);
        glDrawElements(GL_TRIANGLES, GLsizei(count), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(first.firstIndex * sizeof(std::uint32_t)));
        ++drawCallCount;
    }
}

}
