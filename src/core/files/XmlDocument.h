#pragma once

#include "core/files/XmlElement.h"

#include <memory>
#include <string>

class TiXmlDocument;

namespace BGUI {

// One XML file in memory: the one way in which the game reads and writes XML.
//
// A reader takes the root, asks whether it is valid and lets the attributes replace its defaults.
// A writer makes the root by name, fills it, sets it and looks at the answer of saveFile().
class XmlDocument {
public:
    XmlDocument();
    ~XmlDocument();
    XmlDocument(const XmlDocument&) = delete;
    XmlDocument& operator=(const XmlDocument&) = delete;

    // False for a missing, empty or damaged file. What could be read of a damaged one is there, and
    // one of the player's own is kept beside it with ".bad" behind its name.
    bool loadFile(const std::string& path);
    bool loadString(const std::string& text); // at most 4 MB: replies of servers come this way
    bool isLoadOkay() const { return loadOkay; }

    XmlElement getRoot() const; // invalid when there is none
    XmlElement getRoot(const std::string& name) const;
    void setRoot(XmlElement& root); // the document's only element
    void setRoot(XmlElement&& root) { setRoot(root); }

    // True when the whole file is on disk; otherwise the old one is still there.
    [[nodiscard]] bool saveFile(const std::string& path) const;

private:
    bool parse(const std::string& text);

    std::unique_ptr<TiXmlDocument> document;
    bool loadOkay = false;
};

}
