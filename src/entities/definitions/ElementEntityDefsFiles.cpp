/*
 * Saves and loads the definitions' sizes, mouth, reticle, shadow and shapes, as XML and as a
 * smaller binary file. Both formats go through Intersections: intersectionsOf copies an entity's
 * values into it, describe names each field to a reader or writer, and applyTo puts the values
 * back. Shapes travel beside it, three lists in XML but only the collision shapes in binary. The
 * XML reader starts each entry from default values, while the binary reader starts from the
 * definition's present ones, so that what the binary file leaves out survives.
 */
#include "entities/definitions/ElementEntityDefs.h"

#include "core/files/BinaryFile.h"
#include "core/files/FileAttributes.h"
#include "core/files/Pathnames.h"
#include "core/files/XmlDocument.h"
#include "entities/ElementEntity.h"
#include "entities/look/Cells.h"
#include "graphics/images/ImageMaps.h"
#include "world/physics/ShapeDefs.h"

#include <algorithm>

using BGUI::BinaryFile;
using BGUI::XmlElement;

namespace {

std::string intersectionsPath(const char* extension)
{
    return BGUI::Pathnames::instance().getEditableAssets() + "entityintersections" + extension;
}

// One definition's entry, without its name and shapes. The initial values stand for missing
// attributes.
struct Intersections {
    double coverage = 0.5;
    int naturalWidth = 0;
    int naturalHeight = 0;
    double aspectRatio = 1;
    double naturalDiameter = 1;

    BGUI::Vector2d stomach;
    BGUI::Vector2d mouthEntry;
    bool overrideReticle = false;
    WorldBox reticle = {0.5, 0.5, 0.5, 0.5};

    std::string shadowType;
    std::string shadowCell;
    double shadowOpacity = 0.3;
    BGUI::Vector2d shadowSourceOffset;
    BGUI::Vector2d shadowOffset;
    double shadowWidth = 1;
    double shadowHeight = 1;
    bool rotateShadow = false;

    // The binary file leaves out the mouth and the reticle.
    template <class Attributes>
    void describe(const Attributes& attributes, bool isWhole)
    {
        // One list of calls serves both directions and both formats. The binary fields follow one
        // another in this order, so moving or adding a call changes the layout that existing files
        // must match.
        attributes.value("coverage", coverage);
        attributes.value("natwidth", naturalWidth);
        attributes.value("natheight", naturalHeight);
        attributes.value("ar", aspectRatio);
        attributes.value("natdiam", naturalDiameter);
        if (isWhole) {
            attributes.value("stomachx", stomach.x);
            attributes.value("stomachy", stomach.y);
            attributes.value("mouthentryx", mouthEntry.x);
            attributes.value("mouthentryy", mouthEntry.y);
            attributes.value("overret", overrideReticle);
        }
        // Tests the flag that the line above may just have read, so the flag must stay ahead of
        // the box. An entry without the override carries no box.
        if (isWhole && overrideReticle) {
            attributes.value("retleft", reticle.left);
            attributes.value("rettop", reticle.top);
            attributes.value("retright", reticle.right);
            attributes.value("retbottom", reticle.bottom);
        }
        attributes.value("shadowtype", shadowType);
        attributes.value("shadowshape", shadowCell);
        attributes.value("shadopacity", shadowOpacity);
        attributes.value("shadsourceoffx", shadowSourceOffset.x);
        attributes.value("shadsourceoffy", shadowSourceOffset.y);
        attributes.value("shadoffx", shadowOffset.x);
        attributes.value("shadoffy", shadowOffset.y);
        attributes.value("shadwidth", shadowWidth);
        attributes.value("shadheight", shadowHeight);
        attributes.value("rotshadwithent", rotateShadow);
    }
};

Intersections intersectionsOf(const ElementEntity& entity)
{
    const BGUI::ImageMapCellPair* const shadow = entity.getShadowPair();
    // Designated initializers must follow the order in which the fields are declared. An entity
    // without a shadow cell gets an empty cell name.
    return {
        .coverage = entity.getAreaCoverage(),
        .naturalWidth = entity.getNaturalWidth(),
        .naturalHeight = entity.getNaturalHeight(),
        .aspectRatio = entity.getAspectRatio(),
        .naturalDiameter = entity.getNaturalDiameter(),
        .stomach = entity.getStomachPos(),
        .mouthEntry = entity.getMouthEntryPos(),
        .overrideReticle = entity.getOverrideReticle(),
        .reticle = entity.getReticlePos(),
        .shadowType = ElementEntity::shadowTypeIntToString(entity.getShadowType()),
        .shadowCell = shadow ? BGUI::ImageMaps::instance().getPairName(shadow) : "",
        .shadowOpacity = entity.getShadowOpacity(),
        .shadowSourceOffset = entity.getShadowSourceOffsetEnt(),
        .shadowOffset = entity.getShadowOffsetEnt(),
        .shadowWidth = entity.getShadowWidthEnt(),
        .shadowHeight = entity.getShadowHeightEnt(),
        .rotateShadow = entity.getRotateShadowWithEntity(),
    };
}

// Height divided by width, from the reticle box when it overrides and has a width, else from the
// natural size. A box from 0.2 to 0.8 across and 0.3 to 0.6 down gives 0.3 / 0.6 = 0.5.
double reticleAspectRatioOf(const ElementEntity& entity)
{
    const WorldBox& box = entity.getReticlePos();
    if (entity.getOverrideReticle() && box.right != box.left)
        return (box.bottom - box.top) / (box.right - box.left);
    // Without the cast, 100 / 200 would be an integer division and give 0 instead of 0.5.
    return static_cast<double>(entity.getNaturalHeight()) / entity.getNaturalWidth();
}

void applyTo(ElementEntity& entity, const Intersections& values)
{
    entity.setAreaCoverage(values.coverage);
    entity.setNaturalWidth(values.naturalWidth);
    entity.setNaturalHeight(values.naturalHeight);
    entity.setAspectRatio(values.aspectRatio);
    entity.setNaturalDiameter(values.naturalDiameter);
    entity.setStomachPos(values.stomach);
    entity.setMouthEntryPos(values.mouthEntry);
    entity.setOverrideReticle(values.overrideReticle);
    // Without the override the entity keeps the box it has, since the values then hold no box read
    // from a file.
    if (values.overrideReticle)
        entity.setReticlePos(values.reticle);
    // Reads the entity back, so it must follow the setters of the natural size, the override and
    // the box.
    entity.setReticleAspectRatio(reticleAspectRatioOf(entity));

    entity.setShadowType(ElementEntity::shadowTypeStringToInt(values.shadowType));
    entity.setShadowPair(findCell(values.shadowCell));
    entity.setShadowOpacity(values.shadowOpacity);
    entity.setShadowSourceOffsetEnt(values.shadowSourceOffset);
    entity.setShadowOffsetEnt(values.shadowOffset);
    entity.setShadowWidthEnt(values.shadowWidth);
    entity.setShadowHeightEnt(values.shadowHeight);
    entity.setRotateShadowWithEntity(values.rotateShadow);
}

// Ties an XML child element to the getter of the list that it holds, so that reading and writing
// loop over one table.
struct ShapeList {
    const char* name;
    ShapeDefs& (ElementEntity::*get)() const;
    bool isPhysical; // its polygons keep to the corners that Box2D takes
};

constexpr ShapeList shapeLists[] = {
    {"collisionshapes", &ElementEntity::getCollisionShapes, true},
    {"mouthshapes", &ElementEntity::getMouthShapes, true},
    {"helperarrowshapes", &ElementEntity::getHelperArrowShapes, false},
};

void readDefinition(XmlElement& element, ElementEntity& definition)
{
    // Starts from the defaults and not from the definition, so a missing coverage becomes 0.5
    // whatever the definition had.
    Intersections values;
    values.describe(BGUI::AttributeReader(element), true);
    applyTo(definition, values);

    for (const ShapeList& list : shapeLists) {
        // Starts the search again for each list, so the child elements may come in any order. Only
        // the first child of a name is read.
        element.resetIterateChildren();
        if (XmlElement child = element.iterateChildren(list.name))
            (definition.*list.get)().readXML(child, list.isPhysical);
    }
    definition.createRoundedHelperArrowShapes();
}

XmlElement writeDefinition(const ElementEntity& definition)
{
    XmlElement element("entitydef");
    element.setAttribute("name", definition.getName());
    intersectionsOf(definition).describe(BGUI::AttributeWriter(element), true);

    for (const ShapeList& list : shapeLists) {
        XmlElement child(list.name);
        (definition.*list.get)().writeXML(child);
        element.insertEndChild(child);
    }
    return element;
}

// Both writers leave out a definition that uses another's values.
bool hasOwnEntry(const ElementEntityDefs::Definitions::value_type& entry)
{
    return !entry.second->getUseOthersInterVars();
}

}

bool ElementEntityDefs::readIntersectionsXML()
{
    // Done before the file is opened, so after a failed load every definition is left with empty
    // lists, as is one without an entry.
    for (const auto& [name, definition] : definitions)
        definition->resetShapes();

    BGUI::XmlDocument document;
    if (!document.loadFile(intersectionsPath(".xml")))
        return false;

    XmlElement root = document.getRoot();
    while (XmlElement element = root.iterateChildren("entitydef")) {
        std::string name;
        element.queryStringAttribute("name", name);
        if (const std::shared_ptr<ElementEntity> definition = getDef(name))
            readDefinition(element, *definition);
    }
    return true;
}

bool ElementEntityDefs::writeIntersectionsXML() const
{
    XmlElement root("entityintersections");
    for (const auto& entry : definitions)
        if (hasOwnEntry(entry))
            root.insertEndChild(writeDefinition(*entry.second));

    BGUI::XmlDocument document;
    document.setRoot(root);
    return document.saveFile(intersectionsPath(".xml"));
}

bool ElementEntityDefs::readIntersectionsBinary()
{
    constexpr std::size_t leastBytes = 100; // of a record

    BinaryFile file;
    if (!file.openReadFile(intersectionsPath(".bin")))
        return false;

    file.readInt(); // the version
    const int count = file.readCount(leastBytes);
    for (int i = 0; i < count && !file.hasFailed(); ++i) {
        // A record for an unknown name is still read to its end, because the next one starts
        // there.
        const std::shared_ptr<ElementEntity> definition = getDef(file.readString());
        // Mouth and reticle aren't in the record, and applyTo sets them all the same. Starting
        // from the definition's own values keeps them unchanged.
        Intersections values = definition ? intersectionsOf(*definition) : Intersections();
        values.describe(BGUI::FieldReader(file), false);
        ShapeDefs shapes;
        shapes.readBinary(file, true);

        // A record that broke off is dropped whole; those before it stay applied.
        if (definition && !file.hasFailed()) {
            applyTo(*definition, values);
            definition->getCollisionShapes() = std::move(shapes);
        }
    }
    return file.close();
}

bool ElementEntityDefs::writeIntersectionsBinary() const
{
    constexpr int version = 0;

    BinaryFile file;
    if (!file.openWriteFile(intersectionsPath(".bin")))
        return false;

    file.writeInt(version);
    // Must count with the same test as the loop below, since the reader takes this many records.
    file.writeInt(static_cast<int>(std::ranges::count_if(definitions, hasOwnEntry)));
    for (const auto& entry : definitions) {
        if (!hasOwnEntry(entry))
            continue;
        // Name, fields, shapes: the order in which readIntersectionsBinary takes them.
        file.writeString(entry.first);
        intersectionsOf(*entry.second).describe(BGUI::FieldWriter(file), false);
        entry.second->getCollisionShapes().writeBinary(file);
    }
    return file.close();
}
