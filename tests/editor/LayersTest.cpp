/*
 * Clicks in the list of layers and uses its menu, then checks which layer the tools paint in,
 * paste to, select from and show. Index 0 is the back layer, at the bottom of the list, and a
 * newly added layer goes in front and becomes the chosen one. Several tests rely on that: they add
 * a layer to turn the choice away from the one that holds the fish.
 */
#include "editor/EditorTest.h"

namespace {

// The list of layers, and what the choice in it means for the tools.
class LayersTest : public EditorTest {
protected:
    // Returns the height of a layer's row on the screen. The front layer is at the top.
    int rowY(int layer)
    {
        // Counts rows from the bottom and aims at their middle. In a list 60 pixels high with two
        // layers, layer 0 is 15 above the bottom edge and layer 1 is 45 above it. The height is
        // divided anew at each call, so it follows added and removed layers.
        const BGUI::Window& list = shown("layers");
        const int rowHeight = list.getPixHeight() / editor().getNumLayers();
        return list.getBottom() - layer * rowHeight - rowHeight / 2;
    }
    // Clicks near the right edge, away from the box on the left that hides the layer.
    void choose(int layer) { click(shown("layers").getRight() - 20, rowY(layer)); }
    void hide(int layer) { click(shown("layers").getLeft() + 10, rowY(layer)); } // by its box
};

TEST_F(LayersTest, TheFrontLayerIsTheFirstInTheList)
{
    menu("Layers", "Add Layer");
    choose(0);
    EXPECT_EQ(editor().getSelectedLayer(), 0);
    choose(1);
    EXPECT_EQ(editor().getSelectedLayer(), 1);
}

TEST_F(LayersTest, PaintGoesToTheChosenLayer)
{
    menu("Layers", "Add Layer");
    for (const int layer : {0, 1}) {
        choose(layer);
        paint("Decoration", 400, 500);
        EXPECT_EQ(selection().at(0).layer, editor().getSelectedLayer());
    }
}

TEST_F(LayersTest, PastesGoToTheChosenLayer)
{
    addFish({});
    tool("Select");
    control('C');
    // The copy comes from layer 0, but the new layer is now the chosen one, so the paste belongs
    // to layer 1.
    menu("Layers", "Add Layer");
    control('V');
    EXPECT_EQ(selection().at(0).layer, 1);
}

TEST_F(LayersTest, AClickSelectsInOtherLayersOnlyIfThatIsAllowed)
{
    addFish({});
    menu("Layers", "Add Layer");
    tool("Select");
    // The fish lies under this point in layer 0, while the empty layer 1 is chosen.
    click(512, 384);
    EXPECT_TRUE(selection().empty());
    hit("Active Layer Only"); // was on
    click(512, 384);
    EXPECT_EQ(selection().size(), 1);
}

TEST_F(LayersTest, TheBoxBesideALayerHidesItsElements)
{
    menu("Layers", "Add Layer");
    addFish({-100, 0}, 900, 0);
    addFish({100, 0}, 900, 1);
    hide(0);
    // Hiding must work on either side of the water, so both layers are tried below and above it.
    for (const bool isAboveTheWater : {false, true}) {
        editor().getLayer(0)->setDrawAbove(isAboveTheWater);
        editor().getLayer(1)->setDrawAbove(isAboveTheWater);
        EXPECT_TRUE(isEmpty(412, 384)) << "the hidden layer still shows";
        EXPECT_FALSE(isEmpty(612, 384)) << "another layer has gone";
    }
}

TEST_F(LayersTest, NothingIsSelectedInAHiddenLayer)
{
    addFish({});
    tool("Select");
    hit("Active Layer Only"); // was on, and would allow the chosen layer even if it is hidden
    hide(0);
    click(512, 384);
    EXPECT_TRUE(selection().empty());
}

TEST_F(LayersTest, TheSelectionFollowsItsLayer)
{
    addFish({});
    menu("Layers", "Add Layer");
    // Moves the new, chosen layer behind the one with the fish. The fish's layer becomes 1 without
    // being touched, and the selection must hold the new index.
    menu("Layers", "Move Layer Down");
    EXPECT_EQ(selection().at(0).layer, 1);
    menu("Layers", "Move Layer Up");
    EXPECT_EQ(selection().at(0).layer, 0);

    choose(0);
    menu("Layers", "Remove Layer");
    EXPECT_TRUE(selection().empty()) << "it outlives its layer";
    control('Z');
    EXPECT_EQ(selection().size(), 1) << "it doesn't come back with its layer";
}

TEST_F(LayersTest, MovingALayerIsAChangeToBeSaved)
{
    menu("Layers", "Add Layer");
    // Clears the unsaved state that adding the layer caused, so the move alone has to set it
    // again.
    saveAs("mine");
    menu("Layers", "Move Layer Down");
    EXPECT_TRUE(editor().needClosingSaveWindow());
}

TEST_F(LayersTest, AfterARemovalTheNextLayerBehindIsSelected)
{
    menu("Layers", "Add Layer");
    menu("Layers", "Add Layer");
    menu("Layers", "Remove Layer");
    EXPECT_EQ(editor().getSelectedLayer(), 1);
}

TEST_F(LayersTest, APaintedElementStaysUnderThePointerInALayerWithParallax)
{
    // Parallax and a moved camera make the layer's positions differ from those of the screen, so
    // painting has to convert the pointer's position for this layer.
    editor().getLayer(0)->setParallax(0.5, 0.5);
    editor().getSpriteCamera().setPos({200, 100});
    paint("Decoration", 612, 384);
    hover(400, 500); // the next one shows there
    EXPECT_FALSE(isEmpty(612, 384));
}

}
