#include "datamaker/Lines.h"
#include "datamaker/Makers.h"
#include "datamaker/Output.h"
#include "datamaker/Problems.h"

#include <lua.hpp>

#include <memory>

namespace datamaker {

namespace fs = std::filesystem;

namespace {

constexpr const char* scriptsFolder = "game/editabledirect/scripts";

// Compiles the script without running it.
void checkSyntax(const fs::path& source, const std::string& text, Problems& problems)
{
    // Under this chunk name Lua's message begins with ":LINE: ", however long the path is.
    const std::unique_ptr<lua_State, decltype(&lua_close)> state(luaL_newstate(), lua_close);
    if (luaL_loadbufferx(state.get(), text.data(), text.size(), "=", "t") == LUA_OK)
        return;

    const std::string message = lua_tostring(state.get(), -1);
    const std::size_t lineEnd = message.starts_with(':') ? message.find(": ") : 0;
    problems.add(source.string() + message.substr(0, lineEnd),
                 lineEnd ? message.substr(lineEnd + 2) : message);
}

}

void makeScripts(const fs::path& gamedata, const fs::path& data, Problems& problems)
{
    const fs::path folder = data / scriptsFolder;
    prepareFolder(folder);
    for (const fs::path& source : sourcesIn(gamedata / "scripts", ".lua", problems)) {
        std::string text = contentOf(source);
        checkSyntax(source, text, problems);

        // Each appended file is a block, so that its locals stay its own.
        for (const fs::path& part : partsOf(source)) {
            const std::string more = contentOf(part);
            checkSyntax(part, more, problems);
            text += "\ndo -- " + part.filename().string() + "\n" + more + "\nend\n";
        }
        writeText(folder / source.filename(), text, problems);
    }
}

}
