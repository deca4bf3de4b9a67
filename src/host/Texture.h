#pragma once

#include "host/Geometry.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace host {

// A decoded picture: rows from top to bottom, no padding, colour not premultiplied.
struct Image {
    int width = 0;
    int height = 0;
    int channels = 4; // 1 grey, 2 grey and alpha, 3 RGB, 4 RGBA
    std::vector<std::uint8_t> pixels;
};

// PNG, JPG and BMP. None for a missing or broken picture and for sides above 8192.
std::optional<Image> decodeImage(const std::string& path);
std::optional<Image> decodeImage(std::span<const std::uint8_t> file);

// Four channels, colour multiplied by alpha: what a texture is made of.
Image premultiplied(const Image& image);
std::string encodePng(const Image& image);

enum class Filter : std::uint8_t { nearest, linear, linearMipNearest, linearMipLinear };
enum class Wrap : std::uint8_t { clamp, repeat, mirror };

struct TextureParameters {
    Filter minify = Filter::linear;
    Filter magnify = Filter::linear; // nearest or linear
    Wrap horizontal = Wrap::clamp;
    Wrap vertical = Wrap::clamp;
};

// A picture on the graphics card, premultiplied. Lives as long as somebody holds it, and then to the
// end of the frame that may still draw it.
class Texture {
public:
    // `rgba` is premultiplied, width x height x 4 bytes, and copied. None when the upload fails.
    static std::shared_ptr<Texture> create(int width, int height,
                                           std::span<const std::uint8_t> rgba);
    ~Texture();

    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    int width() const { return size.width; }
    int height() const { return size.height; }
    unsigned name() const { return glName; }

    void setParameters(const TextureParameters& parameters); // plain filters until it has mip maps
    void generateMipMaps();

    static void freeReleased(); // the engine's, when no queued command is left

private:
    Texture(unsigned name, Size size) : glName(name), size(size) {}

    unsigned glName;
    Size size;
    TextureParameters wanted;
    bool hasMipMaps = false;
};

// Keeps every texture that it loaded to the end of the run, so that a file is decoded once.
class TextureCache {
public:
    std::shared_ptr<Texture> load(const std::string& path); // none when missing or broken
    void clear() { textures.clear(); }

private:
    std::unordered_map<std::string, std::shared_ptr<Texture>> textures;
};

// Draws into a texture of its own and reads the result back, for tests and for pictures of the game.
class RenderTarget {
public:
    explicit RenderTarget(Size size);
    ~RenderTarget();

    RenderTarget(const RenderTarget&) = delete;
    RenderTarget& operator=(const RenderTarget&) = delete;

    bool isUsable() const { return framebuffer != 0; }
    void begin(); // what is drawn from here on lands in the target
    void end();
    Image read() const; // premultiplied RGBA

private:
    Size size;
    unsigned framebuffer = 0;
    unsigned colour = 0;
    int previousFramebuffer = 0;
};

}
