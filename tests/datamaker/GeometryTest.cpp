#include "datamaker/GameDataFolder.h"

#include "core/files/XmlDocument.h"
#include "datamaker/Makers.h"
#include "entities/ElementEntity.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "graphics/skeleton/SkeletonManager.h"
#include "support/AssetRoot.h"
#include "support/EndServices.h"
#include "world/physics/ShapeDefs.h"

#include <cmath>

namespace datamaker {
namespace {

// Both drawings have two pixels for each unit. The boot is an L in a box of 80 x 60; the oar's blade
// begins at the middle of its canvas.
const std::string boot = R"(<svg viewBox="0 0 100 100" width="200">
    <path d="M10 20H30V60H90V80H10Z"/></svg>)";
const std::string oar = R"(<svg viewBox="0 0 100 100" width="200">
    <g data-cell="blade"><path d="M50 45H90V55H50Z"/></g></svg>)";

// How large the game draws a creature or thing, and what it collides with, follows from these measures.
class MadeGeometry : public GameDataFolder {
protected:
    MadeGeometry()
    {
        write("pictures/look.svg", "<svg></svg>");
        write("pictures/always/menu/boot.svg", boot);
        write("pictures/levels/boats/oar.svg", oar);
        write("skeletons/oar.txt", "canvas 100 100\nbone shaft root 50 50 90 50\n"
                                   "cell blade shaft\nswim shaft 90 0 0\n");
        makePictures(gamedata, data, problems);
        makeSkeletons(gamedata, data, problems);
        SkeletonManager::deleteInstance(); // the next maker reads the file
        for (const char* name : {"boot_base", "oar_base"}) {
            const auto definition = std::make_shared<ElementEntity>();
            definition->setName(name, true);
            ElementEntityDefs::instance().addDef(definition);
        }
    }
    ~MadeGeometry() override { support::endServices(); }

    // Returns the first definition's element.
    BGUI::XmlElement make(const std::string& source)
    {
        write("geometry/things.txt", source);
        makeGeometry(gamedata, data, problems);
        EXPECT_TRUE(document.loadString(read("game/editabledirect/entityintersections.xml")));
        BGUI::XmlElement root = document.getRoot();
        return root.iterateChildren("entitydef");
    }

    static double number(const BGUI::XmlElement& element, const char* name)
    {
        double value = -1;
        element.queryDoubleAttribute(name, value);
        return value;
    }

    static std::vector<std::shared_ptr<ShapeDef>> shapes(BGUI::XmlElement& element,
                                                         const char* name)
    {
        element.resetIterateChildren();
        BGUI::XmlElement child = element.iterateChildren(name);
        ShapeDefs list;
        list.readXML(child, true);
        return list.getShapes();
    }

private:
    const support::AssetRoot root{data.string()};
    BGUI::XmlDocument document;
};

// The boot is an L, which fills half of a box of 80 x 60.
TEST_F(MadeGeometry, measuresAPictureAndFollowsItsDent)
{
    BGUI::XmlElement made = make("picture boot boot_base");
    ASSERT_TRUE(problems.none()) << problems.lines()[0];
    EXPECT_EQ(number(made, "natwidth"), 80);
    EXPECT_EQ(number(made, "natheight"), 60);
    EXPECT_EQ(number(made, "natdiam"), std::hypot(80, 60));
    EXPECT_NEAR(number(made, "coverage"), 0.5, 0.001);

    double area = 0;
    for (const auto& shape : shapes(made, "collisionshapes"))
        area += shape->getArea() * 80 * 80;
    EXPECT_NEAR(area, 80 * 60 / 2, 400); // one hull around the L would have 3600
    EXPECT_TRUE(shapes(made, "mouthshapes").empty());
    EXPECT_EQ(shapes(made, "helperarrowshapes").size(), 1u);
}

// The oar's blade covers 40 x 10. It lies level at rest, and turns upright as it swims.
TEST_F(MadeGeometry, makesRoomForEveryPoseButCoversOnlyTheOneAtRest)
{
    const BGUI::XmlElement made = make("skeleton oar oar_base");
    EXPECT_EQ(number(made, "natwidth"), 80);
    EXPECT_EQ(number(made, "natheight"), 80);
    EXPECT_NEAR(number(made, "coverage"), 40 * 10 / (80.0 * 80), 0.001);
}

// Authors read points off the drawing. The game counts from its middle, in widths of what is seen of it.
TEST_F(MadeGeometry, turnsPointsOfTheCanvasIntoNaturalWidths)
{
    constexpr double middle = 50, width = 80;
    BGUI::XmlElement made = make("picture boot boot_base\nbody 10 20 90 20 50 90\n"
                                 "mouth circle 90 70 8\nthroat 90 70 30 50");
    const auto body = shapes(made, "collisionshapes"), mouth = shapes(made, "mouthshapes");
    ASSERT_EQ(body.size(), 1u);
    ASSERT_EQ(mouth.size(), 1u);
    EXPECT_DOUBLE_EQ(body[0]->getExtentY2(), (90 - middle) / width);
    EXPECT_DOUBLE_EQ(mouth[0]->getExtentX2(), (90 + 8 - middle) / width);
    EXPECT_DOUBLE_EQ(number(made, "mouthentryy"), (70 - middle) / width);
    EXPECT_DOUBLE_EQ(number(made, "stomachx"), (30 - middle) / width);
}

TEST_F(MadeGeometry, namesTheLineThatStopsTheBuild)
{
    for (const char* line : {
             "picture shoe shoe_base\nmouth circle 1 1 1", // its lines add no further faults
             "skeleton boot other_base",
             "picture boot boot_base", // twice
             "picture boot bot_base",
             "picture boot",
             "body 0 0 90 0 45 10 45 90", // has a dent
             "body 0 0 90 0 45",
             "mouth circle 1 1",
             "throat 1 2 3 4 5",
             "wobble",
         }) {
        problems = {};
        make(std::string("picture boot boot_base\n") + line);
        EXPECT_TRUE(onlyFaultIsIn("things.txt:2")) << line;
    }
}

}
}
