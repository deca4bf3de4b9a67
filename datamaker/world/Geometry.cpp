/*
 * Makes `entityintersections.xml` from the geometry sources: the size, coverage and shapes of the
 * entity definitions. `Reader` starts a block at a "skeleton" or "picture" line and hands the
 * lines after it to that block. Once the files are read, each block is measured once and written
 * once for each of its definitions. Faults are collected in `problems` with their place, so one
 * run can report several.
 */
#include "core/files/XmlDocument.h"
#include "datamaker/Lines.h"
#include "datamaker/Makers.h"
#include "datamaker/Output.h"
#include "datamaker/Problems.h"
#include "datamaker/world/Figure.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "graphics/images/ImageMaps.h"
#include "graphics/skeleton/SkeletonManager.h"
#include "host/Files.h"
#include "world/physics/ShapeDefCircle.h"
#include "world/physics/ShapeDefConPoly.h"
#include "world/physics/ShapeDefs.h"

#include <cmath>
#include <optional>
#include <set>

namespace datamaker {

namespace fs = std::filesystem;

namespace {

using BGUI::Outline;
using BGUI::Vector2d;
using Shapes = std::vector<std::shared_ptr<ShapeDef>>;

// A pixel counts as covered if its opacity is above these limits.
constexpr int covered = 20;
constexpr int coveredIfTranslucent = 2;

// For the helper arrow outline alone; the pieces of a body keep to `mostFixtureCorners` instead.
constexpr std::size_t outlineCorners = 12;

std::shared_ptr<ShapeDefConPoly> polygonOf(const Outline& corners)
{
    auto polygon = std::make_shared<ShapeDefConPoly>();
    for (const Vector2d& corner : corners)
        polygon->addPoint(corner, false);
    return polygon;
}

// The geometry of the definitions that share one look: a block of lines in a source file. Points are
// kept in art units from the entity's position; the game wants them in natural widths.
class Block {
public:
    explicit Block(Figure figure) : figure(std::move(figure)) {}

    // Returns what is wrong with the line, or an empty text.
    std::string add(Words& words);

    // Needs the block's lines to be complete, since "sway" changes the size and "translucent" the
    // limit for coverage. Has to run before `toXML`, which writes what it finds.
    void measure();
    BGUI::XmlElement toXML(const std::string& definition) const;

    std::vector<std::string> definitions;

private:
    bool readPoint(Words& words, Vector2d& point) const;
    std::string addShape(Words& words, Shapes& shapes) const;
    BGUI::XmlElement toXML(const char* name, const Shapes& shapes) const;

    Figure figure;
    Shapes body, mouth, outline;
    Vector2d mouthEntry, stomach;
    bool isTranslucent = false;
    double coverage = 0;
};

// Takes one keyword and what belongs to it. Words left over are not checked here; `Reader::read`
// reports them.
std::string Block::add(Words& words)
{
    if (words.take("body"))
        return addShape(words, body);
    if (words.take("mouth"))
        return addShape(words, mouth);
    if (words.take("throat"))
        return readPoint(words, mouthEntry) && readPoint(words, stomach) ? ""
                                                                         : words.notUnderstood();
    if (words.take("translucent")) {
        isTranslucent = true;
        return {};
    }
    // The last keyword that is known, so a line that begins with something else also ends here as
    // not understood.
    double sway, ripple, still;
    if (!words.take("sway") || !words.readNumber(sway) || !words.readNumber(ripple) ||
        !words.readNumber(still))
        return words.notUnderstood();
    figure.sway(sway, ripple, still);
    return {};
}

bool Block::readPoint(Words& words, Vector2d& point) const
{
    if (!words.readNumber(point.x) || !words.readNumber(point.y))
        return false;
    // The sources count from the canvas's corner, the block from its middle: on a canvas of 200 by
    // 100, the point 150 20 becomes 50 -30.
    point -= figure.getCanvas() / 2;
    return true;
}

// Adds the shape only after it has passed the checks, so a wrong line leaves the list as it was.
std::string Block::addShape(Words& words, Shapes& shapes) const
{
    if (words.take("circle")) {
        Vector2d centre;
        double radius;
        if (!readPoint(words, centre) || !words.readNumber(radius) || radius <= 0)
            return words.notUnderstood();
        const auto circle = std::make_shared<ShapeDefCircle>();
        circle->setCenter(centre);
        circle->setRadius(radius);
        shapes.push_back(circle);
        return {};
    }

    Outline corners;
    while (!words.atEnd())
        if (!readPoint(words, corners.emplace_back()))
            return words.notUnderstood();
    const auto polygon = polygonOf(corners);
    // Compared with the points that the polygon holds in the end: if the numbers differ, it didn't
    // keep the corners as they were written.
    const int count = int(corners.size());
    if (count < 3 || count > ShapeDefConPoly::mostFixtureCorners ||
        polygon->getNumPoints() != count)
        return "is no convex polygon of three to eight corners: move a corner or make two shapes";
    shapes.push_back(polygon);
    return {};
}

void Block::measure()
{
    const Mask mask = figure.paintAtRest();
    const Mask::Box all = mask.all();
    // The share of the natural box that is covered: 6000 pixels in a box of 100 by 100 give 0.6.
    // The box can't be empty, because `Reader::begin` turns away figures without a size.
    coverage = double(mask.count(all, isTranslucent ? coveredIfTranslucent : covered)) /
               (all.width() * all.height());
    outline = {polygonOf(simplified(mask.hull(all, covered), outlineCorners))};
    // Shapes from the source replace the computed ones altogether: a single "body" line is enough
    // to switch the computing off.
    if (body.empty())
        for (const Outline& piece : convexPiecesOf(mask))
            body.push_back(polygonOf(piece));
}

BGUI::XmlElement Block::toXML(const std::string& definition) const
{
    const int width = figure.getNaturalWidth(), height = figure.getNaturalHeight();
    BGUI::XmlElement element("entitydef");
    element.setAttribute("name", definition);
    element.setDoubleAttribute("coverage", coverage);
    element.setAttribute("natwidth", width);
    element.setAttribute("natheight", height);
    element.setDoubleAttribute("ar", double(height) / width);
    element.setDoubleAttribute("natdiam", std::hypot(width, height));
    // Both coordinates are divided by the width, y too: with a width of 200, the point 50 -30
    // becomes 0.25 -0.15.
    element.setDoubleAttribute("stomachx", stomach.x / width);
    element.setDoubleAttribute("stomachy", stomach.y / width);
    element.setDoubleAttribute("mouthentryx", mouthEntry.x / width);
    element.setDoubleAttribute("mouthentryy", mouthEntry.y / width);
    element.insertEndChild(toXML("collisionshapes", body));
    element.insertEndChild(toXML("mouthshapes", mouth));
    element.insertEndChild(toXML("helperarrowshapes", outline));
    return element;
}

BGUI::XmlElement Block::toXML(const char* name, const Shapes& shapes) const
{
    // Filled with clones, because the block's own shapes stay in art units and are used again for
    // its next definition. Scaling them in place would shrink them once more each time.
    ShapeDefs list;
    for (const std::shared_ptr<ShapeDef>& shape : shapes)
        list.getShapes()
            .emplace_back(shape->clone())
            ->rescale(0, 0, 1.0 / figure.getNaturalWidth());
    list.generateSmallScale();

    BGUI::XmlElement element(name);
    list.writeXML(element);
    return element;
}

// Reads the source files into blocks.
class Reader {
public:
    void read(const fs::path& file, Problems& problems);

    std::vector<Block> blocks;

private:
    std::string begin(Words& words);
    std::optional<Figure> findFigure(std::string_view kind, const std::string& name);

    // The blocks' figures point to masks that come from here, so the reader has to live until the
    // blocks are measured.
    Silhouettes silhouettes;
    // Covers the files read so far, not just one block, so a definition that appears in two files
    // is found.
    std::set<std::string> definitions;
};

void Reader::read(const fs::path& file, Problems& problems)
{
    // Lines before a file's first block must not go to the last block of the file before. They
    // match no branch below and are reported because their words are still unread.
    const std::size_t blocksBefore = blocks.size();
    bool isSkipping = false; // while reading the lines of a block whose first line was wrong
    for (const Line& line : readLines(file, problems)) {
        Words words(line);
        std::string fault;
        if (words.peek() == "skeleton" || words.peek() == "picture") {
            fault = begin(words);
            isSkipping = !fault.empty();
        } else if (isSkipping) {
            // The faulty first line has been reported already; its followers would only add
            // problems that vanish with it.
            continue;
        } else if (blocks.size() > blocksBefore) {
            fault = blocks.back().add(words);
        }
        // A line is also wrong if a word remains after it was read without a fault, such as
        // "translucent" with something behind it.
        if (!fault.empty() || !words.next().empty())
            problems.add(line.place, fault.empty() ? words.notUnderstood() : fault);
    }
}

std::string Reader::begin(Words& words)
{
    const std::string kind(words.next()), name(words.next());
    // At least one definition has to follow the name, or the block would have nothing to write.
    if (words.atEnd())
        return words.notUnderstood();
    std::optional<Figure> figure = findFigure(kind, name);
    if (!figure || figure->getNaturalWidth() == 0 || figure->getNaturalHeight() == 0)
        return "names no " + kind + " \"" + name +
               "\" that shows something: mend the name or draw it";

    // Added before its definitions are checked. If one of them is wrong, the block stays, and the
    // caller skips its further lines.
    Block& block = blocks.emplace_back(std::move(*figure));
    while (!words.atEnd()) {
        const std::string& definition = block.definitions.emplace_back(words.next());
        if (!ElementEntityDefs::instance().getDef(definition))
            return "there is no definition \"" + definition +
                   "\" in src/catalogue/: mend the name or add it there";
        if (!definitions.insert(definition).second)
            return nameTaken;
    }
    return {};
}

// Takes whatever isn't "skeleton" as a picture, which is enough because `read` lets only these two
// words through. The result is empty if the name is unknown.
std::optional<Figure> Reader::findFigure(std::string_view kind, const std::string& name)
{
    if (kind == "skeleton") {
        if (const auto skeleton = SkeletonManager::instance().getSkeleton(name))
            return Figure(silhouettes, skeleton);
    } else if (BGUI::ImageMaps::instance().pairExists(name)) {
        return Figure(silhouettes, *BGUI::ImageMaps::instance().getPair(name));
    }
    return {};
}

}

void makeGeometry(const fs::path& gamedata, const fs::path& data, Problems& problems)
{
    // Has to come before the file is saved: `saveFile` gets the target without `data` in front.
    host::files::setAssetRoot(data.string());
    Reader reader;
    for (const fs::path& file : sourcesIn(gamedata / "geometry", ".txt", problems))
        reader.read(file, problems);

    BGUI::XmlElement root("entityintersections");
    for (Block& block : reader.blocks) {
        block.measure();
        for (const std::string& definition : block.definitions)
            root.insertEndChild(block.toXML(definition));
    }

    BGUI::XmlDocument document;
    document.setRoot(root);
    const std::string target = "game/editabledirect/entityintersections.xml";
    // Not looked at afterwards, but it keeps `create_directories` from throwing. If the folder
    // can't be made, saving fails and that is reported.
    std::error_code error;
    fs::create_directories((data / target).parent_path(), error);
    if (!document.saveFile(target))
        problems.add(data / target, notWritten);
}

}
