/*
 * Shows the sub-levels as rows of fields and writes edits straight into the levels. The `columns`
 * table says how each value is headed, placed, read and written: the constructor makes the headers
 * from it and `rebuild` the rows. Each update stores the fields and marks the multi-level as
 * changed if `store` reports so. Rows find their level by index, so `rebuild` has to follow
 * whatever changes the number or order of levels.
 */
#include "editor/dialogs/MultiLevelLevelsWindow.h"

#include "core/Display.h"
#include "editor/LevelEditor.h"
#include "editor/LevelFiles.h"
#include "world/Level.h"
#include "world/MultiLevel.h"

namespace {

constexpr int firstRowY = 35;
constexpr int heightWithoutRows = 150;
constexpr int nameWidth = 170;

// Values pass as double whatever the member's type, so one table can serve them all. The accessors
// are plain function pointers, so a lambda given here can't capture anything.
struct Column {
    const char* header;
    Field::Kind kind;
    int x;
    int width;
    double (*get)(const Level&);
    void (*set)(Level&, double);
};

// The member is a template argument, so the lambdas need no capture and convert to function
// pointers. An int member is rounded, so 2.6 is stored as 3 rather than cut to 2.
template <auto member>
constexpr Column column(const char* header, Field::Kind kind, int x, int width)
{
    const auto set = [](Level& level, double value) {
        if constexpr (std::is_same_v<decltype(member), int Level::*>)
            level.*member = BGUI::roundToInt(value);
        else
            level.*member = value;
    };
    return {header, kind, x, width, [](const Level& level) { return double(level.*member); }, set};
}

// The setter takes the whole position, so it is read first and written back with one axis
// replaced, which preserves the other.
template <double BGUI::Vector2d::* axis>
constexpr Column positionColumn(const char* header, int x)
{
    const auto get = [](const Level& level) { return level.getPosOnNextMulti().*axis; };
    const auto set = [](Level& level, double value) {
        BGUI::Vector2d pos = level.getPosOnNextMulti();
        pos.*axis = value;
        level.setPosOnNextMulti(pos);
    };
    return {header, Field::integer, x, 70, get, set};
}

// Each column starts 10 pixels after the end of the one before, as in 200 + 70 + 10 = 280. Check
// boxes have width 0 and are spaced by hand. Another column also needs room within the form's
// width of 970.
constexpr Column columns[] = {
    column<&Level::editorOpacity>("Opacity", Field::slider, 200, 70),
    column<&Level::editorTransferOpacity>("Transfer", Field::slider, 280, 70),
    {"MeterPerPix", Field::scientific, 360, 90, [](const Level& l) { return l.getMeterPerPix(); },
     [](Level& l, double metres) { l.setMeterPerPix(metres); }},
    positionColumn<&BGUI::Vector2d::x>("posX", 460),
    positionColumn<&BGUI::Vector2d::y>("posY", 540),
    column<&Level::triggerArea>("trigArea", Field::integer, 620, 70),
    column<&Level::triggerSpecial>("trigSpec", Field::integer, 700, 70),
    column<&Level::goToStart>("toStart", Field::checkBox, 780, 0),
    column<&Level::goToStartOnResume>("toStartResume", Field::checkBox, 840, 0),
};

}

// The group's callback writes `this->editor` because plain `editor` would name the constructor's
// parameter.
MultiLevelLevelsWindow::MultiLevelLevelsWindow(LevelEditor& editor)
    : Form(editor, "multilevellevels", "", 970, 340),
      editor(editor),
      levelButtons(widgets.addGroup(
          {}, {20, firstRowY}, nameWidth,
          [this] { this->editor.setCurrentLevelIndex(levelButtons.getSelectedIndex()); })),
      addLevelWindow(editor, "addlevel", "Add Level", "Add", levelFiles::levelFolder()),
      confirmWindow(editor)
{
    for (const Column& column : columns)
        widgets.addLabel(column.header, {column.x, 12});

    widgets.addButton("Add", Place::bottomLeft(20, 50), 70, [this] { askToAdd(); });
    widgets.addButton("Remove", Place::bottomLeft(20, 20), 70, [this] { askToRemove(); });
    widgets.addButton("Up", Place::bottomLeft(100, 50), 70, [this] { moveCurrent(-1); });
    widgets.addButton("Down", Place::bottomLeft(100, 20), 70, [this] { moveCurrent(1); });
    widgets.addButton("Apply", Place::bottomRight(20, 20), 70, [this] { apply(); });
    // Escape does the same as Enter and Ok. It can't discard anything, since `updateSelf` has been
    // writing edits to the levels all along.
    enterAction = escapeAction = [this] {
        apply();
        close();
    };
    widgets.addButton("Ok", Place::bottomRight(100, 20), 70, enterAction);
}

void MultiLevelLevelsWindow::setVars()
{
    rebuild();
    setCenterY();
    open();
}

void MultiLevelLevelsWindow::rebuild()
{
    const MultiLevel& multiLevel = *editor.getMultiLevel();
    const int count = multiLevel.getNumLevels();
    const int mostHeight = BGUI::display.height - heightWithoutRows;
    // Rows are 25 pixels apart for up to 20 levels and 20 beyond that, or less if the display is
    // too low. At a height of 1080, 930 remain for rows, so 10 levels get 25 and 60 levels get 15.
    // The inner maximum avoids a division by zero without levels.
    const int spacing = std::min(count <= 20 ? 25 : 20, mostHeight / std::max(count, 1));

    clearFields();
    levelButtons.clear();
    for (int i = 0; i < count; ++i) {
        Widgets::addToGroup(levelButtons, multiLevel.getLevel(i)->getFilename(), i * spacing,
                            nameWidth);
        levelButtons.getButton(i)->setPixHeight(spacing - 1);
        addRow(i, firstRowY + i * spacing);
    }
    levelButtons.setFitSize();
    levelButtons.setSelectedIndex(editor.getCurrentLevelIndex());
    setPixHeight(heightWithoutRows + spacing * count);
    // The form may have grown past the bottom edge. The spacing above keeps it no taller than the
    // display, so the upper bound isn't below 0, as `std::clamp` requires.
    setPixAlPosY(std::clamp(getTop(), 0, BGUI::display.height - getPixHeight()));
    load();
}

void MultiLevelLevelsWindow::addRow(int index, int y)
{
    // The level is looked up at each access, so no row holds a pointer to a removed level.
    // Capturing `column` by reference below is fine because it refers to the static table, not to
    // the loop.
    const auto level = [this, index]() -> Level& {
        return *editor.getMultiLevel()->getLevel(index);
    };
    for (const Column& column : columns) {
        const Binding value = bindTo([level, &column] { return column.get(level()); },
                                     [level, &column](double v) { column.set(level(), v); });
        const int drop = column.kind == Field::slider ? 0 : 2;
        addFields({{"", column.kind, {column.x, y + drop, column.width}, value}});
    }
}

void MultiLevelLevelsWindow::updateSelf()
{
    Form::updateSelf();
    apply();
}

void MultiLevelLevelsWindow::apply()
{
    if (store())
        editor.setMultiLevelChanged();
}

void MultiLevelLevelsWindow::askToAdd()
{
    addLevelWindow.ask(addLevelWindow.getTypedName(), [this](const std::string& name) {
        editor.addSubLevel(name);
        rebuild();
    });
}

void MultiLevelLevelsWindow::askToRemove()
{
    const int index = levelButtons.getSelectedIndex();
    const Level* level = editor.getMultiLevel()->getLevel(index);
    if (!level)
        return;
    const char* const loss =
        editor.wouldLoseEdits(index) ? " Its unsaved changes will be lost." : "";
    // The index is fixed when the question is asked, so a later change of selection doesn't
    // redirect the removal.
    confirmWindow.ask("Do you want to remove " + level->getFilename() + "?" + loss, [this, index] {
        editor.removeSubLevel(index);
        rebuild();
    });
}

void MultiLevelLevelsWindow::moveCurrent(int step)
{
    // Pending edits must be stored before the move, while each row's index still means the level
    // it was filled from.
    apply();
    const int index = levelButtons.getSelectedIndex();
    MultiLevel& multiLevel = *editor.getMultiLevel();
    if (step < 0 ? multiLevel.moveLevelUp(index) : multiLevel.moveLevelDown(index)) {
        editor.setMultiLevelChanged();
        // The selection follows the moved level: moving index 2 up makes index 1 current.
        editor.setCurrentLevelIndex(index + step);
    }
    rebuild();
}
