/*
 * Turns the text of a sub-level into a flat list of lines in which blocks, calls and named values
 * have been replaced. Unfolder walks the lines in order: it stores definitions, plays repeats,
 * replaces the values in a line and then runs it. Running a call or a setting leads back to the
 * same walk with a new Scope. Definitions and global values belong to the Unfolder, so what a
 * setting defines or sets stays known to the lines after it. Nothing is unfolded unless the first
 * line gives the edges.
 */
#include "datamaker/world/levels/LevelSource.h"

#include "datamaker/Problems.h"
#include "datamaker/world/levels/Draft.h"

#include <lua.hpp>

#include <algorithm>
#include <cmath>
#include <map>
#include <memory>
#include <span>
#include <sstream>
#include <utility>

namespace datamaker {

namespace fs = std::filesystem;

namespace {

using Lines = std::span<const Line>;
using WordList = std::vector<std::string>;
using Values = std::map<std::string, WordList>;

constexpr int deepestNesting = 20;
constexpr int mostRepeats = 1000;
constexpr std::string_view restOfLine = "...";

bool opensBlock(const Line& line)
{
    return line.words[0] == "define" || line.words[0] == "repeat";
}

// Returns the index of the "end" that closes the block of the first line, or the size.
std::size_t findEnd(Lines lines)
{
    // The first line has to open a block. For define, repeat, end, end the depth runs 1, 2, 1, 0,
    // so the index 3 is returned.
    int depth = 0;
    for (std::size_t i = 0; i < lines.size(); ++i) {
        depth += opensBlock(lines[i]) - (lines[i].words[0] == "end");
        if (depth == 0)
            return i;
    }
    return lines.size();
}

// Settings measure from the edges. Without those, each line of a setting would be reported instead.
bool beginsWithEdges(Lines lines, Problems& problems)
{
    if (lines.empty())
        return false;

    // The line is read as it was written, before values are replaced, so a named value can't stand
    // here.
    Words words(lines[0]);
    WorldBox edges;
    if (words.take("edges") && readBox(words, edges) && words.next().empty())
        return true;
    problems.add(lines[0].place, lines[0].words[0] == "edges"
                                     ? words.notUnderstood(levelsGuide)
                                     : "must say \"edges LEFT TOP RIGHT BOTTOM\", with which a "
                                       "sub-level begins");
    return false;
}

// Serves a single sub-level, as definitions, global values and results pile up in it. It keeps
// references to the folder and the problems, which must outlive it.
class Unfolder {
public:
    Unfolder(const fs::path& settingsFolder, Problems& problems)
        : settingsFolder(settingsFolder),
          problems(problems)
    {
        // The table of math functions takes the place of Lua's globals, so a sum says max($a,$b)
        // without "math." in front.
        luaopen_math(lua.get()); // a sum can use only these functions
        lua_rawseti(lua.get(), LUA_REGISTRYINDEX, LUA_RIDX_GLOBALS);
    }

    // The values that are known inside one call of a defined word, one round of a repeat or one setting.
    struct Scope {
        Values values;
        std::string caller; // the line of the sub-level's own file that led here, or empty
        // Counts calls and settings, but not repeats.
        int depth = 0;
    };

    // Takes the lines one at a time, so a definition or a value counts only for lines that are
    // unfolded after it.
    void unfold(Lines lines, const Scope& scope)
    {
        for (; !lines.empty(); lines = lines.subspan(1)) {
            Line line = lines[0];
            if (!scope.caller.empty())
                line.place = scope.caller + ": " + line.place;

            if (scope.depth > deepestNesting)
                return problems.add(line.place, "calls itself without end");
            if (!opensBlock(line)) {
                if (closesBrackets(lines[0]) && replaceValues(line, scope))
                    run(line, scope);
                continue;
            }

            const std::size_t end = findEnd(lines);
            if (end == lines.size())
                return problems.add(line.place, "has no \"end\": write one");
            // A definition is stored as written. The values in its body are replaced when it is
            // called, from the scope of that call.
            if (line.words[0] == "define")
                define(line, lines.subspan(1, end - 1));
            else if (closesBrackets(lines[0]) && replaceValues(line, scope))
                repeat(line, lines.subspan(1, end - 1), scope);
            // This leaves the "end" in front, and the step of the loop then drops it.
            lines = lines.subspan(end);
        }
    }

    std::vector<Line> plainLines;
    std::map<std::string, std::string> unused; // the sub-level's own values, and where they are set

private:
    struct Definition {
        WordList parameters;
        std::vector<Line> body;
    };

    void define(const Line& line, Lines body)
    {
        if (line.words.size() < 2)
            return problems.add(line.place, "defines no word: write its name");
        definitions[line.words[1]] = {{line.words.begin() + 2, line.words.end()},
                                      {body.begin(), body.end()}};
    }

    // The scope is a copy, so "i" is gone after the repeat, and an inner repeat hides the outer
    // "i" without changing it. "repeat 3" sets it to 0, 1 and 2.
    void repeat(const Line& line, Lines body, Scope scope)
    {
        const std::optional<double> count = toNumber(line.words.back());
        if (line.words.size() != 2 || !count || *count > mostRepeats)
            return problems.add(line.place, "needs one number of rounds, up to " +
                                                std::to_string(mostRepeats) + ": mend it");
        for (int i = 0; i < *count; ++i) {
            scope.values["i"] = {std::to_string(i)};
            unfold(body, scope);
        }
    }

    void run(const Line& line, const Scope& scope)
    {
        const WordList& words = line.words;
        // A line can consist of one value that stands for no words, such as the empty rest of a
        // call. It then vanishes.
        if (words.empty())
            return;
        // The new scope starts without values, so a defined word knows its parameters and the
        // globals, but not the values of its caller. The caller stays the outermost line, so
        // messages from deep calls still lead to the sub-level's own file.
        Scope inner{{}, scope.caller.empty() ? line.place : scope.caller, scope.depth + 1};

        // Definitions are looked up first, so a defined word replaces a built-in one of the same
        // name.
        if (const auto found = definitions.find(words[0]); found != definitions.end()) {
            const Definition definition = found->second; // its body may define the same word again
            if (bind(definition.parameters, std::span(words).subspan(1), inner.values))
                unfold(definition.body, inner);
            else
                problems.add(line.place, "has too few or too many values for \"" + words[0] + '"');
        } else if (words[0] == "setting" && words.size() == 2) {
            const fs::path file = settingsFolder / (words[1] + ".txt");
            if (fs::exists(file))
                unfold(readLines(file, problems), inner);
            else
                problems.add(line.place, "there is no setting \"" + words[1] + '"');
        } else if ((words[0] == "set" || words[0] == "default") && words.size() >= 2) {
            // A default shows that the name is expected, so an earlier "set" of it counts as used.
            // After "set depth 5", the line "default depth 3" leaves the value at 5.
            if (words[0] == "default")
                unused.erase(words[1]);
            else if (scope.caller.empty())
                unused[words[1]] = line.place;
            if (words[0] == "set" || !globals.contains(words[1]))
                globals[words[1]] = {words.begin() + 2, words.end()};
        } else {
            // The edges also become global values, so that later sums can measure from $left or
            // $bottom.
            if (words[0] == "edges")
                bind({"left", "top", "right", "bottom"}, std::span(words).subspan(1), globals);
            plainLines.push_back(line);
        }
    }

    // Succeeds only if no word is missing or left over. A parameter such as "rest..." takes all
    // the remaining words, even none: "a rest..." with 1 2 3 binds a to 1 and rest to 2 3. It must
    // be the last, as those after it are not reached.
    static bool bind(const WordList& parameters, std::span<const std::string> given, Values& values)
    {
        for (const std::string& parameter : parameters) {
            if (parameter.ends_with(restOfLine)) {
                values[parameter.substr(0, parameter.size() - restOfLine.size())] = {given.begin(),
                                                                                     given.end()};
                return true;
            }
            if (given.empty())
                return false;
            values[parameter] = {given[0]};
            given = given.subspan(1);
        }
        return given.empty();
    }

    // Looks in the scope first, so a parameter hides a global of the same name. Asking for a value
    // also marks it as used. The result points into the map, so use it before that entry changes.
    const WordList* findValue(const std::string& name, const Scope& scope)
    {
        unused.erase(name);
        for (const Values* values : {&scope.values, &std::as_const(globals)})
            if (const auto found = values->find(name); found != values->end())
                return &found->second;
        return nullptr;
    }

    // This fault is the line's own, whoever calls it.
    bool closesBrackets(const Line& line)
    {
        // Words end at blanks, so "($i + 1)" arrives as three words, and the first of them fails
        // here.
        for (const std::string& word : line.words)
            if (std::ranges::count(word, '(') != std::ranges::count(word, ')')) {
                problems.add(line.place,
                             "\"" + word +
                                 "\" needs as many \")\" as \"(\", without blanks inside");
                return false;
            }
        return true;
    }

    // Leaves the line as it was if it returns false. Words without "$" are kept unchanged, so a
    // plain "2+3" is not worked out.
    bool replaceValues(Line& line, const Scope& scope)
    {
        WordList replaced;
        for (const std::string& word : line.words) {
            if (word.find('$') == std::string::npos) {
                replaced.push_back(word);
            } else if (const WordList* value = findValue(word.substr(1), scope);
                       value && word[0] == '$') {
                // A bare "$name" is replaced by all the words of its value, be they none or many.
                // Inside a sum or a longer name the value must be exactly one word.
                replaced.insert(replaced.end(), value->begin(), value->end());
            } else if (const std::optional<std::string> result = workOut(word, scope)) {
                replaced.push_back(*result);
            } else {
                problems.add(line.place, "\"" + word + "\" is no sum, or names an unknown value");
                return false;
            }
        }
        line.words = std::move(replaced);
        return true;
    }

    // Replaces the values in a word. The word is a sum, a range of two sums, or a name such as "lane$i".
    std::optional<std::string> workOut(const std::string& word, const Scope& scope)
    {
        // Each half is worked out by itself: with i at 2, "$i*10..$i*20" becomes "20..40".
        if (const std::size_t dots = word.find(".."); dots != std::string::npos) {
            if (word.substr(dots).starts_with("..."))
                return {}; // ".5" would be a number
            const auto from = workOut(word.substr(0, dots), scope);
            const auto to = workOut(word.substr(dots + 2), scope);
            return from && to ? std::optional(*from + ".." + *to) : std::nullopt;
        }

        const auto isInName = [](unsigned char c) { return std::isalnum(c) || c == '_'; };
        // Two readings grow side by side: the sum has each value in brackets, the name has it
        // bare. With x at -3, "10-$x" must become "10-(-3)", because the "--" in "10--3" would
        // begin a comment in Lua.
        std::string sum, name;
        for (auto letter = word.begin(); letter != word.end();) {
            if (*letter != '$') {
                sum += *letter;
                name += *letter++;
                continue;
            }
            const auto end = std::find_if_not(letter + 1, word.end(), isInName);
            const WordList* value = findValue({letter + 1, end}, scope);
            if (!value || value->size() != 1)
                return {};
            sum += "(" + value->front() + ")";
            name += value->front();
            letter = end;
        }
        // With i at 2, "lane$i" gives "lane2" here. Lua would take that for an unknown variable.
        if (std::ranges::all_of(name, isInName))
            return name;
        return calculate(sum);
    }

    // Returns nothing if the sum can't be read, fails, or gives no finite number, as 1/0 does.
    std::optional<std::string> calculate(const std::string& sum)
    {
        lua_settop(lua.get(), 0);
        if (luaL_dostring(lua.get(), ("return " + sum).c_str()) || !lua_isnumber(lua.get(), -1) ||
            !std::isfinite(lua_tonumber(lua.get(), -1)))
            return {};
        std::ostringstream number;
        // The stream writes up to six significant digits, so 1000/3 becomes 333.333 and 4/2
        // becomes 2.
        number << lua_tonumber(lua.get(), -1);
        return number.str();
    }

    const fs::path& settingsFolder;
    Problems& problems;
    std::map<std::string, Definition> definitions;
    Values globals;
    const std::unique_ptr<lua_State, decltype(&lua_close)> lua{luaL_newstate(), lua_close};
};

}

std::vector<Line> readLevelSource(const fs::path& file, const fs::path& settingsFolder,
                                  Problems& problems)
{
    Unfolder unfolder(settingsFolder, problems);
    const std::vector<Line> lines = readLines(file, problems);
    if (beginsWithEdges(lines, problems))
        unfolder.unfold(lines, {});
    if (problems.none()) // or the line that uses the value may be the faulty one
        for (const auto& [name, place] : unfolder.unused)
            problems.add(place, "sets \"" + name + "\", which nothing uses: mend the name");
    return std::move(unfolder.plainLines);
}

}
