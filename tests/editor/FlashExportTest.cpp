#include "editor/export/FlashExport.h"

#include "ai/creatures/ControllerEvade.h"
#include "core/files/XmlElement.h"
#include "support/Game.h"
#include "support/TestLevel.h"

#include <gtest/gtest.h>

namespace {

using BGUI::XmlElement;

std::string attribute(const XmlElement& element, const char* name)
{
    std::string value;
    element.queryStringAttribute(name, value);
    return value;
}

// The Flash export is another form of the game's content. It leaves out definitions that begin with
// "goo", and adds that things slide along each other unless a rule says otherwise.
TEST(FlashExportTest, WritesTheDefinitionsWithTheirAdjustmentsAndADefaultReaction)
{
    support::Game game;
    ElementEntityDefs& defs = ElementEntityDefs::instance();
    for (const char* name : {"goofish", "web_net3"}) {
        const auto definition = std::make_shared<ElementEntity>();
        definition->setName(name, false);
        definition->setMoveToTurn(true);
        definition->setMaxAngularVel(-2.9);
        definition->addEntityReaction("goo", Condition::all, EntityReaction::damage, false,
                                      ContactKind::body);
        defs.addDef(definition);
    }
    ASSERT_TRUE(writeIntersectionsFlashXML(defs));

    const std::string text = host::files::read(BGUI::Pathnames::instance().getEditableAssets() +
                                               "flashlevels/entitydefs.xml");
    EXPECT_EQ(text.find("\"goofish\""), text.npos);
    std::size_t at = 0;
    for (
        const char* expected :
        {R"(name="web_net3" displayname="" maxangularvel="-2" smoothturn="true" movetoturn="true")",
         R"(turnradius="1.500000" reactshape="rect" directedtravel="false" aspectratio=)",
         "<intersectionshapes", R"(<reaction entitydef="zodided" effect="damage")",
         R"(<reaction entitydef="default" effect="slide")"}) {
        at = text.find(expected, at);
        ASSERT_NE(at, text.npos) << expected;
    }
}

// The export counts speeds in pixels, and this creature is 10 wide.
TEST(FlashExportTest, AdjustsAControllerOnlyInTheNamedLevelAndLeavesItUnchanged)
{
    support::Game game;
    const auto entity = support::TestLevel::makeEntity("clownfish_base", 500);
    entity->setWidth(10);
    ControllerEvade controller;
    controller.setEntity(entity.get());
    controller.setMaxSpeed(2);
    for (const char* target : {"goo", "weed2", "grit"})
        controller.addAffectEntity(target);

    const FlashAdjustments adjustments = {
        .speeds = {{{"pool", "clownfish_base", EntityController::Type::attack}, 9, 9},
                   {{"pool", "clownfish_base"}, 0.5, 2}},
        .extraRules = {{{"pool", "clownfish_base"}, false, {"raft"}}},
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
