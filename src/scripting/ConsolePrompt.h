#pragma once

#include "gui/GameServices.h"
#include "gui/Listener.h"
#include "gui/buttons/TextButton.h"
#include "scripting/ScriptBindings.h"

#include <deque>
#include <optional>
#include <string>
#include <vector>

namespace BGUI {

// The developer console: a strip across the top of the screen that runs typed lines as Lua. It is
// the toolkit's console for as long as it lives. The backquote key opens it in developer mode.
class ConsolePrompt final : public Console, public Listener {
public:
    explicit ConsolePrompt(Manager& manager);
    ~ConsolePrompt() override;

    // Binds "cout", "reload" and "load", which replaces Lua's own function of that name.
    void registerScriptFunctions(lua_State* state);

    bool getConsolePromptOpen() const override { return open; }
    void setConsolePromptOpen(bool on) override;
    void messageCallback(DEvent& event) override;
    void buttonReleased(Button* button) override;
    void update() override;
    void draw() override;

    // The input line begins with the prompt; these take what follows it.
    void setCurrentLine(const std::string& text);
    void clearCurrentLine() { showCommand({}); }
    const std::string& getCurrentLine() const { return currentLine; }
    void processCurrentLine();
    void processCommand(const std::string& command); // prints a Lua error in the output
    void upOneCommand();
    void downOneCommand();

    void addOldLine(const std::string& line);
    void addOldLines(const std::string& text); // one for each line of the text
    const std::deque<std::string>& getOldLines() const { return oldLines; }

private:
    void addButton(Window& root, TextButton& button, const char* caption, int fromRight, int top);
    void characterTyped(char character);
    void keyPressed(int key);
    void showCommand(const std::string& command);
    void updateBlink();

    int luaCout(lua_State* caller);
    void luaLoad(const std::string& prefix);

    bool open = false;
    TextButton upButton{TextButton::normal};
    TextButton downButton{TextButton::normal};
    TextButton closeButton{TextButton::normal};

    std::string currentLine = ">";
    std::size_t cursor = 1; // in bytes of the line; 1 is just after the prompt
    bool isCursorShown = true;
    double blinkTime = 0; // seconds since the cursor last appeared or disappeared

    std::deque<std::string> oldLines; // the output, oldest first
    std::vector<std::string> history; // every command, oldest first
    std::size_t historyIndex = 0;

    // Done in the next update while the console is open.
    bool isReloadPending = false;
    std::optional<std::string> pendingLoadPrefix;

    lua_State* thread = nullptr; // made for the first command; the script manager owns it
    std::optional<ScriptBindings> bindings;
};

}
