#pragma once

#include "core/Singleton.h"

#include <map>
#include <set>
#include <string>
#include <vector>

struct lua_State;

namespace BGUI {

// Every text that the player reads, by a short lower-case key, in the current language.
class StringTable : public Singleton<StringTable> {
public:
    // Returns "#####" for an unknown key. The parameters replace "%1%" to "%5%" in order, stopping
    // at the first placeholder that the text lacks.
    std::string getString(const std::string& key, const std::string& p1 = {},
                          const std::string& p2 = {}, const std::string& p3 = {},
                          const std::string& p4 = {}, const std::string& p5 = {});
    bool stringExists(const std::string& key) const { return texts.contains(key); }

    std::vector<std::string> getAllStrings() const;           // in the order of their keys
    std::vector<std::string> getAllStringsFromAllLanguages(); // but for japanese

    void reload();  // after a change of language or of the file
    void readXML(); // adds the current language's texts to those that are there

    // For translators: records which texts the game uses, to find the unused ones.
    bool countUseString(const std::string& key) { return used.insert(key).second; } // the first use
    void printUnusedStrings();

    void registerScriptFunctions(lua_State* state);
    int luaGetString(lua_State* state); // takes a key and up to five parameters; returns the text
    int luaPrintUnusedStrings(lua_State* state);

private:
    friend class Singleton<StringTable>;
    StringTable() { readXML(); }
    ~StringTable() = default;

    void add(const std::string& key, std::string text);

    std::map<std::string, std::string> texts;
    std::set<std::string> used; // outlives a reload
};

}
