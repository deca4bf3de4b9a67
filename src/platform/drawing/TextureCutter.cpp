/*
 * Cuts a rectangle into pieces that fit square textures and records where each piece goes. One
 * node list holds parts of the picture, the other holds regions of the textures, and both are
 * split until a pair matches in size. A matched pair produces splices, including one-pixel copies
 * along cut edges. When an attempt gets stuck, all lists are rebuilt with one more texture from
 * the start.
 */
#include "platform/drawing/TextureCutter.h"

#include <algorithm>

namespace {

constexpr long maxTextures = 32;
constexpr std::size_t maxSources = 64;
constexpr std::size_t maxDestinations = 96;

}

int TextureCutter::compareNodes(long w1, long h1, long w2, long h2)
{
    if (w1 == w2 && h1 == h2)
        return 0;
    // Returns -1 if the first covers the second in both directions, and 1 otherwise. That includes
    // mixed cases: 10 x 5 against 5 x 10 gives 1.
    return w1 >= w2 && h1 >= h2 ? -1 : 1;
}

bool TextureCutter::failure(const char* text)
{
    error = text;
    return false;
}

bool TextureCutter::initFreeTexture()
{
    if (textureCount == maxTextures)
        return failure("Out of Textures");
    if (destinations.size() >= maxDestinations)
        return failure("Out of Nodes");
    destinations.push_back({0, 0, textureSide, textureSide, textureCount++});
    return true;
}

// If the pieces do not all fit, starts again with one more texture.
bool TextureCutter::createSplices(long width, long height)
{
    if (width < 1 || height < 1)
        return false;

    // The next attempt counts from the textures the last one really used, since pack may have
    // opened some itself. The first attempt starts with none.
    for (long textures = 0; textures <= maxTextures; textures = textureCount + 1) {
        sources = {{0, 0, width, height}};
        destinations.clear();
        finishedSplices.clear();
        textureCount = 0;
        while (textureCount < textures)
            initFreeTexture();

        const Packing result = pack();
        // A cramped attempt is worth repeating with more room; success and a final failure both
        // end here.
        if (result != Packing::cramped)
            return result == Packing::done;
    }
    return failure("Out of Textures");
}

TextureCutter::Packing TextureCutter::pack()
{
    const auto freeArea = [](const Nodes& nodes) {
        long area = 0;
        for (const Node& node : nodes)
            area += node.isFree() ? node.width() * node.height() : 0;
        return area;
    };

    for (;;) {
        const auto source =
            std::find_if(sources.begin(), sources.end(), [](const Node& n) { return n.isFree(); });
        if (source == sources.end())
            return Packing::done;

        const long space = freeArea(destinations);
        // Opens another texture early when the remaining pieces have more area than the free
        // regions. With no free region at all, the branch further down does it.
        if (space != 0 && freeArea(sources) > space)
            initFreeTexture(); // packing continues even if none is free

        const auto isFree = [](const Node& node) { return node.isFree(); };
        auto largest = std::find_if(destinations.begin(), destinations.end(), isFree);
        if (largest == destinations.end()) {
            if (!initFreeTexture())
                return Packing::failed;
            largest = destinations.end() - 1;
        }
        for (auto node = largest; node != destinations.end(); ++node)
            if (node->isFree() && node->width() >= largest->width() &&
                node->height() >= largest->height())
                largest = node;

        // Passes indices rather than iterators, because splitting appends to the lists and may
        // move their storage.
        const Packing result = place(source - sources.begin(), largest - destinations.begin());
        if (result != Packing::done)
            return result;
    }
}

// Cuts the destination down to the source, or the source down to the destination, until they match.
TextureCutter::Packing TextureCutter::place(std::size_t source, std::size_t destination)
{
    for (;;) {
        // Fetched anew on each pass, since a split can invalidate references into its list.
        const Node& from = sources[source];
        const Node& to = destinations[destination];

        // A copied edge needs a pixel, unless the texture ends there.
        long width = from.width() + (from.padLeft && to.x1 > 0);
        long height = from.height() + (from.padTop && to.y1 > 0);
        // A piece 100 wide with copies on both sides needs 102. The right one is left out once the
        // width has reached the texture's side.
        width += from.padRight && width < textureSide;
        height += from.padBottom && height < textureSide;

        const int order = compareNodes(to.width(), to.height(), width, height);
        if (order == 0) {
            if (!addSplices(from, to))
                return Packing::cramped;
            // Marks both as used, so that pack moves on to the next piece.
            sources[source].isDone = destinations[destination].isDone = true;
            return Packing::done;
        }
        // Split appends two nodes, and the one before the last is the part cut to size; the loop
        // continues with it. The other part waits for a later round of pack.
        const bool wasSplit = order < 0 ? split(destinations, destination, width, height)
                                        : split(sources, source, to.width(), to.height());
        if (!wasSplit)
            return Packing::cramped;
        (order < 0 ? destination : source) = (order < 0 ? destinations : sources).size() - 2;
    }
}

// Cuts across the longer leftover. Two destinations keep a pixel between them; two sources share one,
// unless that makes the second too long for a texture.
bool TextureCutter::split(Nodes& nodes, std::size_t index, long width, long height)
{
    const bool isSource = &nodes == &sources;
    // Two nodes are about to be added, so 94 destinations still pass with a limit of 96 and 95 do
    // not.
    if (nodes.size() + 1 >= (isSource ? maxSources : maxDestinations))
        return failure("Out of Nodes");

    const auto secondStart = [&](long cut, long end) {
        if (!isSource)
            return cut + 1;
        // For a cut at 100 the second source starts at 99 and repeats that column, or at 100 if it
        // would otherwise be too long. A second destination starts at 101.
        return end - (cut - 1) > textureSide ? cut : cut - 1;
    };
    nodes[index].isSplit = true;
    // Works on copies, since push_back may move the node they come from. The original stays in the
    // list, marked as split.
    Node first = nodes[index], second = first;
    first.isSplit = second.isSplit = false;
    // Fitting 100 x 50 into 256 x 256 leaves 156 and 206, so the height is cut first and the width
    // on the next pass. Equal leftovers also cut the height.
    if (first.width() - width > first.height() - height) {
        first.x2 = first.x1 + width;
        first.padRight = true;
        second.x1 = secondStart(first.x2, second.x2);
        second.padLeft = false;
    } else {
        first.y2 = first.y1 + height;
        first.padBottom = true;
        second.y1 = secondStart(first.y2, second.y2);
        second.padTop = false;
    }
    nodes.push_back(first);
    nodes.push_back(second);
    return true;
}

bool TextureCutter::addSplices(const Node& from, const Node& to)
{
    const bool left = from.padLeft && to.x1 > 0, top = from.padTop && to.y1 > 0;
    // The piece itself moves in by one pixel where a copied left or top edge precedes it.
    const long x = to.x1 + left, y = to.y1 + top;

    const auto add = [&](long x1, long y1, long x2, long y2, long destX, long destY) {
        // Splices already added for this piece may remain; createSplices clears the list before it
        // tries again.
        if (finishedSplices.size() == maxSplices)
            return failure("Out of Splices.");
        finishedSplices.push_back({float(x1), float(y1), float(x2), float(y2), to.textureIndex,
                                   float(destX), float(destY)});
        return true;
    };
    // For a source of 0 to 100 in a region of 0 to 101, the piece fills columns 0 to 99 and the
    // right strip copies column 99 into column 100. Strips are left out where the region touches
    // the texture's border.
    return add(from.x1, from.y1, from.x2, from.y2, x, y) &&
           (!left || add(from.x1, from.y1, from.x1 + 1, from.y2, to.x1, y)) &&
           (!top || add(from.x1, from.y1, from.x2, from.y1 + 1, x, to.y1)) &&
           (!from.padBottom || to.y2 >= textureSide ||
            add(from.x1, from.y2 - 1, from.x2, from.y2, x, to.y2 - 1)) &&
           (!from.padRight || to.x2 >= textureSide ||
            add(from.x2 - 1, from.y1, from.x2, from.y2, to.x2 - 1, y));
}
