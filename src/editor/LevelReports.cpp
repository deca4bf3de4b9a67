/*
 * Goes through the level files to save them anew or to find out how they use image cells. The two
 * listings collect numbers through count, which loads a level, lets its elements fill a table and
 * drops the level again. The tables are keyed by the address of a cell pair, and the listings then
 * walk the named pairs of ImageMaps and look up those addresses. Results are returned as lines of
 * text, so printing is left to the caller.
 */
#include "editor/LevelReports.h"

#include "editor/LevelFiles.h"
#include "graphics/images/ImageMaps.h"
#include "world/ElementEngine.h"
#include "world/Level.h"

#include <functional>

using BGUI::ImageMaps;

namespace {

// The cells of the user interface, the effects and the players' creatures.
// clang-format off
constexpr std::string_view builtInCells[] = {
    "0null", "airblood4", "lightray2", "foammid6", "foammid7", "foammid8", "foammid9", "foammid10",
    "particle1", "particle2", "particle3", "particle5", "watersurfacefarbacktroplight",
    "watersurfacefarbacktrop", "watersurfacefarbacktemp", "watersurfacefarbackarct",
    "watersurfacebacktrop", "watersurfacebacktemp", "watersurfacebackarct", "waterfoam", "pearl",
    "blue_border_corner", "bullet", "deadlywarning", "dolphin_eyecutout", "dolphin_eyelid",
    "dolphin_head_blood", "dolphin_jawlower_blood", "dolphin_pupil", "goldfish_eyecutout",
    "goldfish_eyelid", "goldfish_pupil", "goldfish_teethlower_blood", "goldfish_teethupper_blood",
    "groupbox_bottom", "groupbox_bottomleft", "groupbox_bottomright", "groupbox_left",
    "groupbox_right", "groupbox_top", "groupbox_topleft", "groupbox_topright",
    "gui_groupbox_bottom", "gui_groupbox_bottomleft", "gui_groupbox_bottomright",
    "gui_groupbox_fill", "gui_groupbox_left", "gui_groupbox_right", "gui_groupbox_top",
    "gui_groupbox_topleft", "gui_groupbox_topright", "arrow_button_down", "arrow_button_left",
    "arrow_button_right", "arrow_button_top", "arrow_button_up", "bonus_water_tile",
    "bonuslevelsbutton", "buttoncheckbox", "eatendisplay_left", "eatendisplay_middle",
    "eatendisplay_right", "entitybackrect", "growthbar_back", "growthbar_progress_bar_left",
    "growthbar_progress_bar_middle", "growthbar_progress_bar_right", "gui_arrow_cursor",
    "gui_button_fill", "gui_button_left", "gui_button_right", "gui_checkbox_over",
    "gui_checkbox_selected", "gui_checkbox_selected_big", "gui_checkbox_up", "gui_checkbox_up_big",
    "gui_down_scroll_down", "gui_down_scroll_up", "gui_hand_cursor", "gui_left_scroll_down",
    "gui_left_scroll_up", "gui_right_scroll_down", "gui_right_scroll_up", "gui_slider_button_down",
    "gui_slider_button_over", "gui_slider_left", "gui_slider_middle", "gui_slider_right",
    "gui_small_button_down_fill", "gui_small_button_down_left", "gui_small_button_down_right",
    "gui_small_button_over_fill", "gui_small_button_over_left", "gui_small_button_over_right",
    "gui_small_button_up_fill", "gui_small_button_up_left", "gui_small_button_up_right",
    "gui_small_slider_button_down", "gui_small_slider_button_over", "gui_small_slider_button_up",
    "gui_small_slider_left", "gui_small_slider_middle", "gui_small_slider_right",
    "gui_small_window_bigtopleft", "gui_small_window_edge_left", "gui_small_window_edge_top",
    "gui_small_window_fill", "gui_small_window_midtopleft", "gui_up_scroll_down",
    "gui_up_scroll_up", "guipause", "helperarrow", "helperarrowback", "joystick_back",
    "joystick_top", "levelbutton", "levelbutton_800", "levelbutton_disabled",
    "levelbutton_disabled_800", "medalbronze", "medalgold", "medalsilver", "particle5black",
    "particleairbubble", "particleairbubbleburst1", "particleairbubbleburst2", "questionmark",
    "reticle", "rivet_blue", "shadowrect1", "shark_body", "shark_eyecutout", "shark_eyelid",
    "shark_finback", "shark_finfront", "shark_jawfalse", "shark_jawlower", "shark_jawlower_blood",
    "shark_jawupper", "shark_jawupper_blood", "shark_pupil", "shark_tailupper",
    "smallobjecthighlight", "starempty", "starfull", "startiny", "timer", "qvguiibuttonglow",
    "tutorial_arrow", "virtual_boost", "gui_carret_cursor",
};
// clang-format on

std::vector<std::string> allLevelNames()
{
    return levelFiles::list(levelFiles::levelFolder());
}

// Adds every element of a level to a table, by one of the elements' counting functions.
template <class Table>
void count(const std::string& levelName, void (Element::*counter)(Table&) const, Table& table)
{
    // The level is destroyed when this function returns, so a counter must not leave pointers into
    // the level in the table. It also keeps no more than one level loaded at a time.
    const std::unique_ptr<Level> level = levelFiles::load(levelName);
    ElementEngine::Elements elements;
    level->getElementEngine()->getAllElements(elements);
    // std::invoke accepts the shared pointer as the object and dereferences it for the member
    // function.
    for (const std::shared_ptr<Element>& element : elements)
        std::invoke(counter, element, table);
}

}

std::vector<std::string> resaveAllLevels()
{
    std::vector<std::string> report;
    for (const std::string& name : allLevelNames()) {
        const std::unique_ptr<Level> level = levelFiles::load(name);
        // Saving a level that lost parts while loading would write the loss over its file, so the
        // file is left alone. Levels that are saved well add no line, and an empty report means
        // that all went through.
        if (!level->isComplete())
            report.push_back(name + ": skipped, because it did not load completely");
        else if (!level->save(name))
            report.push_back(name + ": could not be saved");
    }
    return report;
}

std::vector<std::string> listEntityUseFrequency()
{
    std::map<const BGUI::ImageMapCellPair*, std::vector<std::string>> users;
    for (const std::string& name : allLevelNames()) {
        // A new table for each level, so that a level is listed once per cell however often it
        // uses it. A count of 0 is no use.
        BGUI::CellPairCounts counts;
        count(name, &Element::countPairUse, counts);
        for (const auto& [pair, uses] : counts)
            if (uses > 0)
                users[pair].push_back(name + ".xml");
    }

    std::multimap<std::size_t, std::string, std::greater<>> byUse; // equal ones stay in name order
    for (const auto& [name, pair] : ImageMaps::instance().getPairs()) {
        // These cells are left out because a low count in levels would say nothing about whether
        // they are needed.
        if (std::ranges::find(builtInCells, name) != std::end(builtInCells))
            continue;
        // Looking up a pair that no level uses creates an empty list, so unused cells are reported
        // too. Two levels give a line such as "crab: 2 a.xml, b.xml," and none gives "crab: 0".
        const std::vector<std::string>& levels = users[&pair];
        std::string line = name + ": " + std::to_string(levels.size());
        for (const std::string& level : levels)
            line += " " + level + ",";
        byUse.emplace(levels.size(), line);
    }

    std::vector<std::string> report;
    for (const auto& [uses, line] : byUse)
        report.push_back(line);
    return report;
}

std::vector<std::string> listEntityUseSize()
{
    constexpr std::size_t mostLevels = 10000;
    std::vector<std::string> names = allLevelNames();
    // The minimum matters because resize would otherwise fill a shorter list up with empty names.
    names.resize(std::min(names.size(), mostLevels));

    // One table for all levels, unlike the counts above, since what matters is the widest use
    // anywhere.
    BGUI::CellPairWidths widths;
    for (const std::string& name : names)
        count(name, &Element::countPairMaxWidth, widths);

    std::vector<std::string> report;
    for (const auto& [name, pair] : ImageMaps::instance().getPairs()) {
        const BGUI::Cell* cell = pair.imageMap->getCell(pair.cell);
        // The test with contains keeps cells that no level draws out of the report; widths[&pair]
        // alone would add them with width 0. Pairs without a cell have no pixel width to compare
        // and are skipped.
        if (cell && widths.contains(&pair))
            report.push_back(name + ": " + getSharpnessVerdict(widths[&pair], cell->origWidth));
    }
    return report;
}

std::string getSharpnessVerdict(double drawnWidth, int pixelWidth)
{
    // A ratio of 1 means that the cell is drawn 1.1 times as wide as its pixels. For 100 pixels, a
    // width of 110 gives 1, "Optimal"; 143 gives 1.3, "Blurry"; 220 gives 2, "Very Blurry"; 77
    // gives 0.7, "Too much detail"; and 55 gives 0.5, "Way too much detail".
    const double ratio = drawnWidth / 1.1 / pixelWidth;
    // On either side the extreme limit is tested before the mild one, which would otherwise catch
    // its cases. The lower limits are the reciprocals of the upper ones, so too large and too
    // small are judged by the same factors.
    if (ratio > 1.7)
        return "Very Blurry";
    if (ratio > 1.2)
        return "Blurry";
    if (ratio < 1 / 1.7)
        return "Way too much detail";
    return ratio < 1 / 1.2 ? "Too much detail" : "Optimal";
}
