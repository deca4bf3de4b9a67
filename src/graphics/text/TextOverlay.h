#pragma once

#include <string>
#include <vector>

namespace BGUI {

// A text's place over a picture.
struct TextOverlayBlock {
    int x1 = 0;
    int y1 = 0;
    int x2 = 0;
    int y2 = 0;
    double angle = 0;
    double red = 0;
    double green = 0;
    double blue = 0;
    double alpha = 1;

    void draw(int, int, double) const {}
    bool operator==(const TextOverlayBlock&) const = default;
};

// The texts over one picture, from a file of the graphics folder. They aren't drawn.
class TextOverlay {
public:
    explicit TextOverlay(const std::string& filename) { readXML(filename); }

    void readXML(const std::string& filename); // adds to the blocks
    void draw(int, int, double) const {}

    const std::vector<TextOverlayBlock>& getBlocks() const { return blocks; }

private:
    std::vector<TextOverlayBlock> blocks;
};

}
