#pragma once

#include "screens/story/Comic.h"
#include "screens/story/MouseOverTag.h"
#include "scripting/ScriptBindings.h"

#include <deque>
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

private:
    int createComic(const std::string& pictureName, bool isChunked); // returns its index
    void bindScriptFunctions();

    std::deque<Comic> comics; // the active one first
    bool done = true;
    MouseOverTag tag;
    ScriptBindings bindings;
};
