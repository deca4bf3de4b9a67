/*
 * Runs a text console over the game that executes typed lines as Lua. Characters and keys edit
 * currentLine, Enter sends it through processCurrentLine, and output and errors are added to
 * oldLines, which draw shows above the input. The first character of currentLine is the prompt
 * ">", so the command starts at index 1 and the cursor must not go below 1. Reloads and loads
 * requested by a command are only noted, and update carries them out. A new Lua state needs
 * registerScriptFunctions again, which also forgets the old thread.
 */
#include "scripting/ConsolePrompt.h"

#include "core/files/FileNames.h"
#include "core/text/StringTable.h"
#include "core/time/Timer.h"
#include "graphics/Shapes.h"
#include "graphics/text/Fonts.h"
#include "gui/Manager.h"
#include "gui/input/Input.h"
#include "platform/KInput.h"
#include "profile/Options.h"
#include "profile/Profiles.h"
#include "scripting/ScriptManager.h"

#include <algorithm>
#include <utility>

namespace BGUI {

namespace {

constexpr int height = 250; // pixels
constexpr int lineHeight = 15;
// 250 / 15 gives 16 whole rows, which leaves 15 for old lines.
constexpr std::size_t mostOldLines = height / lineHeight - 1; // the last row is the input line

}

ConsolePrompt::ConsolePrompt(Manager& manager)
{
    addButton(*manager.getRoot(), upButton, "Up", 0, 0);
    addButton(*manager.getRoot(), downButton, "Down", 0, 80);
    addButton(*manager.getRoot(), closeButton, "Close", 150, 0);
    // Other code reaches the console through this pointer, which the destructor clears so that it
    // doesn't dangle.
    gameServices.console = this;
}

ConsolePrompt::~ConsolePrompt()
{
    gameServices.console = nullptr;
}

void ConsolePrompt::addButton(Window& root, TextButton& button, const char* caption, int fromRight,
                              int top)
{
    button.setText(caption);
    button.setAlign(Window::alignRight, Window::alignTop);
    button.setPixSize(100, 30);
    button.setPixAlPos(fromRight, top);
    button.setAlwaysOnTop(true);
    button.setVisible(false);
    button.setListener(this);
    root.addWindow(&button);
}

void ConsolePrompt::registerScriptFunctions(lua_State* state)
{
    // A thread of the former state can't be used with the new one. processCommand fetches another
    // when it needs it.
    thread = nullptr;
    bindings.emplace(state);
    bindings->add("cout", *this, &ConsolePrompt::luaCout);
    // Only sets a flag, because the command that asks is still running inside Lua at this point.
    bindings->add("reload", [this] { isReloadPending = true; });
    bindings->add("load", *this, &ConsolePrompt::luaLoad);
}

void ConsolePrompt::setConsolePromptOpen(bool on)
{
    open = on;
    for (TextButton* button : {&upButton, &downButton, &closeButton})
        button->setVisible(on);
}

void ConsolePrompt::messageCallback(DEvent& event)
{
    if (event.type == DEvent::characterTyped)
        characterTyped(event.character);
    else if (event.type == DEvent::keyPressed)
        keyPressed(event.key);
}

// The Close button is for platforms whose on-screen keyboard has no backquote. It does nothing here.
void ConsolePrompt::buttonReleased(Button* button)
{
    if (button == &upButton)
        upOneCommand();
    else if (button == &downButton)
        downOneCommand();
}

void ConsolePrompt::characterTyped(char character)
{
    // With ">ab" and the cursor at 2, typing x gives ">axb" and moves the cursor to 3. Backspace
    // needs a cursor above 1, or it would erase the prompt.
    if (Input::isPrintableChar(character) && character != '`')
        currentLine.insert(cursor++, 1, character);
    else if (character == '\b' && cursor > 1)
        currentLine.erase(--cursor, 1);
}

void ConsolePrompt::keyPressed(int key)
{
    if (key == keyEnter)
        processCurrentLine();
    else if (key == keyUp)
        upOneCommand();
    else if (key == keyDown)
        downOneCommand();
    else if (key == keyLeft && cursor > 1)
        --cursor;
    else if (key == keyRight && cursor < currentLine.size())
        ++cursor;
}

void ConsolePrompt::showCommand(const std::string& command)
{
    currentLine = ">" + command;
    cursor = currentLine.size();
}

// Leaves the cursor before the last character, such as the closing bracket of a call.
void ConsolePrompt::setCurrentLine(const std::string& text)
{
    showCommand(text);
    // The text "f()" makes a line of four characters, and a cursor of 3 stands before the closing
    // bracket. Empty text gives 1, just behind the prompt.
    cursor = std::max<std::size_t>(text.size(), 1);
}

void ConsolePrompt::processCurrentLine()
{
    // The command is copied without its prompt before the line is cleared. The echo is added
    // before the command runs, so that its output appears below it.
    const std::string command = currentLine.substr(1);
    addOldLine(currentLine);
    clearCurrentLine();
    processCommand(command);
}

void ConsolePrompt::processCommand(const std::string& command)
{
    // Kept even if it fails, so that it can be called up and corrected. An index one past the end
    // means that no old command is selected.
    history.push_back(command);
    historyIndex = history.size();

    // Fetched at the first command and then reused until a new state is registered.
    if (!thread)
        thread = ScriptManager::instance().getScriptThread();
    // The mode "t" accepts source text only, not precompiled chunks. A line that doesn't compile
    // is not run, and either failure leaves its message on the thread for takeError.
    if (luaL_loadbufferx(thread, command.data(), command.size(), command.c_str(), "t") != LUA_OK ||
        ScriptManager::runFunction(thread, 0, 0) != LUA_OK)
        addOldLines("Lua Error: " + ScriptManager::takeError(thread));
}

void ConsolePrompt::upOneCommand()
{
    if (historyIndex > 0)
        --historyIndex;
    // False only while the history is empty, and then the typed line is kept.
    if (historyIndex < history.size())
        showCommand(history[historyIndex]);
    cursor = currentLine.size();
}

void ConsolePrompt::downOneCommand()
{
    // With three commands the index stops at 3, one past the newest, which shows an empty line.
    historyIndex = std::min(historyIndex + 1, history.size());
    showCommand(historyIndex < history.size() ? history[historyIndex] : "");
}

void ConsolePrompt::addOldLine(const std::string& line)
{
    oldLines.push_back(line);
    if (oldLines.size() > mostOldLines)
        oldLines.pop_front();
}

void ConsolePrompt::addOldLines(const std::string& text)
{
    std::size_t start = 0;
    // Each line break ends a row, so "a\nb" adds two. Text that ends in a break adds an empty row
    // after it, and empty text adds one empty row.
    for (std::size_t end; (end = text.find('\n', start)) != std::string::npos; start = end + 1)
        addOldLine(text.substr(start, end - start));
    addOldLine(text.substr(start));
}

void ConsolePrompt::update()
{
    // Requests made while the console is closed wait until it is open again.
    if (!open)
        return;

    updateBlink();
    // Each request is cleared as it is taken, so it is carried out once. If both are waiting, the
    // reload goes first and the load follows in the next update.
    if (std::exchange(isReloadPending, false)) {
        StringTable::instance().reload();
        Profiles::instance().reloadStores();
    } else if (const auto prefix = std::exchange(pendingLoadPrefix, std::nullopt)) {
        if (!Profiles::instance().loadStoresFrom(*prefix))
            addOldLine("load: nothing was loaded from \"" + *prefix + "\"");
    }
}

void ConsolePrompt::updateBlink()
{
    constexpr double secondsShown = 0.5;
    constexpr double secondsHidden = 0.1;

    blinkTime += Timer::instance().getWindowingDeltaT();
    if (blinkTime > (isCursorShown ? secondsShown : secondsHidden)) {
        isCursorShown = !isCursorShown;
        blinkTime = 0;
    }
}

void ConsolePrompt::draw()
{
    if (!open)
        return;

    Shapes& shapes = Shapes::instance();
    shapes.drawFillRect(nullptr, 0, 0, Options::instance().getWidth(), height, 0, 0, 0.1, 0.7);

    Font& font = *Fonts::instance().getFont(FontSlot::smaller);
    int y = 0;
    font.setColour(1, 1, 1, 0.7);
    for (const std::string& line : oldLines) {
        font.drawStringFromLeft(line, 0, y);
        y += lineHeight;
    }
    font.setColour(1, 1, 1, 1);
    // Drawn right below the last old line, so the input moves down the console until the old lines
    // have filled their rows.
    font.drawStringFromLeft(currentLine, 0, y);

    if (!isCursorShown)
        return;
    constexpr int widthAtEnd = 8;
    // The cursor is a line under the character it stands before, measured as the width of the text
    // up to and including that character less the width before it. At the end of the line there is
    // no character to measure, so it is 8 pixels long.
    const int left = font.getStringWidth(currentLine.substr(0, cursor));
    const int right = cursor < currentLine.size()
                          ? font.getStringWidth(currentLine.substr(0, cursor + 1))
                          : left + widthAtEnd;
    y += font.getHeightPix();
    shapes.drawLine(nullptr, left, y, right, y, 1, 1, 1, 1);
}

int ConsolePrompt::luaCout(lua_State* caller)
{
    // Lua's own conversion to text covers strings and numbers only, so booleans are spelled out
    // here.
    if (lua_isboolean(caller, 1))
        addOldLine(lua_toboolean(caller, 1) ? "true" : "false");
    else
        addOldLines(scriptText(caller, 1));
    return 0;
}

void ConsolePrompt::luaLoad(const std::string& prefix)
{
    // Tested before it is stored, so update gets only names that passed. A second load before the
    // next update replaces the first.
    if (staysInFolder(prefix))
        pendingLoadPrefix = prefix;
    else
        addOldLine("load: the name leaves the folder of the saved files");
}

}
