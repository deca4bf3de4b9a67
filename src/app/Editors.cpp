/*
 * Makes an editor screen when it is asked for by name, and keeps it until the end. makeEditor
 * looks up the maker for the name, stores the new screen in the list of made editors and gives the
 * window manager a plain pointer to it. The close guard asks the visible editors in the same list.
 */
#include "app/Editors.h"

#include "editor/LevelEditor.h"
#include "gui/Manager.h"
#include "gui/ScreenNames.h"
#include "host/Engine.h"
#include "tools/animation/AnimationEditor.h"
#include "tools/definitions/ElementEntityDefEditor.h"
#include "tools/skeleton/SkeletonEditor.h"

#include <map>

namespace {

template <class Editor>
std::unique_ptr<EditorScreen> make()
{
    return std::make_unique<Editor>();
}

// The main menu shows a developer button for each of these.
const std::map<std::string, std::unique_ptr<EditorScreen> (*)()> makers = {
    {ScreenName::levelEditor, make<LevelEditor>},
    {ScreenName::animationEditor, make<AnimationEditor>},
    {ScreenName::skeletonEditor, make<SkeletonEditor>},
    {ScreenName::elementEntityDefEditor, make<ElementEntityDefEditor>},
};

}

Editors::Editors()
{
    editorMaker = this;
    if (host::Engine* engine = host::Engine::current())
        engine->setCloseGuard([this] { return holdBackClose(); });
}

Editors::~Editors()
{
    // Both the global pointer and the guard lead to this object, so they are cleared before its
    // editors are deleted.
    editorMaker = nullptr;
    if (host::Engine* engine = host::Engine::current())
        engine->setCloseGuard({});
}

bool Editors::hasEditor(const std::string& screenName) const
{
    return makers.contains(screenName);
}

void Editors::makeEditor(const std::string& screenName)
{
    BGUI::Manager& manager = BGUI::Manager::instance();
    // An unknown name does nothing, and an editor that the manager already has is not made twice.
    if (!hasEditor(screenName) || manager.getChild(screenName))
        return;
    made.push_back(makers.at(screenName)());
    manager.addWindow(made.back().get());
}

bool Editors::holdBackClose()
{
    return std::ranges::any_of(
        made, [](const auto& editor) { return editor->isVisible() && editor->holdBackClose(); });
}
