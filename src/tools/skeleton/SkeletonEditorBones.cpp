/*
 * Edits the bones of the current skeleton and the cells on them, and keeps both lists in step with
 * the pose. Adding or removing a bone or cell changes the skeleton first and then calls
 * rebuildPose, which drops the old bone states and fills the bone list again. Choosing a row leads
 * to activateSkeletonBone, which refreshes the name, the flags and the cell list. The draw order
 * spans the cells of the whole skeleton and is renumbered from 0 when a cell is moved or removed.
 */
#include "tools/skeleton/SkeletonEditor.h"

#include "core/math/RandomNumbers.h"
#include "core/text/Text.h"
#include "graphics/images/ImageMaps.h"

using namespace BGUI;

namespace {

// The bone's name, indented by its depth below the root's children.
std::string rowOf(const SkeletonBone& bone)
{
    // Depth 1 gives no indent, depth 3 gives 8 spaces. A depth of 0 would wrap round to a huge
    // count, so the bone must lie below the root.
    return std::string(4 * std::size_t(bone.getDepth() - 1), ' ') + bone.getName();
}

}

void SkeletonEditor::addBoneWidgets()
{
    addLabel("Bones:", {5, 63});
    boneList = &widgets.addList("bones", {5, 83}, 250, 250, [this] { activateSkeletonBone(); });
    widgets.addButton("Add", {5, 337}, 80, [this] { addBone(); }).setName("Add Bone");
    widgets.addButton("Remove", {87, 337}, 80, [this] { removeBone(); }).setName("Remove Bone");
    addLabel("Bone Name:", {5, 373});
    boneNameInput = &widgets.addInput("Bone Name:", {95, 373}, 160);

    const auto addFlag = [this](const char* caption, int y, void (SkeletonBone::*set)(bool)) {
        CheckBox& box = addCheckBox(caption, {5, y});
        // One handler serves both flags, as `set` says which setter to call. The box belongs to
        // the widgets, so the reference outlives this function.
        widgets.setAction(box, [this, &box, set] {
            if (SkeletonBone* bone = getSelectedBone()) {
                (bone->*set)(box.getSelected());
                markChanged();
            }
        });
        return &box;
    };
    translationOnlyBox = addFlag("Translation Only", 408, &SkeletonBone::setTranslationOnly);
    triggerBox = addFlag("Trigger", 505, &SkeletonBone::setIsTrigger);
}

void SkeletonEditor::addCellWidgets(int x)
{
    const int x2 = x + 126;
    addLabel("Cells:", {x, 290});
    cellList = &widgets.addList("cells", {x, 310}, 250, 80);
    cellSelector = &widgets.add<CellSelector>({x, 394});
    widgets.addButton("Add", {x, 420}, 124, [this] { addCell(); }).setName("Add Cell");
    widgets.addButton("Remove", {x2, 420}, 124, [this] { removeCell(); }).setName("Remove Cell");
    widgets.addButton("Move Up", {x, 445}, 124, [this] { moveInDrawOrder(1); });
    widgets.addButton("Move Back", {x2, 445}, 124, [this] { moveInDrawOrder(-1); });
    widgets.addButton("ChangeToCell", {x, 470}, 124, [this] { changeToCell(); });
    widgets.addButton("SetDefault", {x2, 470}, 124, [this] {
        if (ImageBoneLink* link = getSelectedBoneLink())
            setDefaultPos({link});
    });
}

// Makes the pose and the list of bones anew. Without a bone to select, the same row stays selected.
void SkeletonEditor::rebuildPose(const SkeletonBone* boneToSelect)
{
    int selectedRow = boneList->getSelected();
    drag = {};
    // The selection points into the old pose, so it goes before the pose is built anew. With it
    // empty, applyBoneName also can't touch a bone that removeBone has just taken out.
    selectedBoneState = nullptr;
    boneRows.clear();
    boneList->clear();

    pose.buildFromSkeleton();
    if (SkeletonBoneState* root = pose.getRootBoneState())
        root->getBoneVector(boneRows);
    for (const SkeletonBoneState* state : boneRows) {
        // The number of rows so far is the row that this bone is about to get.
        if (&state->getBone() == boneToSelect)
            selectedRow = boneList->getNumItems();
        boneList->addItem(rowOf(state->getBone()));
    }
    boneList->setSelected(selectedRow);
}

// Follows the selection of the list.
void SkeletonEditor::activateSkeletonBone()
{
    applyBoneName(); // of the bone that was selected until now
    const int row = boneList->getSelected();
    // boneRows has one state for each row, in the same order, so the row is also the index.
    selectedBoneState = row >= 0 ? boneRows[row] : nullptr;

    const SkeletonBone* bone = getSelectedBone();
    boneNameInput->setText(bone ? bone->getName() : "");
    translationOnlyBox->setSelected(bone && bone->getTranslationOnly());
    triggerBox->setSelected(bone && bone->getIsTrigger());
    repopulateCellListBox(-1);
}

SkeletonBone* SkeletonEditor::getSelectedBone() const
{
    return selectedBoneState ? &selectedBoneState->getBone() : nullptr;
}

// Takes the typed name unless it is empty or in use.
void SkeletonEditor::applyBoneName()
{
    SkeletonBone* bone = getSelectedBone();
    if (!bone || boneNameInput->getText() == bone->getName())
        return;

    const std::string name = trimmed(boneNameInput->getText());
    // The lookup finds the bone itself as well: "leg " is trimmed to "leg", counts as in use, and
    // only the text is put right.
    if (!name.empty() && !getSkeleton()->getBone(name)) {
        // The list is told which row to change by its old text, so that is made before the name
        // changes.
        const std::string oldRow = rowOf(*bone);
        bone->setName(name);
        boneList->changeItem(oldRow, rowOf(*bone));
        markChanged();
    }
    boneNameInput->setText(bone->getName());
}

void SkeletonEditor::addBone()
{
    if (!getSkeleton())
        return;

    SkeletonBone* parent = selectedBoneState ? getSelectedBone() : getSkeleton()->getRootBone();
    if (parent->getDepth() >= SkeletonBone::deepest) {
        confirmWindow.tell("A skeleton can't have more than " + intToString(SkeletonBone::deepest) +
                           " bones in a row.");
        return;
    }

    // Counts up from a random start to the first free name: from 998, with bone998 and bone999
    // taken, it arrives at bone1000.
    int number = randomInt(0, 999);
    while (getSkeleton()->getBone("bone" + intToString(number)))
        ++number;
    auto bone = std::make_unique<SkeletonBone>();
    bone->setName("bone" + intToString(number));
    bone->setBaseLength(100);
    rebuildPose(&parent->addBone(std::move(bone)));
    markChanged();
}

void SkeletonEditor::removeBone()
{
    const SkeletonBone* bone = getSelectedBone();
    if (!bone || !bone->getChildren().empty())
        return;
    // Until rebuildPose has run, the selection still refers to the removed bone, so nothing may
    // use it in between.
    bone->getParentBone()->removeBone(*bone);
    rebuildPose(nullptr);
    markChanged();
}

ImageBoneLink* SkeletonEditor::getSelectedBoneLink() const
{
    // The list is filled in the order of getCell, so a row number is also a cell index.
    const int row = cellList->getSelected();
    return selectedBoneState && row >= 0 ? &getSelectedBone()->getCell(row) : nullptr;
}

void SkeletonEditor::repopulateCellListBox(int rowToSelect)
{
    cellList->clear();
    const SkeletonBone* bone = getSelectedBone();
    for (int i = 0; bone && i < bone->getNumCells(); ++i)
        cellList->addItem(bone->getCell(i).cellName);
    cellList->setSelected(rowToSelect);
}

std::vector<ImageBoneLink*> SkeletonEditor::getOrderedLinks() const
{
    std::vector<ImageBoneLink*> links;
    if (getSkeleton())
        getSkeleton()->getOrderedBoneLinks(links);
    return links;
}

// Numbers the links by their place: priorities 0, 4, 9 become 0, 1, 2. The list must hold all
// links of the skeleton, or those left out could share numbers with the rest. Only a priority that
// differs marks a change.
void SkeletonEditor::setDrawOrder(const std::vector<ImageBoneLink*>& links)
{
    for (int place = 0; place < std::ssize(links); ++place)
        if (std::exchange(links[place]->drawPriority, place) != place)
            markChanged();
}

void SkeletonEditor::addCell()
{
    const ImageMaps& maps = ImageMaps::instance();
    const std::string name = trimmed(cellSelector->getText());
    SkeletonBone* bone = getSelectedBone();
    if (!bone || !maps.pairExists(name))
        return;

    const std::vector<ImageBoneLink*> links = getOrderedLinks();
    // The last link has the highest priority and the new cell goes one above it: after 4 comes 5.
    // The first cell of a skeleton gets 0.
    bone->addCell(maps.getPair(name),
                  links.empty() ? 0 : roundToInt(links.back()->drawPriority + 1.0));
    rebuildPose(bone);
    cellList->setSelected(bone->getNumCells() - 1);
    markChanged();
}

void SkeletonEditor::removeCell()
{
    if (const ImageBoneLink* link = getSelectedBoneLink()) {
        SkeletonBone* bone = getSelectedBone();
        bone->removeCell(*link);
        rebuildPose(bone);
        markChanged();
    }
    // Closes the gap: 0, 1, 2 without the middle one leaves 0, 2, which becomes 0, 1. The links
    // are fetched only now, so that the removed one isn't among them.
    setDrawOrder(getOrderedLinks());
}

void SkeletonEditor::changeToCell()
{
    const std::string name = trimmed(cellSelector->getText());
    ImageBoneLink* link = getSelectedBoneLink();
    if (!link || !ImageMaps::instance().pairExists(name))
        return;
    link->setCell(name);
    setDefaultPos({link});
    // The rows show cell names, so they are filled again with the same row selected. The change
    // was already marked by setDefaultPos.
    repopulateCellListBox(cellList->getSelected());
}

void SkeletonEditor::moveInDrawOrder(int places)
{
    std::vector<ImageBoneLink*> links = getOrderedLinks();
    // Without a selected cell the search stops at the end, and the check below returns. The
    // neighbour to swap with may belong to another bone.
    const auto from = std::ranges::find(links, getSelectedBoneLink()) - links.begin();
    const auto to = from + places;
    if (from == std::ssize(links) || to < 0 || to >= std::ssize(links))
        return;
    std::swap(links[from], links[to]);
    setDrawOrder(links);
}

void SkeletonEditor::setDefaultPos(const std::vector<ImageBoneLink*>& links)
{
    for (ImageBoneLink* link : links) {
        SkeletonBone::setToDefaultPos(*link);
        markChanged();
    }
}
