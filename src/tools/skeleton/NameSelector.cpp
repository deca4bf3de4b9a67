/*
 * A text input with a list of matches beneath it. While `sinceTyped` holds a time, updateSelf adds
 * to it and, after a short wait, has showMatches fill the list from the search of the derived
 * class. Choosing a row or losing the keyboard leads to enter, which ends the wait, hides the list
 * and runs `onEntered`.
 */
#include "tools/skeleton/NameSelector.h"

#include "core/Display.h"
#include "core/time/Timer.h"
#include "graphics/images/ImageMaps.h"
#include "graphics/skeleton/SkeletonManager.h"
#include "graphics/text/Font.h"

using namespace BGUI;

NameSelector::NameSelector(const std::string& name, int width)
{
    setName(name);
    setFont(FontSlot::menu);
    setPixWidth(width);
    setScrolling(true);
    setListener(this);

    listBox.setName(name + "list");
    listBox.setFont(FontSlot::menu);
    listBox.addColumn(0, 1000, alignLeft);
    listBox.setAlwaysOnTop(true);
    listBox.setVisible(false);
    listBox.setListener(this);
}

// The list becomes a sibling of the input, not its child, so showMatches can place it from the
// input's own position.
void NameSelector::setParent(Window* newParent)
{
    TextInput::setParent(newParent);
    if (newParent)
        newParent->addWindow(&listBox);
}

void NameSelector::updateSelf()
{
    constexpr double searchDelay = 0.3; // seconds

    TextInput::updateSelf();
    if (std::exchange(itemChosen, false))
        setActiveWholePath(); // the press on the list has taken the keyboard
    // An active list counts as having the keyboard. Otherwise a press on it would enter the
    // unfinished text before a row is chosen.
    const bool hasKeyboard = isActive() || (listBox.isVisible() && listBox.isActive());
    // True only in the update in which the keyboard is lost, as the old state is read and replaced
    // in one step.
    if (std::exchange(hadKeyboard, hasKeyboard) && !hasKeyboard)
        enter();
    // With steps of 0.125 seconds the sum passes 0.3 at the third update. showMatches clears the
    // time, so one wait gives one search.
    if (sinceTyped && (*sinceTyped += Timer::dt) > searchDelay)
        showMatches();
}

void NameSelector::showMatches()
{
    sinceTyped.reset();
    listBox.clear();
    for (const std::string& name : search())
        listBox.addItem(name);

    // Five rows of 16 pixels need 82. If only 50 are left below the input, the list gets 50.
    const int height = listBox.getNumItems() * listBox.getFont()->getHeightPix() + 2;
    listBox.setPixSize(getPixWidth(), std::min(height, display.height - getBottom()));
    listBox.setPixAlPos(getPixPosX(), getPixPosY() + getPixHeight());
    listBox.setVisible(true);
}

// A remark in parentheses is not a part of the name.
void NameSelector::itemSelected(Window*, int index)
{
    if (index < 0)
        return;
    const std::string item = listBox.getString(index);
    // "Hero (copy)" becomes "Hero". Without a remark, find returns npos and substr keeps the whole
    // text.
    setText(item.substr(0, item.find(" (")));
    moveCursorToEnd();
    enter();
    itemChosen = true;
}

void NameSelector::enter()
{
    sinceTyped.reset();
    // With this false the next update cannot take the keyboard for just lost, so one entry does
    // not run `onEntered` twice.
    hadKeyboard = false;
    listBox.setVisible(false);
    if (onEntered)
        onEntered();
}

std::vector<std::string> SkeletonSelectorInput::search() const
{
    std::vector<SkeletonManager::SkeletonPtr> skeletons;
    SkeletonManager::instance().getSearchedList(getText(), searchLimit, skeletons);
    std::vector<std::string> names;
    for (const auto& skeleton : skeletons)
        names.push_back(skeleton->getName());
    return names;
}

std::vector<std::string> CellSelector::search() const
{
    std::vector<const ImageMapCellPair*> pairs;
    ImageMaps::instance().getSearchedList(getText(), searchLimit, pairs);
    std::vector<std::string> names;
    for (const ImageMapCellPair* pair : pairs)
        names.push_back(ImageMaps::instance().getPairName(pair));
    return names;
}

std::string trimmed(const std::string& text)
{
    constexpr char whiteSpace[] = " \f\n\r\t\v";
    // For " ab " the first index is 1 and the last is 2, which gives a length of 2. Text of white
    // space alone has no first index and yields an empty string.
    const std::size_t first = text.find_first_not_of(whiteSpace);
    return first == std::string::npos
               ? ""
               : text.substr(first, text.find_last_not_of(whiteSpace) - first + 1);
}
