#pragma once

#include "core/math/Colour.h"
#include "screens/story/Comic.h"
#include "screens/story/MouseOverTag.h"
#include "scripting/ScriptBindings.h"

#include <deque>
#include <optional>
#include <string>

// The comic pages that wait to be read. A level's comic function builds them through the script
// functions that this class binds, and the comic window shows them one after the other.
class ComicManager {
public:
    ComicManager();

    // True from the creation of a comic until the reader has passed the last one.
    bool showingComic() const { return !done; }
    void nextComic(); // the last one stays, to be drawn while the window fades out
    void clearComics();

    // Counted from the active comic, which a negative index means too. Null beyond the queue.
    Comic* getComicByIndex(int index);
    Comic* getActiveComic() { return getComicByIndex(0); }

    void draw(int x, int y, double opacity);

    // The colours from which and to which a comic asks to be faded. The comic window uses black.
    static constexpr double fadeTime = 0.5; // seconds, either way
    const std::optional<BGUI::Colour>& getFadeFrom() const { return fadeFrom; }
    const std::optional<BGUI::Colour>& getFadeTo() const { return fadeTo; }

    // Script functions that have no global name; ScriptBindings::add gives them one.
    bool luaIsComicShowing() const { return !comics.empty(); }
    void luaSetComicFadeFrom(float r, float g, float b) { fadeFrom = BGUI::Colour(r, g, b, 1); }
    void luaSetComicFadeTo(float r, float g, float b) { fadeTo = BGUI::Colour(r, g, b, 1); }

private:
    int createComic(const std::string& pictureName, bool isChunked); // returns its index
    void bindScriptFunctions();

    std::deque<Comic> comics; // the active one first
    bool done = true;
    std::optional<BGUI::Colour> fadeFrom;
    std::optional<BGUI::Colour> fadeTo;
    MouseOverTag tag;
    ScriptBindings bindings;
};
