#pragma once

#include "core/files/BinaryFile.h"
#include "core/files/XmlDocument.h"
#include "core/files/XmlElement.h"
#include "editor/LevelEditor.h"
#include "editor/LevelFiles.h"
#include "editor/commands/CommandSelectElements.h"
#include "editor/commands/ElementCommands.h"
#include "editor/dialogs/ConfirmWindow.h"
#include "support/EditorDriver.h"
#include "support/ExpectNear.h"
#include "support/RunLua.h"
#include "world/LevelRecords.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <source_location>
#include <sstream>

// The level editor on a new level with one layer. The middle of the screen, (512, 384), is the origin.
class EditorTest : public testing::Test, public support::EditorDriver {
protected:
    static constexpr char fish[] = "clownfish_base";

    EditorTest()
    {
        writeLevel("sink1part1", 1);
        openEditor(ScreenName::levelEditor);
        menu("File", "New Level");
        menu("Layers", "Add Layer");
    }

    LevelEditor& editor() { return screen<LevelEditor>(ScreenName::levelEditor); }
    CommandHistory& history() { return editor().getCommandHistory(); }
    const Selection& selection() { return editor().getSelection(); }

    template <class Kind>
    Kind& selected(int index = 0)
    {
        return dynamic_cast<Kind&>(*selection().at(index).element);
    }

    void menu(const std::string& title, const std::string& entry)
    {
        hit(title);
        hit(title + " menu", entry);
    }

    void tool(const std::string& name) { hit("tools", name); }

    void paint(const std::string& mode, int x, int y)
    {
        tool("Paint");
        hit("paintmodes", mode);
        if (mode == "Entity")
            pickRow("entities", fish);
        else if (mode == "Decoration")
            pickRow("Cells", "starfull");
        click(x, y);
    }

    // Puts an element into the level without the pointer, and selects it.
    void create(const std::shared_ptr<Element>& element, int layer = 0)
    {
        history().run<CommandCreateElements>(editor(), Selection{{element, layer}});
    }

    // Creates a fish without the pointer, and selects it.
    ElementEntity::Pointer addFish(const BGUI::Vector2d& pos, double area = 900, int layer = 0)
    {
        const auto entity = support::TestLevel::makeEntity(fish, area);
        entity->setPos(pos);
        entity->calcOtherVars();
        create(entity, layer);
        return entity;
    }

    void select(const Selection& elements)
    {
        history().run<CommandSelectElements>(editor(), elements);
    }

    // Opens a new MultiLevel with that many sub-levels of open water.
    void openPond(int subLevels)
    {
        writeLevel("pond", subLevels);
        editor().loadMultiLevel("pond");
    }

    void openProperties()
    {
        tool("Select");
        control('I');
    }

    void saveAs(const std::string& name)
    {
        menu("File", editor().getMultiLevel() ? "Save MultiLevel As..." : "Save Level As...");
        fill("Filename", name);
        hit("Save");
    }

    void addSubLevel(const std::string& name) // in the open dialog
    {
        hit("multilevellevels", "Add");
        fill("Filename", name);
        hit("addlevel", "Add");
    }

    std::string message()
    {
        const auto* window = dynamic_cast<ConfirmWindow*>(findShown("confirmwindow"));
        return window ? window->getLabelText() : "";
    }

    support::Pixel colourAt(int x, int y) { return draw().pixel(x, y); }

    // Whether nothing but the background shows within a pixel of this place.
    bool isEmpty(int x, int y)
    {
        const support::Pixel background = colourAt(700, 600); // where the tests put nothing
        const auto pixels = pixelsIn({x - 1, y - 1, x + 2, y + 2});
        return std::ranges::count(pixels, background) == std::ssize(pixels);
    }

    static void expectAt(const BGUI::Vector2d& point, double x, double y,
                         std::source_location caller = std::source_location::current())
    {
        support::expectNear(point, {x, y}, 1e-6, caller);
    }

    int countElements() { return editor().getElementEngine()->getNumElements(); }

    // They are only links in this copy of the data, and would slow down what reads all levels.
    static void removeShippedLevels()
    {
        std::filesystem::remove_all(host::files::assetRoot() + levelFiles::levelFolder());
    }

    static std::string levelFile(const std::string& file)
    {
        return host::files::read(levelFiles::levelFolder() + file);
    }

    static ElementEngine::Elements inDrawOrder(const Layer& layer)
    {
        ElementEngine::Elements elements;
        layer.getAllElements(elements);
        std::ranges::stable_sort(elements, ElementVisualCmp);
        return elements;
    }

    // Describes all that a level's files hold, whatever the order of its elements in memory. It
    // takes both forms of each element: only the binary one has the water's settings and the
    // scriptable names, and only the XML form names the cells and covers player starts. Decorations
    // are many, and their XML form has all.
    static std::vector<std::string> contentOf(const Level& level)
    {
        std::vector<std::string> content;
        const std::string path = BGUI::Pathnames::instance().getPreferences() + "content";
        const auto addFile = [&](bool isWritten) {
            EXPECT_TRUE(isWritten);
            content.push_back(host::files::read(path));
        };

        // The level's own file lists the player starts in their order in memory.
        addFile(level.writeNewXML(path));
        std::istringstream lines(std::exchange(content.back(), ""));
        for (std::string line; std::getline(lines, line);)
            if (line.find("<goostart") == std::string::npos)
                content.back() += line;

        const ElementEngine& engine = *level.getElementEngine();
        for (int i = 0; i < engine.getNumLayers(); ++i) {
            BGUI::XmlElement root("layer");
            BGUI::BinaryFile binary;
            LevelRecords records;
            EXPECT_TRUE(binary.openWriteFile(path));
            for (const auto& element : inDrawOrder(*engine.getLayer(i))) {
                BGUI::XmlElement child("element");
                element->writeXML(child);
                root.insertEndChild(child);
                if (element->getElementType() != ElementType::decoration)
                    element->writeBinary(binary, records);
            }
            addFile(binary.close());

            BGUI::XmlDocument document;
            document.setRoot(root);
            addFile(document.saveFile(path));
        }
        return content;
    }
};
