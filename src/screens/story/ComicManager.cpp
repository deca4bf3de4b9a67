/*
 * Gives scripts the functions that build comic pages, and keeps the pages in a queue whose front
 * is the one drawn. A script creates a page first and then uses the returned index to add texts,
 * blocks, mouse-overs and snap points. `nextComic` removes the front page, which shifts the index
 * of every remaining page down by one.
 */
#include "screens/story/ComicManager.h"

#include "core/files/FileNames.h"
#include "core/files/Pathnames.h"
#include "host/Log.h"
#include "profile/Options.h"

#include <algorithm>

namespace {

// Far enough for any page, and small enough that no sum of positions overflows.
int onPage(int coordinate)
{
    // For example, 2,000,000 becomes 1,000,000, and -5 stays as it is.
    return std::clamp(coordinate, -1'000'000, 1'000'000);
}

BGUI::ClipRect onPage(int x1, int y1, int x2, int y2)
{
    return {onPage(x1), onPage(y1), onPage(x2), onPage(y2)};
}

}

ComicManager::ComicManager()
{
    tag.setBackOpacityMult(0.9f);
    tag.setVisible(true);
    bindScriptFunctions();
}

void ComicManager::bindScriptFunctions()
{
    using Text = const std::string&;

    // Pictures are loaded in chunks except on an iPad; the next function never uses chunks.
    bindings.add("createComic",
                 [this](Text name) { return createComic(name, !Options::isIPad()); });
    bindings.add("createComicNonChunked", [this](Text name) { return createComic(name, false); });
    bindings.add("setNumScrollPanels", [this](int index, int count) {
        // An index beyond the queue gives null, and the call then does nothing. The other
        // functions that take an index do the same.
        if (Comic* comic = getComicByIndex(index))
            comic->numScrollPanels = count;
    });
    bindings.add("addSnapPoint", [this](int index, int x, int y) {
        if (Comic* comic = getComicByIndex(index))
            comic->snapPoints.push_back({onPage(x), onPage(y)});
    });
    bindings.add("addText",
                 [this](int index, Text text, int x1, int y1, int x2, int y2, bool onlyNonEnglish) {
                     if (Comic* comic = getComicByIndex(index))
                         comic->texts.emplace_back(text, onPage(x1, y1, x2, y2), onlyNonEnglish);
                 });
    bindings.add("addWhiteBlock",
                 [this](int index, int x1, int y1, int x2, int y2, bool onlyNonEnglish) {
                     if (Comic* comic = getComicByIndex(index))
                         comic->whiteBlocks.push_back({onPage(x1, y1, x2, y2), onlyNonEnglish});
                 });
    bindings.add("addMouseOver", [this](int index, Text text, int x1, int y1, int x2, int y2,
                                        int tagX, int tagY) {
        if (Comic* comic = getComicByIndex(index))
            comic->mouseOvers.push_back({text, onPage(x1, y1, x2, y2), onPage(tagX), onPage(tagY)});
    });
}

// A page without its picture still counts, so that the script's indexes stay right.
int ComicManager::createComic(const std::string& pictureName, bool isChunked)
{
    done = false;
    // The page joins the queue before its picture is checked or loaded, so a bad name still uses
    // up an index.
    BGUI::ChunkedImage& picture = comics.emplace_back().picture;
    const std::string& folder = BGUI::Pathnames::instance().getGraphics();
    // The name comes from a script, so one that leads out of the graphics folder is logged and not
    // loaded.
    if (!BGUI::staysInFolder(pictureName))
        host::log(host::LogPriority::error, "comics",
                  "the picture \"" + pictureName + "\" lies outside the graphics folder");
    else if (isChunked)
        picture.loadXML(folder, pictureName);
    else
        picture.loadNonChunked(folder, pictureName);
    // With two pages already queued, the new one gets index 2.
    return static_cast<int>(comics.size()) - 1;
}

Comic* ComicManager::getComicByIndex(int index)
{
    // Negative indexes become 0 before the cast, which would otherwise turn them into huge
    // positions. In an empty queue even 0 gives null.
    const auto position = static_cast<std::size_t>(std::max(index, 0));
    return position < comics.size() ? &comics[position] : nullptr;
}

void ComicManager::nextComic()
{
    // With two pages the first is removed and the second becomes active; with one, only `done`
    // changes.
    if (comics.size() > 1)
        comics.pop_front();
    else
        done = true;
}

void ComicManager::clearComics()
{
    // Unlike `nextComic`, this leaves no page behind, so `draw` then does nothing.
    done = true;
    comics.clear();
}

void ComicManager::draw(int x, int y, double opacity)
{
    if (Comic* comic = getActiveComic())
        comic->draw(x, y, tag, opacity);
}
