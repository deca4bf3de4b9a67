#include "tools/definitions/ElementEntityDefEditor.h"
#include "entities/definitions/EatenEntityDefs.h"
#include "graphics/skeleton/BoneAnimationsPlaying.h"
#include "graphics/skeleton/SkeletonState.h"
#include "tools/ToolsDriver.h"
#include "world/physics/ShapeDefs.h"

using BGUI::Vector2d;

namespace {

class ElementEntityDefEditorTest : public testing::Test {
protected:
    ElementEntityDefEditorTest()
    {
        game.openEditor(ScreenName::elementEntityDefEditor);
        game.pickRow("definitions", "shark");
    }

    ElementEntity& shown() { return *game.shown<ElementEntityDefEditor>().getShown(); }
    static ElementEntity& definition(const std::string& name)
    {
        return *ElementEntityDefs::instance().getDef(name);
    }

    ToolsDriver game;
};

}

TEST_F(ElementEntityDefEditorTest, ASavedChangeIsTheOnlyOneAndReachesThePlayer)
{
    const std::string before = game.asset("entityintersections.xml");
    const double width = definition("shark").getWidth();
    const double coverage = definition("shark").getAreaCoverage();
    game.hit("Flip Y");
    game.hit("MouthEntry");
    game.hit("Stomach");
    game.click(512 + 50, 384 - 25);
    game.hit("MouthEntry");
    game.click(512 + 100, 384 - 25);
    game.click(512, 384); // the button is no longer armed
    game.draw();
    const support::Pixel white = {255, 255, 255, 255};
    EXPECT_EQ(game.headless.pixel(587, 409), white) << "the arrow into the stomach, flipped";
    game.exitEditor();

    const auto lost = lostLines(before, game.asset("entityintersections.xml"));
    EXPECT_EQ(lost.size(), 1u) << testing::PrintToString(lost);
    EXPECT_EQ(definition("shark").getWidth(), width);
    EXPECT_NEAR(definition("shark").getAreaCoverage(), coverage, coverage / 20);
    EXPECT_FALSE(definition("shark").getFlipY());
    game.openEditor(ScreenName::elementEntityDefEditor);
    EXPECT_EQ(game.shown<BGUI::ListBox>("definitions").getSelectedString(), "shark");
    game.exitEditor();

    for (const bool restarts : {false, true}) {
        if (restarts)
            game.restart();
        const ElementEntity& player = *game.loadSharkLevel().getZodiDed(0);
        EXPECT_TRUE(player.getStomachPos().roughlyEqual({0.1, -0.05}, 1e-3));
        EXPECT_TRUE(player.getMouthEntryPos().roughlyEqual({0.2, -0.05}, 1e-3));
    }
}

TEST_F(ElementEntityDefEditorTest, ThePanelEditsTheChosenSetOfShapes)
{
    for (const auto& [set, corners] : {std::pair("Mouth", 8u), {"HelpArrow", 10u}}) {
        game.hit(set);
        game.hit("Add Convex Poly");
        for (int i = 0; i < 10; ++i) {
            game.click(int(512 + 150 * std::cos(i * 0.6)), int(384 + 150 * std::sin(i * 0.6)));
            if (i >= int(corners))
                game.hit("Ok"); // of the message that there can't be more
        }
        game.draw();
        const support::Pixel mark = game.headless.pixel(662, 384); // of the first corner
        EXPECT_TRUE(mark[0] == 255 && mark[2] == 0);
        const ElementEntity& shark = definition("shark");
        const ShapeDefs& shapes =
            corners == 8 ? shark.getMouthShapes() : shark.getHelperArrowShapes();
        EXPECT_EQ(shapes.getShapes().back()->getCorners().size(), corners);

        game.hit("Move");
        game.stroke(662, 384, 692, 384);
        EXPECT_NEAR(shapes.getShapes().back()->getExtentX2(), 0.36, 0.01);
        const double right = shapes.getShapes().back()->getExtentX2();
        game.key(game.letter('D'));
        EXPECT_GT(shapes.getShapes().back()->getExtentX2(), right);
        EXPECT_LT(shapes.getShapes().back()->getExtentX2(), right + 0.02) << "for the last pixels";
        game.hit("Add");
    }
}

TEST_F(ElementEntityDefEditorTest, TheEntityShowsWholeInItsFrameTurnedAndAnimated)
{
    game.menu("Background", "Black");
    game.slide("zoom", 0.4);
    const auto entity = [&] { // not red like its frame
        return game.areaInView([](const support::Pixel& p) { return p[1] > 0; });
    };
    for (const char* name : {"seahorse_base", "shark"}) {
        SCOPED_TRACE(name);
        game.pickRow("definitions", name);
        const BGUI::ClipRect frame =
            game.areaInView([](const support::Pixel& p) { return p[0] > 100 && p[1] == 0; });
        const BGUI::ClipRect inside = entity();
        EXPECT_NEAR(frame.left + frame.right, 1024, 4);
        EXPECT_NEAR(frame.top + frame.bottom, 768, 4);
        EXPECT_TRUE(frame.left <= inside.left && frame.right >= inside.right);
        EXPECT_TRUE(frame.top <= inside.top && frame.bottom >= inside.bottom);
    }

    game.slide("rotation", 0.25);
    const BGUI::ClipRect turned = entity();
    EXPECT_GT(turned.bottom - turned.top, turned.right - turned.left) << "it stands on its tail";
    game.slide("rotation", 0);

    const auto jaw = [](const SkeletonState& pose) {
        return pose.getBoneState("jaw_bottom")->getEndPos().y;
    };
    SkeletonState closed(shown().getSkeleton());
    closed.getRootBoneState()->updateTree({});
    EXPECT_GT(jaw(*shown().getSkeletonState()), jaw(closed) + 1) << "the mouth stands open";

    const auto atRest = game.middle();
    game.holding(host::Key::leftControl, [&] { game.key(host::Key::digit1); });
    for (int i = 0; i < 2; ++i) {
        game.wait(0.2);
        EXPECT_LT(shown().getBoneAnimationsPlaying()->getNormalAnimation().getAnimTime(), 0.3)
            << "it plays slowly";
    }
    EXPECT_FALSE(game.middle() == atRest);
}

TEST_F(ElementEntityDefEditorTest, TheShadowDialogWorksLiveAndForgetsTheDefinitionBefore)
{
    game.pickRow("definitions", "clownfish_barrel1"); // not listed: it has all from its base
    EXPECT_LT(game.shown<BGUI::ListBox>("definitions").getSelected(), 0);
    game.pickRow("definitions", "clownfish_base");
    game.checkForm("entityshadow", [&] { game.menu("Edit", "Shadow"); });
    const Vector2d source = shown().getShadowSourceOffsetEnt(),
                   offset = shown().getShadowOffsetEnt();
    EXPECT_TRUE(source.x > source.y && source.y > offset.x && offset.x > offset.y &&
                offset.y > shown().getShadowWidthEnt() &&
                shown().getShadowWidthEnt() > shown().getShadowHeightEnt())
        << "each field got less than the one above it";
    shown().setShadowOffsetEnt({0.1, 0.1});
    shown().setShadowSourceOffsetEnt({});
    game.menu("Edit", "Shadow");
    game.pickRow("Shadow Type", "shape");
    game.pickRow("Shadow Shape", "shadowcircle1");
    const auto colourAt = [&](int x, int y) { return game.draw().pixel(x, y); };
    const support::Pixel body = colourAt(512, 384);
    game.fill("Opacity", "0.6");
    EXPECT_EQ(shown().getShadowOpacity(), 0.6);
    EXPECT_EQ(colourAt(512, 384), body) << "the shadow lies behind it";
    EXPECT_LT(game.shown("entityshadow").getRight(), 512) << "beside the entity";
    EXPECT_TRUE(game.insistsOnDialog());
    game.inspect("entityshadow");
    game.hit("Ok");
    EXPECT_TRUE(game.shown<ElementEntityDefEditor>().hasChanges());

    game.pickRow("definitions", "shark");
    const double opacity = shown().getShadowOpacity();
    game.menu("Edit", "Shadow");
    game.fill("Opacity", "");
    EXPECT_EQ(shown().getShadowOpacity(), 0);
    EXPECT_FALSE(shown().getShadowPair());
    game.hit("Cancel");
    EXPECT_EQ(shown().getShadowOpacity(), opacity);

    game.menu("File", "Save");
    int withShadow = 0;
    for (const auto& [name, entity] : ElementEntityDefs::instance().getDefs())
        withShadow += entity->getShadowOpacity() == 0.6;
    EXPECT_GT(withShadow, 1) << "the variants follow their base";
    EXPECT_NE(definition("clownfish_base").getShadowOffsetEnt().x, 0);
    const int kind = definition("clownfish_base").getEatenEntityIndex();
    EXPECT_EQ(EatenEntityDefs::instance().getDef(kind)->getDef()->getShadowOpacity(), 0.6);
}

TEST_F(ElementEntityDefEditorTest, PressesInTheReticleDialogDragTheNearestCorner)
{
    const double before = shown().getReticlePos().left;
    for (const bool keeps : {false, true}) {
        EXPECT_EQ(shown().getReticlePos().left, before);
        game.menu("Edit", "Reticle");
        game.hit("Override");
        game.stroke(340, 270, 512 - 70, 384 - 35);
        game.stroke(340, 600, 512 - 70, 384 + 70);
        game.click(20, 700); // beside the frame
        game.inspect("entityreticle");
        EXPECT_EQ(game.headless.pixel(480, 349), (support::Pixel{255, 0, 255, 255})) << "its edge";
        EXPECT_NE(game.headless.pixel(512, 384), game.headless.pixel(512, 600)) << "the entity";
        game.hit(keeps ? "Ok" : "Cancel");
        EXPECT_EQ(shown().getOverrideReticle(), keeps);
        EXPECT_EQ(game.shown<ElementEntityDefEditor>().hasChanges(), keeps);
    }
    EXPECT_NEAR(shown().getReticlePos().left, -0.2, 0.01);
    EXPECT_NEAR(shown().getReticlePos().top, -0.1, 0.01);
    EXPECT_NEAR(shown().getReticlePos().bottom, 0.2, 0.01);
    EXPECT_EQ(shown().getReticlePos().right, 0.5);
}
