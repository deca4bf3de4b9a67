/*
 * Wraps one TinyXML element so that callers can walk, query and fill it without testing for null
 * at each step. A handle either owns its element or points into a tree, which then has to outlive
 * the handle. The queries look up the text with findAttribute() and write to the caller's variable
 * only when they have a usable value, so defaults survive. The setters turn their value into text
 * and end in the string version of setAttribute().
 */
#include "core/files/XmlElement.h"

#include "core/text/Text.h"

#include <tinyxml.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <limits>
#include <utility>

namespace BGUI {

XmlElement::XmlElement() = default;
// Defined here because deleting the owned element needs the complete TiXmlElement, which the
// header only declares.
XmlElement::~XmlElement() = default;

// The order of the members matters: owned is declared first, so it is set when element takes its
// pointer.
XmlElement::XmlElement(const std::string& name)
    : owned(std::make_unique<TiXmlElement>(name)),
      element(owned.get())
{}

XmlElement::XmlElement(TiXmlElement* element) : element(element) {}

XmlElement::XmlElement(XmlElement&& other) noexcept
    : owned(std::move(other.owned)),
      element(std::exchange(other.element, nullptr)),
      child(std::exchange(other.child, nullptr))
{}

XmlElement& XmlElement::operator=(XmlElement&& other) noexcept
{
    // An element that this handle still owned is deleted here.
    owned = std::move(other.owned);
    element = std::exchange(other.element, nullptr);
    child = std::exchange(other.child, nullptr);
    return *this;
}

std::string XmlElement::getName() const
{
    return element ? element->ValueStr() : std::string();
}

XmlElement XmlElement::iterateChildren()
{
    // A null child means that the walk hasn't begun, and the step past the last child gives null
    // again. After leaving a loop early, child is still set, so a full walk needs
    // resetIterateChildren() first.
    if (element)
        child = child ? child->NextSiblingElement() : element->FirstChildElement();
    return XmlElement(child);
}

XmlElement XmlElement::iterateChildren(const std::string& name)
{
    // The position is shared with the walk over all children, so a change from one to the other
    // goes on from the same child.
    if (element)
        child = child ? child->NextSiblingElement(name) : element->FirstChildElement(name);
    return XmlElement(child);
}

const std::string* XmlElement::findAttribute(const std::string& name) const
{
    return element ? element->Attribute(name) : nullptr;
}

int XmlElement::queryIntAttribute(const std::string& name, int& value) const
{
    const std::string* text = findAttribute(name);
    if (!text)
        return 1;

    char* end = nullptr;
    // Reading stops at the first character that doesn't fit: "12px" gives 12 and "7.9" gives 7.
    const long number = std::strtol(text->c_str(), &end, 10);
    if (end == text->c_str())
        return 1;

    // A long can exceed an int, so "3000000000" becomes 2147483647 instead of wrapping to a
    // negative number.
    value = static_cast<int>(
        std::clamp<long>(number, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
    return 0;
}

int XmlElement::queryDoubleAttribute(const std::string& name, double& value) const
{
    const std::string* text = findAttribute(name);
    if (!text)
        return 1;

    char* end = nullptr;
    const double number = std::strtod(text->c_str(), &end);
    // strtod() also accepts "nan" and "inf" and turns "1e999" into infinity. None of them may
    // reach the game's arithmetic.
    if (end == text->c_str() || !std::isfinite(number))
        return 1;

    value = number;
    return 0;
}

int XmlElement::queryFloatAttribute(const std::string& name, float& value) const
{
    double number = 0;
    if (queryDoubleAttribute(name, number) != 0)
        return 1;

    // Converting a double beyond the range of float is undefined, so 1e300 becomes the largest
    // float.
    constexpr double most = std::numeric_limits<float>::max();
    value = static_cast<float>(std::clamp(number, -most, most));
    return 0;
}

int XmlElement::queryBoolAttribute(const std::string& name, bool& value) const
{
    const std::string* text = findAttribute(name);
    if (!text)
        return 1;
    if (*text == "true" || *text == "false")
        value = *text == "true";
    return 0;
}

int XmlElement::queryStringAttribute(const std::string& name, std::string& value) const
{
    const std::string* text = findAttribute(name);
    if (!text)
        return 1;
    value = *text;
    return 0;
}

void XmlElement::setAttribute(const std::string& name, int value)
{
    setAttribute(name, intToString(value));
}

void XmlElement::setAttribute(const std::string& name, const std::string& value)
{
    if (element)
        element->SetAttribute(name, value);
}

void XmlElement::setDoubleAttribute(const std::string& name, double value)
{
    setAttribute(name, doubleToString(value));
}

void XmlElement::setFloatAttribute(const std::string& name, float value)
{
    setDoubleAttribute(name, value);
}

void XmlElement::setBoolAttribute(const std::string& name, bool value)
{
    setAttribute(name, boolToString(value));
}

void XmlElement::removeAttribute(const std::string& name)
{
    if (element)
        element->RemoveAttribute(name);
}

std::string XmlElement::getContent() const
{
    // GetText() is null unless the first child is text, and a std::string can't be made from null.
    const char* text = element ? element->GetText() : nullptr;
    return text ? text : "";
}

void XmlElement::setContent(const std::string& text)
{
    // Appends a text node, which the element then owns. Text already there stays.
    if (element)
        element->LinkEndChild(new TiXmlText(text));
}

void XmlElement::insertEndChild(XmlElement& newChild)
{
    // release() needs a valid handle. If this one is invalid, newChild keeps its element.
    if (element && newChild.element)
        element->LinkEndChild(newChild.release());
}

void XmlElement::clear()
{
    if (!element)
        return;
    // Clear() deletes the children only, so the attributes are removed one at a time, each time
    // the first that is left.
    element->Clear();
    while (const TiXmlAttribute* attribute = element->FirstAttribute())
        element->RemoveAttribute(attribute->NameTStr());
    // It would otherwise point to a deleted element.
    child = nullptr;
}

// An element that is already part of a tree stays there; the caller gets a copy.
TiXmlElement* XmlElement::release()
{
    // The handle must be valid, which both callers check. Clone() copies everything below the
    // element too, so later changes to the original don't reach the copy.
    TiXmlElement* released = owned ? owned.release() : element->Clone()->ToElement();
    element = nullptr;
    child = nullptr;
    return released;
}

}
