/*
 * Collects the position, angle and colour of text blocks from an XML file.
 */
#include "graphics/text/TextOverlay.h"

#include "core/files/Pathnames.h"
#include "core/files/XmlDocument.h"

namespace BGUI {

// A file that can't be loaded adds nothing and leaves the earlier blocks in place.
void TextOverlay::readXML(const std::string& filename)
{
    XmlDocument document;
    if (!document.loadFile(Pathnames::instance().getGraphics() + filename))
        return;

    XmlElement root = document.getRoot();
    // The same call yields the next element each time, until an empty one ends the loop.
    while (XmlElement element = root.iterateChildren("block")) {
        // A new block for each element, so no value carries over from the one before.
        TextOverlayBlock block;
        element.queryIntAttribute("x1", block.x1);
        element.queryIntAttribute("y1", block.y1);
        element.queryIntAttribute("x2", block.x2);
        element.queryIntAttribute("y2", block.y2);
        element.queryDoubleAttribute("angle", block.angle);
        element.queryDoubleAttribute("r", block.red);
        element.queryDoubleAttribute("g", block.green);
        element.queryDoubleAttribute("b", block.blue);
        element.queryDoubleAttribute("a", block.alpha);
        blocks.push_back(block);
    }
}

}
