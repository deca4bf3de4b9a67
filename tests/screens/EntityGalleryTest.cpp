/*
 * Checks the gallery of eaten kinds: its counts, its pages, and the picture and name in each cell.
 * Most tests first fill the shared TotalEntitiesEaten through openGallery, which then walks
 * through the options to the gallery. What they expect follows from the numbers given there.
 * Checks of drawing look either at the whole screen or at one item drawn alone, and those that
 * read the render queue must do so before another frame is drawn.
 */
#include "screens/Player.h"

#include "core/text/Text.h"
#include "entities/ElementEntity.h"
#include "entities/definitions/EatenEntityDefs.h"
#include "entities/definitions/TotalEntitiesEaten.h"
#include "graphics/images/ImageMaps.h"
#include "screens/gallery/EntityGallery.h"
#include "screens/gallery/GalleryItem.h"
#include "support/Labels.h"
#include "support/RecordDrawing.h"

namespace {

// Opens the gallery of a player who has eaten every kind but the first.
EntityGallery& openGallery(Player& player)
{
    // Kind 1 is eaten once, kind 2 twice and so on. Each kind thus has a count of its own, and an
    // item that shows the number of another kind is noticed. Kind 0 stays uneaten for the sake of
    // the question mark.
    for (int kind = 1; kind < EatenEntityDefs::instance().getNumDefs(); ++kind)
        TotalEntitiesEaten::instance().addEatenEntities(std::array{EatenCount{kind, kind}});
    player.choose("optionsbutton");
    player.choose("gallery");
    return player.screen<EntityGallery>(ScreenName::entityGallery);
}

// Whether the pictures of the frame last drawn have their tops up. Larger ones count more.
bool isUpright(const host::RenderQueue& frame)
{
    const auto vertices = frame.vertices();
    const auto indices = frame.indices();
    double rise = 0; // of the pictures' upper edges over their lower ones
    // Takes three indices at a time, one triangle each. Without a whole triangle the sum stays 0
    // and the answer is false.
    for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
        // The corners are chosen by the texture coordinate v and not by their place on the screen,
        // since the place alone can't tell which way round the picture lies.
        const auto [top, bottom] = std::ranges::minmax(
            {vertices[indices[i]], vertices[indices[i + 1]], vertices[indices[i + 2]]}, {},
            &host::Vertex::v);
        rise += top.y - bottom.y;
    }
    return rise > 0;
}

}

TEST(EntityGalleryTest, CountsWhatWasEatenOfEveryKindAndInAll)
{
    Player player;
    const EntityGallery& gallery = openGallery(player);
    const EatenEntityDefs& kinds = EatenEntityDefs::instance();
    EXPECT_EQ(gallery.getItems().size(), kinds.getNumDefs());
    // openGallery made the count of a kind equal to its index, so the index serves as the expected
    // count, including 0 for the first.
    for (const GalleryItem* item : gallery.getItems())
        EXPECT_EQ(item->getCount(), kinds.getIndexFromName(item->getName())) << item->getName();
    // The number is read from the item, so this check doesn't depend on the order of the items.
    const int count = gallery.getItems()[1]->getCount();
    EXPECT_TRUE(player.isWritten(BGUI::localText("gallerynumeaten", std::to_string(count))))
        << "the number of one kind is missing";
    // The total is written with commas between the thousands, unlike the number of a single kind
    // above.
    const int total = TotalEntitiesEaten::instance().getTotalEntitiesEaten();
    EXPECT_TRUE(player.isWritten(BGUI::localText("galleryeaten", BGUI::intToCommaString(total))))
        << "the total is missing";
}

TEST(EntityGalleryTest, PagesTurnInACircleAndShowTheirNumber)
{
    Player player;
    const EntityGallery& gallery = openGallery(player);
    EXPECT_LT(player.shown("arrow_button_left").getLeft(),
              player.shown("arrow_button_right").getLeft())
        << "the arrows have changed places";
    const int numPages = gallery.getNumPages();
    // To the left of the first page comes the last one. A few steps later the slide is still under
    // way, so the second press must not lead on to the page before the last.
    player.tap(player.shown("arrow_button_left"));
    player.step(5);
    player.choose("arrow_button_left"); // ignored while the page slides
    EXPECT_EQ(gallery.getCurrentPage(), numPages - 1);

    // Begins on the last page, so the first press to the right leads to page 0. With three pages
    // the loop sees 0, 1 and 2.
    for (int page = 0; page < numPages; ++page) {
        player.choose("arrow_button_right");
        EXPECT_EQ(gallery.getCurrentPage(), page);
        EXPECT_TRUE(player.isWritten(BGUI::localText("gallerypagenumber", std::to_string(page + 1),
                                                     std::to_string(numPages))))
            << "the number of page " << page + 1 << " is missing";
        player.look("gallery" + std::to_string(page + 1));
    }
}

TEST(EntityGalleryTest, PicturesSlideWithinTheirFrame)
{
    Player player;
    openGallery(player);
    const BGUI::Window& frame = player.shown<BGUI::GroupBox>();
    // A tap and ten steps leave the pictures in the middle of their slide.
    player.tap(player.shown("arrow_button_left"));
    player.step(10);
    // Only what moves within this single step counts as changed, so the texts and arrows that
    // stand still don't widen the area.
    const BGUI::ClipRect changed = player.changedArea([&] { player.step(); });
    EXPECT_LT(changed.left, changed.right) << "nothing slides";
    EXPECT_GE(changed.left, frame.getLeft());
    EXPECT_LE(changed.right, frame.getRight());
}

TEST(EntityGalleryTest, EveryKindHasAnUprightPictureAboveItsName)
{
    Player player;
    const EntityGallery& gallery = openGallery(player);
    int numSeen = 0;
    for (int page = 0; page < gallery.getNumPages(); ++page) {
        // Finds the items of the page that is open now. The sum over all pages is compared with
        // the number of items at the end.
        for (GalleryItem* item : support::widgetsIn<GalleryItem>(gallery)) {
            ++numSeen;
            const BGUI::ClipRect seen = player.drawnArea([&] { item->draw(); });
            // The name stands in the lower half of the cell. If that were all there is, the drawn
            // area would begin below the middle.
            EXPECT_LT(seen.top, (item->getTop() + item->getBottom()) / 2)
                << item->getName() << " has no picture";
            EXPECT_NEAR((seen.left + seen.right) / 2, (item->getLeft() + item->getRight()) / 2,
                        item->getPixWidth() / 8)
                << item->getName() << " is beside its name";
            EXPECT_LE(seen.right - seen.left, item->getPixWidth())
                << item->getName() << " covers its neighbours";
            // Reads the queue that drawnArea has just filled with this item, so no other frame may
            // be drawn in between.
            EXPECT_TRUE(isUpright(player.headless.engine.queue()))
                << item->getName() << " is upside down";
        }
        player.choose("arrow_button_right");
    }
    EXPECT_EQ(numSeen, gallery.getItems().size()) << "a kind is on no page";
}

TEST(EntityGalleryTest, WhatWasEatenHasItsNameAndTheRestAQuestionMark)
{
    Player player;
    const std::vector<GalleryItem*>& items = openGallery(player).getItems();
    const BGUI::ImageMapCellPair& mark = *BGUI::ImageMaps::instance().getPair("questionmark");
    // The list grows with each drawing and isn't cleared here. Whether an item drew from the
    // mark's picture shows in the size before and after.
    const std::vector<support::Blit>& marks = support::recordDrawing(*mark.imageMap).blits;
    for (GalleryItem* item : items) {
        const std::size_t before = marks.size();
        support::drawFrame(player.headless, [&] { item->draw(); });
        EXPECT_EQ(marks.size() > before, item->getCount() == 0) << item->getName();
    }

    const EatenEntityDefs& kinds = EatenEntityDefs::instance();
    // Goes by the item's name to its definition, since the display name is what the cell shows.
    const auto eaten = kinds.getDef(kinds.getIndexFromName(items[1]->getName()));
    EXPECT_TRUE(player.isWritten(eaten->getDef()->getDisplayName())) << "a name is missing";
}

TEST(EntityGalleryTest, EveryNameFitsItsCell)
{
    Player player;
    // The gallery needn't be opened, as only the font and the width of a cell matter. The names
    // come from the definitions because an uneaten kind would show a question mark instead.
    const GalleryItem& cell =
        *player.screen<EntityGallery>(ScreenName::entityGallery).getItems()[0];
    for (int kind = 0; kind < EatenEntityDefs::instance().getNumDefs(); ++kind) {
        const std::string& name =
            EatenEntityDefs::instance().getDef(kind)->getDef()->getDisplayName();
        EXPECT_LE(cell.getFont()->getStringWidth(name), cell.getPixWidth()) << name;
    }
}

// A safeguard: the game always has kinds to show.
TEST(EntityGalleryTest, HasOneEmptyPageWithoutAnyKind)
{
    Player player;
    // Both are deleted after the player has set them up and before the gallery is built, which
    // then finds no kinds.
    TotalEntitiesEaten::deleteInstance();
    EatenEntityDefs::deleteInstance();
    // Declared after the player, so it is destroyed first, while the root window that it was added
    // to still exists.
    EntityGallery gallery;
    player.root().addWindow(&gallery);
    gallery.setVisible(true);
    player.step();

    player.choose("arrow_button_right");
    // One empty page instead of none gives the arrows a page to turn to: from page 0 to page 0.
    EXPECT_EQ(gallery.getNumPages(), 1);
    EXPECT_EQ(gallery.getCurrentPage(), 0);
    EXPECT_TRUE(gallery.getItems().empty());
}
