/*
 * Supplies the measurements that follow from an element's box or its sides, the XML form of the
 * draw priority, and the move to another quadtree node.
 */
#include "world/elements/Element.h"

#include "core/files/XmlElement.h"
#include "world/Quadtree.h"

#include <algorithm>
#include <cmath>

bool Element::validPos(const BGUI::Vector2d& pos) const
{
    return Quadtree::world.holds(pos);
}

double Element::getExtentBigDim() const
{
    return std::max(getExtentX2() - getExtentX1(), getExtentY2() - getExtentY1());
}

double Element::getDiameter() const
{
    return std::hypot(getWidth(), getHeight());
}

double Element::getBiggerDim() const
{
    return std::max(getWidth(), getHeight());
}

// Re-files an element that has moved or grown, so that searches find it.
void Element::putInRightQuad()
{
    Quadtree* node = getQuadtree();
    // Elements that don't keep their node return null here and stay where they are filed.
    if (!node || node->elementContained(*this))
        return;

    Quadtree* root = node->getRoot();
    // The node may hold the last reference, so this one keeps the element alive until the root has
    // filed it again.
    const std::shared_ptr<Element> self = node->removeElementInThis(this);
    if (self)
        root->addElement(self);
}

void Element::readXML(BGUI::XmlElement& element)
{
    element.queryIntAttribute("priority", drawPriority);
}

void Element::writeXML(BGUI::XmlElement& element) const
{
    element.setAttribute("priority", drawPriority);
}
