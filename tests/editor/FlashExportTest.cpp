#include "editor/export/FlashExport.h"

#include "ai/creatures/ControllerEvade.h"
#include "core/files/XmlElement.h"
#include "support/Game.h"
#include "support/TestLevel.h"

#include <gtest/gtest.h>

// The Flash export is another form of the game's content. Neither the game nor its editors write or read it.

namespace {

using BGUI::XmlElement;

std::string attribute(const XmlElement& element, const char* name)
{
    std::string value;
    element.queryStringAttribute(name, value);
    return value;
}

// Exports the definitions with a new one, which turns as it swims and has a rule for the player,
// "goo". Returns the whole file.
std::string exportWithNew(const char* name)
{
    const auto definition = std::make_shared<ElementEntity>();
    definition->setName(name, false);
    definition->setMoveToTurn(true);
    definition->setTurnRadius(2.5);
    definition->setMaxAngularVel(-2.9);
    definition->addEntityReaction("goo", Condition::all, EntityReaction::damage, false,
                                  ContactKind::body);
    ElementEntityDefs& definitions = ElementEntityDefs::instance();
    definitions.addDef(definition);
    EXPECT_TRUE(writeIntersectionsFlashXML(definitions));
    return host::files::read(BGUI::Pathnames::instance().getEditableAssets() +
                             "flashlevels/entitydefs.xml");
}

TEST(FlashExportTest, LeavesOutDefinitionsThatBeginWithGoo)
{
    support::Game game;
    EXPECT_EQ(exportWithNew("goofish").find("\"goofish\""), std::string::npos);
}

TEST(FlashExportTest, WritesADefinitionWithItsTurnsItsShapeAndItsReactions)
{
    support::Game game;
    const std::string text = exportWithNew("web_net3");
    std::size_t at = 0;
    for (
        const char* expected :
        {R"(name="web_net3" displayname="" maxangularvel="-2" smoothturn="true" movetoturn="true")",
         R"(turnradius="2.500000" reactshape="rect" directedtravel="false" aspectratio=)",
         "<intersectionshapes",
         R"(<reaction entitydef="zodided" effect="damage")",   // the export's name of the player
         R"(<reaction entitydef="default" effect="slide")"}) { // for what has no rule
        at = text.find(expected, at);
        ASSERT_NE(at, text.npos) << expected;
    }
}

TEST(FlashExportTest, AdjustsTheSpeedsAndTargetsOfACreatureOnlyInTheNamedLevel)
{
    support::Game game;
    const auto entity = support::TestLevel::makeEntity("clownfish_base", 500);
    entity->setWidth(10); // the export multiplies speeds by the width
    ControllerEvade controller;
    controller.setEntity(entity.get());
    controller.setMaxSpeed(2);
    for (const char* target : {"goo", "weed2", "grit"})
        controller.addAffectEntity(target);

    const FlashAdjustments adjustments = {
        // The first row is for attackers only, and this creature evades.
        .speeds = {{{"pool", "clownfish_base", EntityController::Type::attack}, 9, 9},
                   {{"pool", "clownfish_base"}, 0.5, 2}},
        .extraRules = {{{"pool", "clownfish_base"}, false, {"raft"}}},
        // One after the other: any weed becomes kelp, and that a plant. Grit is left out.
        .renames = {{"pool", true, {{"weed*", "kelp"}, {"kelp", "plant"}, {"grit", ""}}}},
    };
    const auto written = [&](const char* levelName) {
        Level level;
        level.setFilename(levelName);
        XmlElement element("controller");
        writeFlashNormalXML(controller, element, level, adjustments);
        std::set<std::string> values = {attribute(element, "speed")};
        while (const XmlElement rule = element.iterateChildren())
            values.insert(rule.getName() + " " + attribute(rule, "entitydef"));
        return values;
    };

    EXPECT_EQ(written("pool"), (std::set<std::string>{"5.000000", "affect zodided", "affect plant",
                                                      "dontaffect raft"}));
    EXPECT_EQ(written("sea"), (std::set<std::string>{"20.000000", "affect zodided", "affect weed2",
                                                     "affect grit"}));
}

}
