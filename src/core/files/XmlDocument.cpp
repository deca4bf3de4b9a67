/*
 * Loads and saves XML through TinyXML. Text from a file or a string goes through makeSafeXmlText()
 * before the parser sees it, and both ways of loading share parse(), which replaces the document
 * and sets loadOkay. A player's file that is damaged, or that the game didn't take over
 * completely, is copied aside before a save can replace it. keepFileUnlessTakenOver() builds on
 * the path and result of a preceding loadFile().
 */
#include "core/files/XmlDocument.h"

#include "core/files/XmlText.h"
#include "host/Files.h"
#include "host/Log.h"

#include <tinyxml.h>

#include <algorithm>
#include <cstdlib>
#include <set>

namespace BGUI {

namespace {

constexpr std::size_t mostBytesFromServers = 512 * 1024;

// The next save replaces a player's file, and somebody may still want to rescue what is in it.
void keepFile(const std::string& path, const std::string& fault)
{
    // Only a file in the writable folder is copied; for others the warning is all that happens.
    const auto copy = path.starts_with(host::files::writableFolder()) ? host::files::keepCopy(path)
                                                                      : std::nullopt;
    host::log(host::LogPriority::warning, "xml",
              fault + ": " + path + (copy ? ", kept as " + *copy : ""));
}

// Makes "0.5" and "0.500000" compare equal.
std::string normalized(const char* value)
{
    char* end = nullptr;
    const double number = std::strtod(value, &end);
    // The whole text has to be a number, so "12px" stays as it is. Six decimals also make
    // 0.1234567 in the file equal to a saved 0.123457.
    return end != value && *end == '\0' ? std::to_string(number) : value;
}

// Adds an entry for the element and for each attribute, and the same for all elements below it.
void listContents(const TiXmlElement* element, std::multiset<std::string>& entries)
{
    if (!element)
        return;

    entries.insert(element->ValueStr());
    // The entry carries the element's name but not its parent: <a x="1"/> gives "a" and "a
    // x=1.000000".
    for (const auto* attribute = element->FirstAttribute(); attribute;
         attribute = attribute->Next())
        entries.insert(element->ValueStr() + " " + attribute->Name() + "=" +
                       normalized(attribute->Value()));
    for (const auto* child = element->FirstChildElement(); child;
         child = child->NextSiblingElement())
        listContents(child, entries);
}

}

XmlDocument::XmlDocument() : document(std::make_unique<TiXmlDocument>()) {}
XmlDocument::~XmlDocument() = default;

bool XmlDocument::parse(const std::string& text)
{
    // This is a setting for all of TinyXML. With condensing on, runs of spaces within a text would
    // shrink to one.
    TiXmlBase::SetCondenseWhiteSpace(false);
    document->Clear();
    document->ClearError();
    document->Parse(makeSafeXmlText(text).c_str(), nullptr, TIXML_ENCODING_LEGACY);
    loadOkay = !document->Error();
    return loadOkay;
}

bool XmlDocument::loadFile(const std::string& path)
{
    loadedPath = path;
    const std::optional<std::string> text = host::files::tryRead(path);
    // An unreadable file is parsed as empty text, which is an error too, so the document never
    // keeps its previous content.
    if (parse(text.value_or("")))
        return true;

    if (text && !text->empty())
        keepFile(path, "damaged");
    else if (!text && host::files::exists(path))
        keepFile(path, "can't be read");
    else
        host::log(host::LogPriority::info, "xml", "missing or empty: " + path);
    return false;
}

void XmlDocument::keepFileUnlessTakenOver(const XmlElement& taken) const
{
    if (!loadOkay)
        return; // loadFile has kept it

    std::multiset<std::string> inFile, inTaken;
    for (const auto* root = document->RootElement(); root; root = root->NextSiblingElement())
        listContents(root, inFile);
    listContents(taken.element, inTaken);

    // Duplicates count: two equal elements in the file need two in the save. Additional entries in
    // the save do no harm.
    if (!std::ranges::includes(inTaken, inFile))
        keepFile(loadedPath, "not fully understood");
}

bool XmlDocument::loadString(const std::string& text)
{
    // Text above the limit is replaced by an empty one, which fails to parse and also clears the
    // old document.
    return parse(text.size() <= mostBytesFromServers ? text : std::string());
}

XmlElement XmlDocument::getRoot() const
{
    return XmlElement(document->RootElement());
}

XmlElement XmlDocument::getRoot(const std::string& name) const
{
    return XmlElement(document->FirstChildElement(name));
}

void XmlDocument::setRoot(XmlElement& root)
{
    // This comes before Clear() because the root may be an element of this same document, which
    // Clear() deletes. release() then returns a copy that outlives it.
    TiXmlElement* element = root.element ? root.release() : nullptr;
    document->Clear();
    if (element)
        document->LinkEndChild(element);
}

bool XmlDocument::saveFile(const std::string& path) const
{
    TiXmlPrinter printer;
    document->Accept(&printer);
    return host::files::writeAtomic(path, printer.Str());
}

}
