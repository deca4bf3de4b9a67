/*
 * Keeps two lists, of cells and of animations, in which selecting an entry in one clears the
 * other. setVars fills both through the wildcard pattern and remembers the pick in `shown`;
 * getCellOrAnimation reads the selection back and falls back on `shown` when there is none.
 */
#include "editor/dialogs/CellOrAnimationWindow.h"

#include "core/text/Text.h"
#include "graphics/images/ImageMaps.h"
#include "graphics/sprites/AnimationDefs.h"

using BGUI::ListBox;

namespace {

template <class ByName>
void fill(ListBox& list, const ByName& registry, const std::string& pattern)
{
    list.clear();
    for (const auto& [name, entry] : registry)
        if (BGUI::wildcardMatch(pattern, name))
            list.addItem(name);
}

}

CellOrAnimationWindow::CellOrAnimationWindow(Window& parent,
                                             std::function<void(const CellOrAnimation&)> onOk)
    : Form(parent, "cellanimation", "CellAnimation", 280, onOk ? 415 : 372),
      cellList(addList("Cells", 38, 180)),
      animationList(addList("Animations", 240, 62)),
      filterInput(widgets.addInput("pattern", {20, 332}, 160))
{
    // An action that runs without a selection leaves the other list alone, so clearing one list
    // cannot wipe the choice just made in the other.
    const auto clearsTheOther = [this](ListBox& list, ListBox& other) {
        widgets.setAction(list, [&list, &other] {
            if (list.getSelected() >= 0)
                other.setSelected(-1);
        });
    };
    clearsTheOther(cellList, animationList);
    clearsTheOther(animationList, cellList);

    filterInput.setText("*");
    widgets.addButton("Filter", {190, 330}, 70, [this] { applyPattern(); });
    if (onOk)
        addOkCancel([this, onOk] {
            onOk(getCellOrAnimation());
            return true;
        });
    // `pressOk` copies the Enter action set so far, so this stays after addOkCancel. The copy may
    // be empty, hence the check.
    enterAction = [this, pressOk = enterAction] {
        if (filterInput.isActive())
            applyPattern();
        else if (pressOk)
            pressOk();
    };
}

ListBox& CellOrAnimationWindow::addList(const std::string& caption, int y, int height)
{
    widgets.addLabel(caption, {20, y});
    ListBox& list = widgets.addList(caption, {20, y + 18}, 240, height);
    list.setSelectedScroll(false);
    list.setUseScrollWheel(false);
    return list;
}

void CellOrAnimationWindow::setVars(const CellOrAnimation& pick)
{
    shown = pick;
    fill(cellList, BGUI::ImageMaps::instance().getPairs(), filterInput.getText());
    fill(animationList, BGUI::AnimationDefs::instance().getAll(), filterInput.getText());

    if (pick.getType() == CellOrAnimation::cellPair)
        cellList.setSelected(pick.getCellPairName());
    else if (pick.getType() == CellOrAnimation::animationDef)
        animationList.setSelected(pick.getAnimationDefName());
    else
        cellList.setSelected(0);
}

void CellOrAnimationWindow::applyPattern()
{
    // An unchanged pick is passed on again, even if the pattern hides it. If the user has selected
    // something else since the last setVars, an empty pick goes in and the first cell that matches
    // is selected.
    setVars(getCellOrAnimation() == shown ? shown : CellOrAnimation());
}

CellOrAnimation CellOrAnimationWindow::getCellOrAnimation() const
{
    CellOrAnimation pick = shown;
    if (cellList.getSelected() >= 0)
        pick.setCellPairName(cellList.getSelectedString());
    else if (animationList.getSelected() >= 0)
        pick.setAnimationDefName(animationList.getSelectedString());
    return pick;
}
