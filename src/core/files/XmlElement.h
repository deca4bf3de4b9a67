#pragma once

#include <concepts>
#include <memory>
#include <string>

class TiXmlElement;

namespace BGUI {

// A handle on one element of a document, with the position of its own walk over the children:
//
//     while (XmlElement level = root.iterateChildren("level"))
//
// Calls on an invalid handle do nothing. An element made by name belongs to its handle until it is
// inserted; the handle is invalid afterwards, so attributes and children come first.
class XmlElement {
public:
    XmlElement();
    explicit XmlElement(const std::string& name);
    explicit XmlElement(TiXmlElement* element); // owned by its document
    XmlElement(XmlElement&& other) noexcept;
    XmlElement& operator=(XmlElement&& other) noexcept;
    ~XmlElement();

    bool isValid() const { return element != nullptr; }
    explicit operator bool() const { return isValid(); }
    std::string getName() const;

    // The next child element, or an invalid handle after the last; the walk then starts again.
    XmlElement iterateChildren();
    XmlElement iterateChildren(const std::string& name);
    void resetIterateChildren() { child = nullptr; }

    // These return 0 on success. If the attribute is missing or not a number, they return non-zero
    // and leave the value unchanged. For a boolean, any text but "true" and "false" leaves the
    // value unchanged and returns 0.
    int queryIntAttribute(const std::string& name, int& value) const;
    int queryDoubleAttribute(const std::string& name, double& value) const;
    int queryFloatAttribute(const std::string& name, float& value) const;
    int queryBoolAttribute(const std::string& name, bool& value) const;
    int queryStringAttribute(const std::string& name, std::string& value) const;

    void setAttribute(const std::string& name, int value);
    void setAttribute(const std::string& name, const std::string& value);
    void setDoubleAttribute(const std::string& name, double value); // six digits after the point
    void setFloatAttribute(const std::string& name, float value);
    void setBoolAttribute(const std::string& name, bool value);
    void removeAttribute(const std::string& name);

    // Deleted, because other types would silently be converted to int.
    template <class Value>
        requires std::same_as<Value, bool> || std::floating_point<Value>
    void setAttribute(const std::string& name, Value value) = delete;

    std::string getContent() const; // the text that the element begins with
    void setContent(const std::string& text);

    void insertEndChild(XmlElement& newChild);
    void insertEndChild(XmlElement&& newChild) { insertEndChild(newChild); }
    void clear(); // children and attributes

private:
    friend class XmlDocument;

    const std::string* findAttribute(const std::string& name) const;
    TiXmlElement* release(); // hands ownership to the tree that inserts the element

    std::unique_ptr<TiXmlElement> owned; // set from creation until the element is inserted
    TiXmlElement* element = nullptr;
    TiXmlElement* child = nullptr; // last given by iterateChildren
};

}
