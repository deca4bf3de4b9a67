#pragma once

#include "host/Geometry.h"
#include "host/drawing/Image.h"
#include "host/drawing/OpaqueMap.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

namespace host {

enum class Filter : std::uint8_t { nearest, linear, linearMipNearest, linearMipLinear };
enum class Wrap : std::uint8_t { clamp, repeat, mirror };

struct TextureParameters {
    Filter minify = Filter::linear;
    Filter magnify = Filter::linear; // nearest or linear
    Wrap horizontal = Wrap::clamp;
    Wrap vertical = Wrap::clamp;
};

// What painting needs to know of a texture. It stays valid to the end of the frame in which the
// texture is released.
struct TextureFacts {
    unsigned name = 0;
    Size size;
    OpaqueMap opaque;
    bool isWhite = false; // opaque white all over, as the textures of plain fills are
    bool isSmoothWithMipMaps = false;
    int glWrap[2] = {}; // horizontal, vertical
};

// A picture on the graphics card, premultiplied. Lives as long as somebody holds it, and then to the
// end of the frame that may still draw it.
class Texture {
public:
    // `rgba` is premultiplied, width x height x 4 bytes, and is copied. Returns null if the upload
    // fails.
    static std::shared_ptr<Texture> create(int width, int height,
                                           std::span<const std::uint8_t> rgba);
    ~Texture();

    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    int width() const { return known->size.width; }
    int height() const { return known->size.height; }
    unsigned name() const { return known->name; }
    const TextureFacts& facts() const { return *known; }

    void setParameters(const TextureParameters& parameters); // plain filters until it has mip maps
    void generateMipMaps();                                  // does nothing the second time

    // For the engine: deletes the released textures, once no queued command can use them.
    static void freeReleased();
    static void forgetContext(); // textures that outlive their engine free nothing in the next one
    static inline bool hasAnyChanged = false; // since the engine last looked

private:
    Texture(unsigned name, Size size, std::span<const std::uint8_t> rgba);

    std::unique_ptr<TextureFacts> known;
    TextureParameters wanted;
    bool hasMipMaps = false;
    std::shared_ptr<std::vector<std::unique_ptr<TextureFacts>>>
        released; // shared by all textures of one context
};

// Keeps every texture that it loaded to the end of the run, so that a file is decoded once.
class TextureCache {
public:
    std::shared_ptr<Texture> load(const std::string& path); // null if missing or broken
    void clear() { textures.clear(); }

    // Loads many files with their mip maps, and decodes them on several threads. It skips those that
    // are missing or broken, and leaves it to `load` to report them.
    void preload(std::span<const std::string> paths);

private:
    std::shared_ptr<Texture> add(const std::string& path, const Image& picture);

    std::unordered_map<std::string, std::shared_ptr<Texture>> textures;
};

}
