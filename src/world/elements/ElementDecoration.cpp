/*
 * Holds a picture with its placement, clip, flips and colour, and stores them as XML or as a
 * compact binary record. Choosing a picture builds a new sprite, which setSprite can later replace
 * with a shared one, so draw loads the sprite with this decoration's values. After a change of
 * width or a readXML, calcOtherVars has to bring the radius into line. Binary records build on the
 * ones before them through LevelRecords, so they must be read in the order in which they were
 * written.
 */
#include "world/elements/ElementDecoration.h"

#include "core/files/BinaryFile.h"
#include "core/files/FileAttributes.h"
#include "core/math/Numbers.h"
#include "graphics/SpriteToScreen.h"
#include "graphics/images/ImageMaps.h"
#include "graphics/sprites/AnimationDefs.h"
#include "world/LevelRecords.h"

#include <cmath>
#include <cstdint>

namespace {

// How a record names its picture.
enum PictureCode : unsigned char { sameCell, newCell, newAnimation, noPicture };

// Lengths and angles are stored in hundredths.
int toRecord(double value)
{
    // Finer detail is lost: 1.234 is stored as 123 and comes back as 1.23.
    return BGUI::roundToInt(100 * value);
}
double fromRecord(int hundredths)
{
    return hundredths * 0.01;
}

// Returns the picture at this index of the file's table, or null.
const BGUI::ImageMapCellPair* cellAt(const LevelRecords& records, int index)
{
    // The index can be -1, which readPicture sets after an animation, or can come straight from
    // the file, so both ends are checked.
    const bool isThere = index >= 0 && index < static_cast<int>(records.cells.size());
    return isThere ? records.cells[index] : nullptr;
}

// Limits two opposite clips. Negative clips show more than the cell, up to a limit.
void fit(int& first, int& second, int size)
{
    constexpr int least = -65536;
    // The sum is taken in 64 bits, since two large clips could overflow an int. For a size of 100,
    // clips of 60 and 50 add up to 110 and both become 0, while -20 and 110 add up to 90 and stay.
    if (first < least || second < least || std::int64_t(first) + second > size) {
        first = 0;
        second = 0;
    }
}

}

std::string ElementDecoration::getDebugName() const
{
    const CellOrAnimation shown = getCellOrAnimation();
    return "Decoration " + shown.getCellPairName() + shown.getAnimationDefName();
}

void ElementDecoration::setCellOrAnimation(const CellOrAnimation& shown)
{
    // A value of neither type leaves the current picture as it is.
    if (shown.getType() == CellOrAnimation::cellPair)
        setImageName(shown.getCellPairName());
    else if (shown.getType() == CellOrAnimation::animationDef)
        setAnimationName(shown.getAnimationDefName());
}

void ElementDecoration::setImageName(const std::string& cellPairName)
{
    setImagePair(BGUI::ImageMaps::instance().getPair(cellPairName));
}

void ElementDecoration::setImagePair(const BGUI::ImageMapCellPair* pair)
{
    // Otherwise getCellOrAnimation could still report the old animation's name along with the new
    // cell.
    animationName.clear();
    if (!pair) {
        setOwnSprite(nullptr);
        return;
    }
    const auto own = std::make_shared<BGUI::Sprite>();
    own->setImageMap(pair->imageMap);
    own->setCell(pair->cell);
    setOwnSprite(own);
}

void ElementDecoration::setAnimationName(const std::string& animationDefName)
{
    // Stored before the lookup, so that the name survives when there is no such definition and
    // getCellOrAnimation can fall back on it.
    animationName = animationDefName;
    const std::shared_ptr<BGUI::AnimationDef> definition =
        BGUI::AnimationDefs::get(animationDefName);
    if (!definition) {
        setOwnSprite(nullptr);
        return;
    }
    const auto own = std::make_shared<BGUI::Sprite>();
    own->playAnimation(definition, 1, nullptr);
    setOwnSprite(own);
}

void ElementDecoration::setOwnSprite(const std::shared_ptr<BGUI::Sprite>& newSprite)
{
    setSprite(newSprite);
    // The flag may still be set from a shared sprite that this one replaces. setSprite leaves it
    // alone, so whoever passes in a shared sprite has to set it separately.
    centralAnimUpdate = false;
}

void ElementDecoration::setSprite(const std::shared_ptr<BGUI::Sprite>& newSprite)
{
    sprite = newSprite;
    // The new picture may be smaller than the one that the clip was set for.
    fitClip();
}

// An animation that was renamed has its new name.
CellOrAnimation ElementDecoration::getCellOrAnimation() const
{
    // The sprite's own answer comes first. The stored name only fills in when there is no sprite
    // or the sprite names no animation.
    CellOrAnimation shown = sprite ? sprite->getCellOrAnimation() : CellOrAnimation();
    if (!animationName.empty() && shown.getAnimationDefName().empty())
        shown.setAnimationDefName(animationName);
    return shown;
}

void ElementDecoration::setNaturalWidth()
{
    if (sprite)
        setWidth(sprite->getLargestSourceWidth());
}

void ElementDecoration::calcOtherVars()
{
    // With a width of 50 and a source of 200 by 100, the height becomes 25 and the radius about
    // 27.95. Without a source width the height stays, which also avoids a division by zero.
    const int sourceWidth = sprite ? sprite->getLargestSourceWidth() : 0;
    if (sourceWidth > 0)
        height = width * sprite->getLargestSourceHeight() / sourceWidth;
    calcRadius();
}

void ElementDecoration::calcRadius()
{
    // Half the diagonal, so the box around the decoration covers it at any angle and turning it
    // needs no new radius.
    radius = std::hypot(width, height) / 2;
}

void ElementDecoration::setClip(int left, int top, int right, int bottom)
{
    clip = {left, top, right, bottom};
    fitClip();
}

void ElementDecoration::fitClip()
{
    // Without a sprite there is no size to compare with. The clip is kept as it is and checked
    // when setSprite brings a picture.
    if (!sprite)
        return;
    // Each pair is judged by itself, so a bad horizontal clip leaves the vertical one alone. The
    // reset is lasting: a larger picture later doesn't bring the old clip back.
    fit(clip.left, clip.right, sprite->getLargestSourceWidth());
    fit(clip.top, clip.bottom, sprite->getLargestSourceHeight());
}

// Sets all of the sprite's values each time, because other decorations may share it.
void ElementDecoration::draw(const SpriteToScreen& mapping)
{
    if (!sprite)
        return;
    sprite->setPos(pos);
    sprite->angle = angle;
    sprite->setClipSource(true, clip.left, clip.top, clip.right, clip.bottom);
    sprite->setFlip(flipX, flipY);
    sprite->setWidth(width);
    sprite->setBlitColour(colour.r, colour.g, colour.b,
                          static_cast<float>(colour.a * mapping.getOpacity()));
    sprite->draw(mapping);
}

void ElementDecoration::setNeededImages()
{
    if (sprite)
        sprite->setNeededImages();
}

void ElementDecoration::countPairUse(BGUI::CellPairCounts& counts) const
{
    if (sprite)
        sprite->countPairUse(counts);
}

void ElementDecoration::countPairMaxWidth(BGUI::CellPairWidths& widths) const
{
    if (!sprite)
        return;
    sprite->setWidth(width); // it may never have been drawn
    sprite->countPairMaxWidth(widths);
}

// One list serves both directions: readXML passes a mutable decoration with a reader, writeXML a
// const one with a writer. A field added here is both loaded and saved.
template <class Self, class Attributes>
void ElementDecoration::describe(Self& self, const Attributes& attributes)
{
    attributes.value("posx", self.pos.x);
    attributes.value("posy", self.pos.y);
    attributes.value("angle", self.angle);
    attributes.value("flipx", self.flipX);
    attributes.value("flipy", self.flipY);
    attributes.value("clipleft", self.clip.left);
    attributes.value("clipright", self.clip.right);
    attributes.value("cliptop", self.clip.top);
    attributes.value("clipbottom", self.clip.bottom);
    attributes.colour(self.colour);
    attributes.value("width", self.width);
    attributes.value("height", self.height);
}

void ElementDecoration::readXML(BGUI::XmlElement& element)
{
    std::string cellPairName, animationDefName;
    element.queryStringAttribute("cell", cellPairName);
    element.queryStringAttribute("anim", animationDefName);
    // An animation wins if both names are present. With neither, the decoration keeps the picture
    // it has.
    if (!animationDefName.empty())
        setAnimationName(animationDefName);
    else if (!cellPairName.empty())
        setImageName(cellPairName);

    pos = {0, 0};
    describe(*this, BGUI::AttributeReader(element));
    // The clip was filled in directly, not through setClip, so it is checked here, once the
    // picture and all four sides are known.
    fitClip();
    colour.setColour(colour.r, colour.g, colour.b, colour.a); // into its limits
    Element::readXML(element);
}

void ElementDecoration::writeXML(BGUI::XmlElement& element) const
{
    const CellOrAnimation shown = getCellOrAnimation();
    if (shown.getType() == CellOrAnimation::cellPair)
        element.setAttribute("cell", shown.getCellPairName());
    else if (shown.getType() == CellOrAnimation::animationDef)
        element.setAttribute("anim", shown.getAnimationDefName());
    describe(*this, BGUI::AttributeWriter(element));
    Element::writeXML(element);
}

void ElementDecoration::readPicture(BGUI::BinaryFile& file, LevelRecords& records)
{
    switch (file.readUnsignedChar()) {
    case newCell:
        // Remembered even if the table has no such index, so that later sameCell records refer to
        // the same number as in the writer.
        records.lastCell = file.readInt();
        [[fallthrough]];
    case sameCell:
        setImagePair(cellAt(records, records.lastCell));
        break;
    case newAnimation:
        // Must match writePicture, which also forgets the cell at an animation. Starting from -1,
        // the pictures cell 4, cell 4, an animation and cell 4 are stored as newCell, sameCell,
        // newAnimation and newCell. A record without a picture leaves lastCell alone on both
        // sides.
        records.lastCell = -1;
        setAnimationName(file.readString());
        // The record still loads without a sprite. The name is reported and also kept in the
        // decoration.
        if (!sprite)
            records.addUnknown("animation", animationName);
        break;
    default:
        // Covers noPicture and any code that isn't known.
        setImagePair(nullptr);
    }
}

void ElementDecoration::writePicture(BGUI::BinaryFile& file, LevelRecords& records) const
{
    const CellOrAnimation shown = getCellOrAnimation();
    // The result counts only if a cell is shown. A cell that is missing from the table has no
    // index to store and is written as noPicture.
    const auto cell = records.cellIndices.find(shown.getCellPairName());
    if (shown.getType() == CellOrAnimation::animationDef) {
        records.lastCell = -1;
        file.writeUnsignedChar(newAnimation);
        file.writeString(shown.getAnimationDefName());
    } else if (shown.getType() != CellOrAnimation::cellPair || cell == records.cellIndices.end()) {
        file.writeUnsignedChar(noPicture);
    } else if (cell->second == records.lastCell) {
        file.writeUnsignedChar(sameCell);
    } else {
        records.lastCell = cell->second;
        file.writeUnsignedChar(newCell);
        file.writeInt(cell->second);
    }
}

void ElementDecoration::readBinary(BGUI::BinaryFile& file, LevelRecords& records)
{
    readPicture(file, records);
    // Must run after readPicture, as the fields have no names and follow the order of writeBinary.
    pos.x = fromRecord(LevelRecords::advance(records.lastPosX, file.readInt()));
    pos.y = fromRecord(LevelRecords::advance(records.lastPosY, file.readInt()));
    angle = fromRecord(file.readInt());

    const bool isPlain = file.readUnsignedChar() == 0;
    // The test of isPlain comes first so that nothing is read for a plain record, which has no
    // flip or clip values after its flag.
    flipX = !isPlain && file.readBoolean();
    flipY = !isPlain && file.readBoolean();
    // A plain record carries no clip, so one left from before must go.
    clip = {};
    if (!isPlain) {
        clip.left = file.readInt();
        clip.right = file.readInt();
        clip.top = file.readInt();
        clip.bottom = file.readInt();
        fitClip();
    }

    colour.readBinary(file);
    width = fromRecord(file.readInt());
    height = fromRecord(file.readInt());
    // The height comes from the record and not from the picture's proportions, so only the radius
    // is left to compute.
    calcRadius();
    setDrawPriority(LevelRecords::advance(records.lastPriority, file.readInt()));
}

void ElementDecoration::writeBinary(BGUI::BinaryFile& file, LevelRecords& records) const
{
    writePicture(file, records);
    // Rounded before the difference is taken, so rounding errors don't add up from record to
    // record. If the last x was 1000, a position of 10.5 becomes 1050 and 50 is written.
    file.writeInt(LevelRecords::difference(records.lastPosX, toRecord(pos.x)));
    file.writeInt(LevelRecords::difference(records.lastPosY, toRecord(pos.y)));
    file.writeInt(toRecord(angle));

    // Any flip or nonzero clip makes the record store all six values. readBinary relies on this
    // flag to know whether they follow.
    const bool isPlain = !flipX && !flipY && !clip.left && !clip.right && !clip.top && !clip.bottom;
    file.writeUnsignedChar(isPlain ? 0 : 1);
    if (!isPlain) {
        file.writeBoolean(flipX);
        file.writeBoolean(flipY);
        file.writeInt(clip.left);
        file.writeInt(clip.right);
        file.writeInt(clip.top);
        file.writeInt(clip.bottom);
    }

    colour.writeBinary(file);
    file.writeInt(toRecord(width));
    file.writeInt(toRecord(height));
    file.writeInt(LevelRecords::difference(records.lastPriority, getDrawPriority()));
}

std::shared_ptr<Element> ElementDecoration::clone() const
{
    // The copy shares the sprite until either one is given another. That works because draw sets
    // the sprite's values anew each time.
    return std::make_shared<ElementDecoration>(*this);
}
