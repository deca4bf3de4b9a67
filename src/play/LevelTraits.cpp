/*
 * Answers questions about a sub-level from nothing but its name, by looking it up in constant
 * tables. The boost and slowness lists need the whole name, while the background table goes by
 * prefix and by order. A name that no table knows gets a neutral answer: no need to boost, grey,
 * not slow. No state is kept, so the calls can come in any order.
 */
#include "play/LevelTraits.h"

#include <algorithm>
#include <span>
#include <string>

// Most of these names belong to no level that the game ships. A new level that takes one of them gets
// its traits.
namespace LevelTraits {

namespace {

// Whole names, in no particular order. getBoostNeed asks this list first, so a name that stood in
// both boost lists would count as required.
constexpr std::string_view boostRequired[] = {"barrel1a", "coconut2a", "manatee2a", "icecrate1a",
                                              "hoopcourse1a"};
constexpr std::string_view boostRecommended[] = {
    "sink1g",      "sink1h",      "salmon2a",          "dolphin2a",  "coconut1a",
    "dolphin2e",   "manatee1a",   "plankton1j",        "plankton1k", "plankton1l",
    "crocodile1a", "skullhoop1a", "aircraftcarrier1a",
};
// "dino10" is also spelled out in isReallyReallySlowUpdate, which does not read this list.
// Renaming that level means changing both places.
constexpr std::string_view reallySlow[] = {
    "dino10", "egypt1d", "egypt1e", "future1l", "romeglad1b", "romemosaik1a", "romegladcas1b",
};

// The first prefix that matches counts.
struct Background {
    // A prefix that begins another one must stand after it, or the longer one is never reached.
    // That is why "future1" follows "future1a" to "future1zo".
    std::string_view prefix;
    // A plain literal keeps the table constexpr. A std::string is made only for the entry that
    // matches.
    const char* colour;
};
// A name without an entry of its own can still match a shorter one: "dino10" takes the colour of
// "dino1", and "future1zk" passes all the longer "future1" entries and ends at "future1" itself.
constexpr Background backgrounds[] = {
    {"ant_explode", "554321"},   {"bone", "899434"},           {"dino1", "554321"},
    {"dino2", "554321"},         {"dino3", "554321"},          {"dino4", "554321"},
    {"dino5", "899434"},         {"dino6", "899434"},          {"dino7", "899434"},
    {"dino8", "899434"},         {"dino9", "899434"},          {"grass10", "464544"},
    {"dinoegg1a", "899434"},     {"dinoegg1b", "899434"},      {"dinoegg1c", "899434"},
    {"dinoegg2a", "899434"},     {"dinogoo1a", "899434"},      {"dinotrex1a", "899434"},
    {"dinotwoflush", "899434"},  {"dinowater1a", "454e80"},    {"dinowater1b", "454e80"},
    {"dinowater1c", "454e80"},   {"dinowater1d", "454e80"},    {"egypt1a", "403417"},
    {"egypt1b", "403417"},       {"egypt1c", "96907f"},        {"egypt1d", "c0b391"},
    {"egypt1e", "c0b391"},       {"egypt1f", "c0b391"},        {"egypt1g", "c0b391"},
    {"egyptcat", "c0b391"},      {"egyptcow", "c0b391"},       {"egyptgoo", "96907f"},
    {"egypthippo", "c0b391"},    {"egypthorse1a", "c0b391"},   {"egypthorse1b", "c0b391"},
    {"egyptmummy", "96907f"},    {"egyptpush", "c0b391"},      {"egyptratcat", "c0b391"},
    {"egyptsnake", "c0b391"},    {"egypttable", "96907f"},     {"egypttwopath", "c0b391"},
    {"future1a", "485184"},      {"future1b", "5b6b96"},       {"future1c", "6c82a1"},
    {"future1d", "7791a6"},      {"future1e", "91b5bf"},       {"future1f", "a3cccc"},
    {"future1g", "464544"},      {"future1h", "464544"},       {"future1i", "464544"},
    {"future1j", "464544"},      {"future1k", "464544"},       {"future1l", "464544"},
    {"future1m", "464544"},      {"future1zl", "888c61"},      {"future1zm", "ffffff"},
    {"future1zn", "ffffff"},     {"future1zo", "ffffff"},      {"future1", "000000"},
    {"futurebrain", "c1d2d7"},   {"futurecatrapid", "c1d2d7"}, {"futurecatrat", "c1d2d7"},
    {"futuregoo", "c1d2d7"},     {"futurehover", "c1d2d7"},    {"futurelaser", "c1d2d7"},
    {"futureshuttle", "000000"}, {"futuretank", "c1d2d7"},     {"futurevacuum", "c1d2d7"},
    {"japan1a", "899434"},       {"japan1b", "899434"},        {"japan1c", "899434"},
    {"japan1d", "899434"},       {"japan1e", "899434"},        {"japan1f", "899434"},
    {"japan1g", "899434"},       {"japanblossom1", "899434"},  {"japanmonster", "899434"},
    {"japanmouse", "899434"},    {"japanninja", "899434"},     {"japanstatue1a", "899434"},
    {"japanstatue1b", "899434"}, {"japansword", "899434"},     {"japantea", "403417"},
    {"lab1a", "dee1e6"},         {"lab1b", "dee1e6"},          {"lab1c", "c1d2d7"},
    {"lab2a", "dee1e6"},         {"lab3a", "dee1e6"},          {"lab4a", "c1d2d7"},
    {"labcalliper", "dee1e6"},   {"labcandy", "dee1e6"},       {"labcatcompete", "dee1e6"},
    {"labcats1", "dee1e6"},      {"labchalk", "dee1e6"},       {"labpaper", "c1d2d7"},
    {"labreplicant", "dee1e6"},  {"rome1a", "c0b391"},         {"rome1b", "c0b391"},
    {"rome1c", "c0b391"},        {"rome1d", "60605a"},         {"rome1e", "c0b391"},
    {"rome1f", "c0b391"},        {"rome1g", "c0b391"},         {"rome1h", "c0b391"},
    {"romebal", "c0b391"},       {"romeglad", "c0b391"},       {"romelionfish", "c0b391"},
    {"romemosaik", "c0b391"},    {"romerat", "403417"},        {"rometoga", "60605a"},
    {"worm1", "554321"},
};

// Compares whole names, so "sink1" is not found although "sink1g" is listed. The lists are short
// enough for a linear search and need no sorting.
bool isListed(std::span<const std::string_view> list, std::string_view name)
{
    return std::ranges::find(list, name) != list.end();
}

}

BoostNeed getBoostNeed(std::string_view name)
{
    if (isListed(boostRequired, name))
        return BoostNeed::required;
    return isListed(boostRecommended, name) ? BoostNeed::recommended : BoostNeed::none;
}

BGUI::Colour getAverageBackgroundColour(std::string_view name)
{
    for (const Background& background : backgrounds) {
        // An empty prefix in the table would match every name and hide all entries after it.
        if (name.starts_with(background.prefix))
            return BGUI::Colour(std::string(background.colour));
    }
    // Reached by a name such as "sink1g", which begins with none of the prefixes, and by an empty
    // name.
    return {0.5, 0.5, 0.5, 1};
}

bool isReallySlowUpdate(std::string_view name)
{
    return isListed(reallySlow, name);
}

bool isReallyReallySlowUpdate(std::string_view name)
{
    // The one name here is in the slow list too, so both questions are answered with true for it.
    return name == "dino10";
}

bool fadesThroughBlack(std::string_view from, std::string_view to)
{
    // Holds in this direction only. A move from "future1zl" back to "future1zk" gives false and
    // fades in the usual way.
    return from == "future1zk" && to == "future1zl";
}

}
