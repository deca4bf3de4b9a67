#pragma once

#include "core/files/Pathnames.h"
#include "gui/widgets/MenuBar.h"
#include "gui/widgets/Slider.h"
#include "host/Files.h"
#include "play/GameWindow.h"
#include "support/EditorDriver.h"

#include <set>
#include <sstream>

// The whole game, with the moves that the tests of the asset editors share.
class ToolsDriver : public support::EditorDriver {
public:
    void menu(const std::string& title, const std::string& entry)
    {
        for (const BGUI::Window* button : shown<BGUI::MenuBar>().getChildren())
            if (static_cast<const BGUI::MenuButton*>(button)->getText() == title)
                tap(*button);
        step(2);
        hit(title + " menu", entry);
    }

    // Returns the smallest area around all in the free middle of an editor that looks like this.
    BGUI::ClipRect areaInView(const std::function<bool(const support::Pixel&)>& isPart)
    {
        draw();
        return areaWhere([&](int x, int y) {
            return x >= 285 && x < 739 && y > 80 && y < 590 && isPart(headless.pixel(x, y));
        });
    }

    // Whether the editor refuses to leave until the open dialog is answered.
    bool insistsOnDialog()
    {
        menu("File", "Exit");
        const bool insists = findShown("confirmwindow");
        hit("Ok");
        return insists;
    }

    void exitEditor()
    {
        menu("File", "Exit");
        settle();
    }

    void slide(const std::string& name, double value)
    {
        shown<BGUI::Slider>(name).setSliderValue(value);
        step(2);
    }

    std::vector<std::string> rows(const std::string& listName)
    {
        const auto& list = shown<BGUI::ListBox>(listName);
        std::vector<std::string> texts;
        for (int row = 0; row < list.getNumItems(); ++row)
            texts.push_back(list.getString(row));
        return texts;
    }

    void enter(const std::string& field, const std::string& text)
    {
        fill(field, text);
        key(Key::enter);
        step(2);
    }

    void chooseSkeleton(const std::string& name) { enter("skeletonselector", name); }

    void pickBone(const std::string& name) // whatever its indentation
    {
        for (const std::string& row : rows("bones"))
            if (row.substr(row.find_first_not_of(' ')) == name)
                pickRow("bones", row);
    }

    // Loads a level in which the player is a shark, and returns the play window.
    GameWindow& loadSharkLevel()
    {
        writeLevel("pond", 1);
        auto& window = screen<GameWindow>(ScreenName::gameWindow);
        if (!window.loadLevel("pond", 1, false))
            throw std::runtime_error("the level does not load");
        return window;
    }

    static std::string assetPath(const std::string& file)
    {
        return BGUI::Pathnames::instance().getEditableAssets() + file;
    }
    static std::string asset(const std::string& file) { return host::files::read(assetPath(file)); }
};

// Returns the lines of one XML text that another lacks. The other may have them in any order, and with
// further attributes at their end.
inline std::vector<std::string> lostLines(const std::string& before, const std::string& after)
{
    std::set<std::string> kept;
    std::istringstream oldLines(before), newLines(after);
    for (std::string line; std::getline(newLines, line);)
        kept.insert(line);

    std::vector<std::string> lost;
    for (std::string line; std::getline(oldLines, line);) {
        const std::string start = line.substr(0, line.rfind('>'));
        const auto found = kept.lower_bound(start);
        if (found == kept.end() || !found->starts_with(start))
            lost.push_back(line);
    }
    return lost;
}
