/*
 * Uploads pictures as GL textures, sets how they are sampled, and caches them by path. A texture's
 * facts live on the heap, and its destructor only moves them to a list shared by the textures of
 * one context. The GL name is deleted later, in freeReleased, so queued drawing can still use
 * both. TextureCache decodes pictures, aside when it preloads, but uploads them on the calling
 * thread.
 */
#include "host/drawing/Texture.h"

#include "host/Files.h"
#include "host/Log.h"

#include <GLES3/gl3.h>
#include <SDL.h>
#include <malloc.h>

#include <algorithm>
#include <deque>
#include <future>
#include <utility>

namespace host {

namespace {

using Released = std::vector<std::unique_ptr<TextureFacts>>;
// Each texture keeps its own pointer to the list that was current when it was made.
std::shared_ptr<Released> releasedInContext = std::make_shared<Released>();

GLint glFilter(Filter filter, bool hasMipMaps)
{
    switch (filter) {
    case Filter::nearest:
        return GL_NEAREST;
    case Filter::linear:
        return GL_LINEAR;
    case Filter::linearMipNearest:
        return hasMipMaps ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR;
    case Filter::linearMipLinear:
        break;
    }
    return hasMipMaps ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR;
}

GLint glWrap(Wrap wrap)
{
    switch (wrap) {
    case Wrap::repeat:
        return GL_REPEAT;
    case Wrap::mirror:
        return GL_MIRRORED_REPEAT;
    case Wrap::clamp:
        break;
    }
    return GL_CLAMP_TO_EDGE;
}

}

std::shared_ptr<Texture> Texture::create(int width, int height, std::span<const std::uint8_t> rgba)
{
    GLint largestSide = 0;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &largestSide);
    // The sides are checked before the product, so no negative value reaches the casts. A picture
    // of 2 x 3 needs at least 24 bytes.
    if (width < 1 || height < 1 || width > largestSide || height > largestSide ||
        rgba.size() < std::size_t(width) * std::size_t(height) * 4) {
        log(LogPriority::error, "texture", "a picture of this size can't be uploaded");
        return nullptr;
    }

    GLuint name = 0;
    glGenTextures(1, &name);
    std::shared_ptr<Texture> texture(new Texture(name, {width, height}, rgba));
    // This also binds the new texture, which the upload below relies on.
    texture->setParameters({});
    // Errors left by earlier calls are dropped, so that the check after the upload sees only its
    // own.
    while (glGetError() != GL_NO_ERROR) {
    }
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 rgba.data());
    if (glGetError() != GL_NO_ERROR) {
        log(LogPriority::error, "texture", "the graphics card has no memory left for a picture");
        return nullptr;
    }
    return texture;
}

Texture::Texture(unsigned name, Size size, std::span<const std::uint8_t> rgba)
    : known(new TextureFacts{name, size, OpaqueMap(size, rgba)}),
      released(releasedInContext)
{
    known->isWhite = std::ranges::all_of(rgba, [](std::uint8_t value) { return value == 255; });
}

Texture::~Texture()
{
    // Only the pointer moves, so references from facts() hold until freeReleased clears the list.
    released->push_back(std::move(known));
}

void Texture::freeReleased()
{
    for (const auto& texture : *releasedInContext)
        glDeleteTextures(1, &texture->name);
    releasedInContext->clear();
}

void Texture::forgetContext()
{
    // Older textures still hold the old list and release into it. Their names are never deleted in
    // the new context, where the same numbers may belong to other textures.
    releasedInContext = std::make_shared<Released>();
}

void Texture::setParameters(const TextureParameters& parameters)
{
    hasAnyChanged = true;
    wanted = parameters;
    // The comparison relies on the order of Filter, in which the two mip map filters come last.
    known->isSmoothWithMipMaps =
        hasMipMaps && wanted.minify >= Filter::linearMipNearest && wanted.magnify == Filter::linear;
    known->glWrap[0] = glWrap(wanted.horizontal);
    known->glWrap[1] = glWrap(wanted.vertical);

    glBindTexture(GL_TEXTURE_2D, name());
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, glFilter(wanted.minify, hasMipMaps));
    // GL has no mip map filters for magnifying, so false turns them into GL_LINEAR.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, glFilter(wanted.magnify, false));
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, known->glWrap[0]);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, known->glWrap[1]);
}

void Texture::generateMipMaps()
{
    if (hasMipMaps)
        return;
    glBindTexture(GL_TEXTURE_2D, name());
    glGenerateMipmap(GL_TEXTURE_2D);
    hasMipMaps = true;
    // Applies the wanted filters again, now that mip maps exist: linearMipLinear was GL_LINEAR
    // until here and becomes GL_LINEAR_MIPMAP_LINEAR.
    setParameters(wanted);
}

std::shared_ptr<Texture> TextureCache::load(const std::string& path)
{
    if (const auto known = textures.find(path); known != textures.end())
        return known->second;

    std::optional<Image> image = decodeImage(path);
    if (!image) {
        log(LogPriority::warning, "texture", "missing or broken picture: " + path);
        // A failure isn't cached, so the next call tries the file again.
        return nullptr;
    }
    return add(path, premultiplied(std::move(*image)));
}

void TextureCache::preload(std::span<const std::string> paths)
{
    constexpr std::size_t mostAtOnce = 4; // each holds its picture twice while it decodes

    std::vector<std::pair<std::string, std::string>> missing; // path and content
    for (const std::string& path : paths)
        if (!textures.contains(path))
            missing.emplace_back(path, files::read(path));
    if (missing.empty())
        return;

    // The largest go first, so that decoding needs little memory when the textures hold the most.
    std::ranges::sort(missing, std::greater(), [](const auto& file) { return file.second.size(); });

    std::deque<std::pair<std::string, std::future<std::optional<Image>>>> decoding;
    const auto addOldest = [&] {
        auto& [path, result] = decoding.front();
        const std::optional<Image> picture = result.get();
        // Adding mip maps moves a texture in memory. Done later for all, that leaves large holes.
        if (const auto texture = picture ? add(path, *picture) : nullptr)
            texture->generateMipMaps();
        // This comes last, since path and result refer into the front entry.
        decoding.pop_front();
    };
    for (auto& [path, file] : missing) {
        // The fifth file waits until the first is decoded and uploaded. Taking the oldest keeps
        // the uploads in order of file size.
        if (decoding.size() == mostAtOnce)
            addOldest();
        decoding.emplace_back(path, decodeAside(std::move(file)));
    }
    while (!decoding.empty())
        addOldest();
    malloc_trim(0); // hands back what the decoding has left between the textures
}

std::shared_ptr<Texture> TextureCache::add(const std::string& path, const Image& picture)
{
    const auto texture = Texture::create(picture.width, picture.height, picture.pixels);
    // If the path is already there, emplace keeps the earlier texture.
    if (texture)
        textures.emplace(path, texture);
    return texture;
}

}
