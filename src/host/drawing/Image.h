#pragma once

#include <cstdint>
#include <future>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace host {

// A decoded picture: rows from top to bottom, no padding, colour not premultiplied.
struct Image {
    int width = 0;
    int height = 0;
    int channels = 4; // 1 grey, 3 RGB, 4 RGBA
    std::vector<std::uint8_t> pixels;
};

// Decodes PNG, JPG and BMP. Returns nothing for a missing or broken picture, or a side that is too
// long; the latter is seen before anything is unpacked.
constexpr int longestImageSide = 8192;
std::optional<Image> decodeImage(const std::string& path);
std::optional<Image> decodeImage(std::span<const std::uint8_t> file,
                                 int longestSide = longestImageSide);

// Four channels, colour multiplied by alpha: what a texture is made of.
Image premultiplied(Image image);

// Decodes and premultiplies on another thread, since a large picture takes as long as several frames.
std::future<std::optional<Image>> decodeAside(std::string file, int longestSide = longestImageSide);

std::string encodePng(const Image& image); // empty when it can't
// For developers: the path may be anywhere on disk.
bool savePng(const Image& image, const std::string& anywhere);

}
