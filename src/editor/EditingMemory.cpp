/*
 * Keeps a map from level name to camera position that lasts between runs as an XML file. The
 * constructor fills it through remember(), so stored records pass the same checks as new ones, and
 * the destructor writes the whole map back. The name of the last multi-level goes to a separate
 * file as soon as it is noted.
 */
#include "editor/EditingMemory.h"

#include "core/files/Pathnames.h"
#include "core/files/XmlDocument.h"
#include "core/files/XmlElement.h"
#include "host/Log.h"

using BGUI::XmlElement;

namespace {

std::string memoryPath()
{
    return BGUI::Pathnames::instance().getEditableAssets() + "leveleditingdata.xml";
}

void save(XmlElement& root, const std::string& path)
{
    BGUI::XmlDocument document;
    document.setRoot(root);
    if (!document.saveFile(path))
        host::log(host::LogPriority::warning, "editor", "cannot write " + path);
}

}

EditingMemory::EditingMemory()
{
    BGUI::XmlDocument document;
    // Without a file that loads, the map starts out empty.
    if (!document.loadFile(memoryPath()))
        return;

    XmlElement root = document.getRoot();
    while (const XmlElement record = root.iterateChildren("leveddata")) {
        std::string name;
        BGUI::Vector2d pos;
        record.queryStringAttribute("levelname", name);
        record.queryDoubleAttribute("edcamx", pos.x);
        record.queryDoubleAttribute("edcamy", pos.y);
        remember(name, pos);
    }
}

EditingMemory::~EditingMemory()
{
    XmlElement root("leveleditingdatas");
    for (const auto& [name, pos] : editingData) {
        XmlElement record("leveddata");
        record.setAttribute("levelname", name);
        record.setDoubleAttribute("edcamx", pos.x);
        record.setDoubleAttribute("edcamy", pos.y);
        root.insertEndChild(record);
    }
    save(root, memoryPath());
}

void EditingMemory::remember(const std::string& levelName, const BGUI::Vector2d& cameraPos)
{
    // An empty name or a position without a finite getR() is ignored, and an earlier entry for the
    // level stays as it was.
    if (!levelName.empty() && std::isfinite(cameraPos.getR()))
        editingData[levelName] = cameraPos;
}

std::optional<BGUI::Vector2d> EditingMemory::recall(const std::string& levelName) const
{
    const auto found = editingData.find(levelName);
    return found != editingData.end() ? std::optional(found->second) : std::nullopt;
}

void EditingMemory::writeLastLevel(const std::optional<std::string>& multiLevelName)
{
    XmlElement root("leveleditor");
    // Without a name the file is still written, which clears the one noted before.
    if (multiLevelName)
        root.setAttribute("lastlevel", *multiLevelName);
    save(root, BGUI::Pathnames::instance().getPreferences() + "leveleditor.xml");
}
