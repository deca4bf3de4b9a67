#pragma once

#include "core/files/XmlElement.h"

#include <memory>
#include <string>

class TiXmlDocument;

namespace BGUI {

// One XML file in memory. All of the game's XML is read and written through this class.
//
// To read, take the root, check that it is valid and let its attributes replace your defaults. To
// write, create the root by name, fill it, set it and check the result of saveFile().
class XmlDocument {
public:
    XmlDocument();
    ~XmlDocument();
    XmlDocument(const XmlDocument&) = delete;
    XmlDocument& operator=(const XmlDocument&) = delete;

    // Returns false for a missing, unreadable, empty or damaged file. What could be parsed of a
    // damaged one is available. An unreadable or damaged file of the player's is kept as a ".bad" file.
    bool loadFile(const std::string& path);
    bool loadString(const std::string& text); // for server replies; refuses more than 512 KB
    bool isLoadOkay() const { return loadOkay; }

    // For the player's files, which the next save replaces. `taken` is what that save would write;
    // if it lacks any element or value of the loaded file, the file is kept as a ".bad" file.
    void keepFileUnlessTakenOver(const XmlElement& taken) const;

    XmlElement getRoot() const; // invalid when there is none
    XmlElement getRoot(const std::string& name) const;
    void setRoot(XmlElement& root); // the document's only element
    void setRoot(XmlElement&& root) { setRoot(root); }

    // Returns true if the whole file is on disk. On failure the old file is unchanged.
    [[nodiscard]] bool saveFile(const std::string& path) const;

private:
    bool parse(const std::string& text);

    std::unique_ptr<TiXmlDocument> document;
    std::string loadedPath;
    bool loadOkay = false;
};

}
