/*
 * Draws a frame's triangles in stretches, merging neighbours that need the same GL state into one
 * draw call. beginFrame uploads the vertices and indices and decides whether depth may be used;
 * paint may then be called several times for parts of that frame. Each paint first gathers covers,
 * the opaque insides of large quads, and writes them to the depth buffer, then draws its commands
 * against that depth. Depth comes from the vertex number, so hiding works only while vertices lie
 * in drawing order.
 */
#include "host/drawing/Painter.h"

#include "host/Log.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <utility>

namespace host {

namespace {

enum Attribute : GLuint { position, colour, textureCoordinates };

// A vertex with a higher number is nearer. So many numbers fit safely into 24 bits of depth.
constexpr std::size_t mostVertices = 1 << 20;

// gl_VertexID is the index value itself, so the number counts through the whole frame. With a
// scale.z of 1 / 2^20, depth falls from 0.5 towards -0.5 and stays within the clip range.
constexpr const char* vertexShader = R"(#version 300 es
layout(location = 0) in vec2 position;
layout(location = 1) in vec4 colour;
layout(location = 2) in vec2 textureCoordinates;
uniform vec3 scale;
out mediump vec4 tint;
out vec2 place;
void main()
{
    gl_Position = vec4(position * scale.xy - 1.0, 0.5 - float(gl_VertexID) * scale.z, 1.0);
    tint = colour;
    place = textureCoordinates;
}
)";

constexpr const char* texturedShader = R"(#version 300 es
precision mediump float;
in vec4 tint;
in highp vec2 place;
uniform sampler2D picture;
out vec4 result;
void main() { result = tint * texture(picture, place); }
)";

constexpr const char* plainShader = R"(#version 300 es
precision mediump float;
in vec4 tint;
out vec4 result;
void main() { result = tint; }
)";

// Uses the same depth formula as vertexShader, with corner.z in place of the vertex number; the
// two must change together, or covers and quads no longer compare.
constexpr const char* coverVertexShader = R"(#version 300 es
layout(location = 0) in vec3 corner;
uniform vec3 scale;
void main() { gl_Position = vec4(corner.xy * scale.xy - 1.0, 0.5 - corner.z * scale.z, 1.0); }
)";

constexpr const char* coverShader = R"(#version 300 es
void main() {}
)";

// A failure is logged and the shader returned all the same, so the caller gets a name in either
// case.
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

GLuint link(const char* vertexSource, const char* fragmentSource)
{
    const GLuint program = glCreateProgram();
    for (const GLuint shader :
         {compile(GL_VERTEX_SHADER, vertexSource), compile(GL_FRAGMENT_SHADER, fragmentSource)}) {
        glAttachShader(program, shader);
        // GL keeps an attached shader until its program is deleted, so nothing else has to
        // remember it.
        glDeleteShader(shader);
    }
    glLinkProgram(program);
    return program;
}

// Records the attribute in the bound vertex array, reading from the buffer that is bound to
// GL_ARRAY_BUFFER at this moment; both must be bound before. Bytes are normalised, so a colour
// value of 255 reaches the shader as 1.0.
void describe(Attribute attribute, GLint count, GLenum type, GLsizei stride, std::size_t offset)
{
    glEnableVertexAttribArray(attribute);
    glVertexAttribPointer(attribute, count, type, type == GL_UNSIGNED_BYTE, stride,
                          reinterpret_cast<const void*>(offset));
}

template <class Item>
void upload(GLenum target, GLuint buffer, std::span<const Item> items)
{
    // The element buffer binding belongs to the bound vertex array, so that array must be bound
    // before indices are uploaded.
    glBindBuffer(target, buffer);
    glBufferData(target, GLsizeiptr(items.size_bytes()), items.data(), GL_STREAM_DRAW);
}

// Returns whether the quad shows an upright rectangle of its texture on a parallelogram.
bool isRegular(const Vertex* corner)
{
    constexpr float tolerance = 0.01f; // design points
    // Left corners share u, upper corners share v, and both diagonals have the same midpoint.
    // reductionOf and addCovers rely on this when they derive the whole quad from a few corners.
    return corner[0].u == corner[2].u && corner[1].u == corner[3].u && corner[0].v == corner[1].v &&
           corner[2].v == corner[3].v &&
           std::abs(corner[0].x + corner[3].x - corner[1].x - corner[2].x) < tolerance &&
           std::abs(corner[0].y + corner[3].y - corner[1].y - corner[2].y) < tolerance;
}

// Joins the next command to a run. Its indices follow those of the run; its vertices may lie anywhere.
void extend(RenderQueue::Command& run, const RenderQueue::Command& neighbour)
{
    // The range must span both, even with a gap: vertices 8 to 11 joined with 0 to 3 become first
    // 0, count 12.
    const std::uint32_t end =
        std::max(run.firstVertex + run.vertexCount, neighbour.firstVertex + neighbour.vertexCount);
    run.indexCount += neighbour.indexCount;
    run.firstVertex = std::min(run.firstVertex, neighbour.firstVertex);
    run.vertexCount = end - run.firstVertex;
}

}

Painter::Painter()
{
    const auto make = [](const char* vertexSource, const char* fragmentSource) {
        const GLuint name = link(vertexSource, fragmentSource);
        return Program{name, glGetUniformLocation(name, "scale")};
    };
    textured = make(vertexShader, texturedShader);
    plain = make(vertexShader, plainShader);
    depthOnly = make(coverVertexShader, coverShader);

    for (unsigned* buffer : {&vertexBuffer, &indexBuffer, &coverBuffer})
        glGenBuffers(1, buffer);

    glGenVertexArrays(1, &coverArray);
    glBindVertexArray(coverArray);
    glBindBuffer(GL_ARRAY_BUFFER, coverBuffer);
    describe(position, 3, GL_FLOAT, sizeof(Corner), 0);

    glGenVertexArrays(1, &vertexArray);
    glBindVertexArray(vertexArray);
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    describe(position, 2, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, x));
    describe(colour, 4, GL_UNSIGNED_BYTE, sizeof(Vertex), offsetof(Vertex, r));
    describe(textureCoordinates, 2, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, u));

    // A sampler overrides the filter settings of the texture it is bound over, so the texture
    // itself stays unchanged.
    glGenSamplers(1, &flatSampler);
    glSamplerParameteri(flatSampler, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
}

Painter::~Painter()
{
    glDeleteSamplers(1, &flatSampler);
    for (const unsigned array : {vertexArray, coverArray})
        glDeleteVertexArrays(1, &array);
    for (const unsigned buffer : {vertexBuffer, indexBuffer, coverBuffer})
        glDeleteBuffers(1, &buffer);
    for (const Program& program : {textured, plain, depthOnly})
        glDeleteProgram(program.name);
}

// Keeps a view of the vertices, not a copy: they must stay in place until the last paint of the
// frame. The viewport must be set before, as its width gives the pixels per point: 1920 pixels
// over 960 points make 2.
void Painter::beginFrame(Size newArea, std::span<const Vertex> newVertices,
                         std::span<const std::uint32_t> indices, bool isInOrder)
{
    GLint viewport[4] = {};
    GLint depthBits = 0;
    glGetIntegerv(GL_VIEWPORT, viewport);
    glGetIntegerv(GL_DEPTH_BITS, &depthBits);

    area = newArea;
    pixelsPerPoint = float(viewport[2]) / float(area.width);
    vertices = newVertices;
    // Two vertex numbers lie 1 / 2^21 apart in the depth buffer, which is 8 steps of 24 bits;
    // covers need half of that distance.
    mayHide = isInOrder && depthBits >= 24 && vertices.size() < mostVertices;
    isDepthClear = false;

    glBindVertexArray(vertexArray);
    upload(GL_ARRAY_BUFFER, vertexBuffer, vertices);
    upload(GL_ELEMENT_ARRAY_BUFFER, indexBuffer, indices);
}

// Sets up its own GL state on each call, because callbacks may run between two calls.
int Painter::paint(std::span<const Command> commands)
{
    covers.clear();
    if (mayHide)
        for (const Command& command : commands)
            if (isLargeQuad(command))
                addCovers(command);

    glDisable(GL_CULL_FACE);
    // Stays off unless paintCovers turns it on; without covers there is nothing to test against.
    glDisable(GL_DEPTH_TEST);
    if (!covers.empty())
        paintCovers();

    glBindVertexArray(vertexArray);
    glActiveTexture(GL_TEXTURE0);
    glEnable(GL_BLEND);
    use(textured);
    current = Shading::textured;

    int draws = 0;
    for (auto next = commands.begin(); next != commands.end(); ++draws) {
        Command run = *next;
        const Shading shading = shadingOf(run);
        // Only direct neighbours are joined, so the drawing order is kept. The shading must match
        // too, as quads of one texture can differ in size.
        while (++next != commands.end() && next->texture == run.texture &&
               next->blend == run.blend && shadingOf(*next) == shading)
            extend(run, *next);
        draw(run, shading);
    }
    // Unbinds flatSampler, so that it does not affect callbacks; the next paint also starts from
    // the assumption that no sampler is bound.
    glBindSampler(0, 0);
    return draws;
}

// Small quads are many, and cost less to paint than to think about.
inline bool Painter::isLargeQuad(const Command& command) const
{
    constexpr float leastArea = 64 * 64; // design points
    if (!command.isQuad)
        return false;
    const Vertex* const c = vertices.data() + command.firstVertex;
    // The cross product of the upper and left edges is the area, also for a rotated quad: 128 by
    // 32 points just reaches 4096. An area above zero also keeps reductionOf from dividing by
    // zero.
    return std::abs((c[1].x - c[0].x) * (c[2].y - c[0].y) -
                    (c[1].y - c[0].y) * (c[2].x - c[0].x)) >= leastArea &&
           isRegular(c);
}

// Texels per pixel, along the side that is reduced more.
float Painter::reductionOf(const Command& quad) const
{
    const Vertex* const c = vertices.data() + quad.firstVertex;
    const Size size = quad.picture->size;
    // For example, 512 texels across 128 points at 2 pixels per point are reduced by 512 / 128 / 2
    // = 2.
    const float across = std::abs(c[1].u - c[0].u) * float(size.width) /
                         std::hypot(c[1].x - c[0].x, c[1].y - c[0].y);
    const float down = std::abs(c[2].v - c[0].v) * float(size.height) /
                       std::hypot(c[2].x - c[0].x, c[2].y - c[0].y);
    return std::max(across, down) / pixelsPerPoint;
}

inline Painter::Shading Painter::shadingOf(const Command& command) const
{
    if (command.picture->isWhite)
        return Shading::plain;
    // The small margin above 1 absorbs rounding when a picture is shown at its own size.
    const bool isMagnified = command.picture->isSmoothWithMipMaps && isLargeQuad(command) &&
                             reductionOf(command) <= 1.001f;
    return isMagnified ? Shading::withoutMipMaps : Shading::textured;
}

// Adds triangles that cover the quad's opaque parts, just behind the quad itself.
void Painter::addCovers(const Command& quad)
{
    constexpr float leastPixels = 400; // a smaller cover costs more than it saves

    const Vertex* const c = vertices.data() + quad.firstVertex;
    const float reduction = reductionOf(quad);
    // The combined alpha is 255 only if all four are. Anything less, or additive blending, lets
    // the background show through.
    if (quad.blend != Blend::premultiplied || (c[0].a & c[1].a & c[2].a & c[3].a) != 255 ||
        reduction > OpaqueMap::largestReduction)
        return;

    const Size size = quad.picture->size;
    const Point from = {c[0].u * float(size.width), c[0].v * float(size.height)};
    const Point to = {c[3].u * float(size.width), c[3].v * float(size.height)};
    const Rect shown = {std::min(from.x, to.x), std::min(from.y, to.y), std::abs(to.x - from.x),
                        std::abs(to.y - from.y)};
    // Written as a negation so that NaN is turned away as well. It also rules out a division by
    // zero in the corner function below.
    if (!(shown.width > 0 && shown.height > 0))
        return;

    // Covers stay a little inside the quad, whose own edge may round to another pixel.
    const auto corner = [&](float x, float y) {
        constexpr float inset = 0.001f;
        const float s = std::clamp((x - from.x) / (to.x - from.x), inset, 1 - inset);
        const float t = std::clamp((y - from.y) / (to.y - from.y), inset, 1 - inset);
        return Corner{c[0].x + s * (c[1].x - c[0].x) + t * (c[2].x - c[0].x),
                      c[0].y + s * (c[1].y - c[0].y) + t * (c[2].y - c[0].y),
                      float(quad.firstVertex) - 0.5f};
    };
    opaqueParts.clear();
    quad.picture->opaque.findRectangles(shown, opaqueParts);
    for (const Rect& part : opaqueParts) {
        // Converts the limit from pixels to texels: at a reduction of 2, a part needs 1600 texels.
        if (part.width * part.height < leastPixels * reduction * reduction)
            continue;
        const Corner topRight = corner(part.x + part.width, part.y);
        const Corner bottomLeft = corner(part.x, part.y + part.height);
        covers.insert(covers.end(),
                      {corner(part.x, part.y), topRight, bottomLeft, topRight,
                       corner(part.x + part.width, part.y + part.height), bottomLeft});
    }
}

// Fills the depth buffer, and leaves the depth test on for the painting that follows.
void Painter::paintCovers()
{
    // Must come before the clear, which obeys the depth mask; it obeys the scissor too, hence the
    // detour below.
    glDepthMask(GL_TRUE);
    // One clear per frame is enough: covers of an earlier paint have lower numbers, so they lie
    // behind whatever follows.
    if (!std::exchange(isDepthClear, true)) {
        const bool isClipping = glIsEnabled(GL_SCISSOR_TEST);
        glDisable(GL_SCISSOR_TEST);
        glClear(GL_DEPTH_BUFFER_BIT);
        if (isClipping)
            glEnable(GL_SCISSOR_TEST);
    }

    use(depthOnly);
    glBindVertexArray(coverArray);
    upload<Corner>(GL_ARRAY_BUFFER, coverBuffer, covers);
    glEnable(GL_DEPTH_TEST);
    glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
    glDrawArrays(GL_TRIANGLES, 0, GLsizei(covers.size()));
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    // From here on, painting tests depth without writing it, so the transparent parts of a quad
    // leave no trace there.
    glDepthMask(GL_FALSE);
}

void Painter::use(const Program& program) const
{
    glUseProgram(program.name);
    // Maps 0 to the area's width onto 0 to 2, from which the shader takes 1. When hiding is off
    // the depth step is 0, so a frame with very many vertices is not clipped by depth.
    glUniform3f(program.scale, 2 / float(area.width), 2 / float(area.height),
                mayHide ? 1.0f / mostVertices : 0);
}

void Painter::draw(const Command& run, Shading shading)
{
    if (std::exchange(current, shading) != shading) {
        use(shading == Shading::plain ? plain : textured);
        glBindSampler(0, shading == Shading::withoutMipMaps ? flatSampler : 0);
    }
    if (shading == Shading::withoutMipMaps) {
        // The one sampler serves different textures and hides their wrap modes, so these are
        // copied over for each run.
        glSamplerParameteri(flatSampler, GL_TEXTURE_WRAP_S, run.picture->glWrap[0]);
        glSamplerParameteri(flatSampler, GL_TEXTURE_WRAP_T, run.picture->glWrap[1]);
    }

    glBindTexture(GL_TEXTURE_2D, run.texture);
    if (run.blend == Blend::additive)
        glBlendFunc(GL_SRC_ALPHA, GL_ONE);
    else
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    // The end of the range is inclusive, hence the -1. Indices already count from the start of the
    // frame's vertices, while the offset is in bytes: first index 6 gives 24.
    glDrawRangeElements(GL_TRIANGLES, run.firstVertex, run.firstVertex + run.vertexCount - 1,
                        GLsizei(run.indexCount), GL_UNSIGNED_INT,
                        reinterpret_cast<const void*>(run.firstIndex * sizeof(std::uint32_t)));
}

}
