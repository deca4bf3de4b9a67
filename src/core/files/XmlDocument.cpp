#include "core/files/XmlDocument.h"

#include "core/files/XmlText.h"
#include "host/Files.h"
#include "host/Log.h"

#include <tinyxml.h>

namespace BGUI {

namespace {

constexpr std::size_t mostBytesFromServers = 4 << 20;

// The next save replaces the damaged file, and somebody may still want to rescue what is in it.
void keepDamagedFile(const std::string& path, const std::string& text)
{
    const bool isPlayers = path.starts_with(host::files::writableFolder());
    const bool isKept = isPlayers && host::files::writeAtomic(path + ".bad", text);
    host::log(host::LogPriority::warning, "xml",
              "damaged: " + path + (isKept ? ", kept with .bad behind its name" : ""));
}

}

XmlDocument::XmlDocument() : document(std::make_unique<TiXmlDocument>()) {}
XmlDocument::~XmlDocument() = default;

bool XmlDocument::parse(const std::string& text)
{
    TiXmlBase::SetCondenseWhiteSpace(false);
    document->Clear();
    document->ClearError();
    document->Parse(makeSafeXmlText(text).c_str(), nullptr, TIXML_ENCODING_LEGACY);
    loadOkay = !document->Error();
    return loadOkay;
}

bool XmlDocument::loadFile(const std::string& path)
{
    const std::string text = host::files::read(path);
    if (!parse(text)) {
        if (text.empty())
            host::log(host::LogPriority::info, "xml", "missing or empty: " + path);
        else
            keepDamagedFile(path, text);
    }
    return loadOkay;
}

bool XmlDocument::loadString(const std::string& text)
{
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
