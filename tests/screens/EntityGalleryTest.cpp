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
    for (int kind = 1; kind < EatenEntityDefs::instance().getNumDefs(); ++kind)
        TotalEntitiesEaten::instance().addEatenEntities(std::array{EatenCount{kind, kind}});
    player.choose("optionsbutton");
    player.choose("gallery");
    return player.screen<EntityGallery>(ScreenName::entityGallery);
}

}

TEST(EntityGalleryTest, ShowsEveryKindWithItsCountAndTurnsPagesAround)
{
    Player player;
    const EntityGallery& gallery = openGallery(player);
    const int numKinds = EatenEntityDefs::instance().getNumDefs();
    ASSERT_EQ(gallery.getItems().size(), numKinds);
    for (const GalleryItem* item : gallery.getItems())
        EXPECT_EQ(item->getCount(), EatenEntityDefs::instance().getIndexFromName(item->getName()));
    ASSERT_EQ(gallery.getNumPages(), (numKinds + 17) / 18);

    EXPECT_TRUE(BGUI::ImageMaps::get("whales")->getLoaded()) << "the gallery loads every picture";

    const std::vector<BGUI::Label*> labels = support::labelsIn(gallery);
    const int total = TotalEntitiesEaten::instance().getTotalEntitiesEaten();
    EXPECT_EQ(labels.at(0)->getText(),
              BGUI::localText("gallerypagenumber", "1", std::to_string(gallery.getNumPages())));
    EXPECT_EQ(labels.at(1)->getText(),
              BGUI::localText("galleryeaten", BGUI::intToCommaString(total)));

    const int middle = labels[0]->getLeft();
    EXPECT_LT(player.shown("arrow_button_left").getRight(), middle);
    EXPECT_GT(player.shown("arrow_button_right").getLeft(), middle);
    const auto still = player.lookOf(gallery);
    player.wait(0.5);
    EXPECT_TRUE(player.lookOf(gallery) == still) << "the pictures stand still";

    const BGUI::ClipRect beside = {0, 0, gallery.getLeft() + 28, BGUI::display.height};
    const GalleryItem& first = *gallery.getItems()[0];
    const int placeOfFirst = first.getLeft();
    player.draw();
    const std::vector<support::Pixel> atRest = player.pixelsIn(beside);
    player.tap(player.shown("arrow_button_left"));
    player.step(5);
    EXPECT_GT(first.getLeft(), placeOfFirst) << "the page gives way to the one on its left";
    player.tap(player.shown("arrow_button_left")); // ignored while the page slides
    player.step(15);
    player.draw();
    EXPECT_TRUE(player.pixelsIn(beside) == atRest) << "a page slides within its frame";
    player.wait(0.7);
    const BGUI::Window& lastPage = *gallery.getItems().back()->getParent();
    EXPECT_TRUE(lastPage.isVisible() && !lastPage.getTransition()) << "this takes long";
    EXPECT_EQ(gallery.getCurrentPage(), gallery.getNumPages() - 1);

    for (int page = 0; page < gallery.getNumPages(); ++page) {
        player.choose("arrow_button_right");
        EXPECT_EQ(gallery.getCurrentPage(), page);
        EXPECT_EQ(labels[0]->getText(),
                  BGUI::localText("gallerypagenumber", std::to_string(page + 1),
                                  std::to_string(gallery.getNumPages())));
        EXPECT_TRUE(player.findShown(gallery.getItems()[page * 18]->getName()));
        player.look("gallery" + std::to_string(page + 1));
    }
}

TEST(EntityGalleryTest, ACellShowsAPictureAboveItsNameAndCountOrAQuestionMark)
{
    Player player;
    const std::vector<GalleryItem*>& items = openGallery(player).getItems();
    const BGUI::ClipRect frame = BGUI::screenRect(player.shown<BGUI::GroupBox>());
    for (const int i : {0, 17}) { // the first and the last one on the page
        GalleryItem& item = *items[i];
        const BGUI::ClipRect seen = player.drawnArea([&] { item.draw(); });
        EXPECT_GE(seen.top, frame.top);
        EXPECT_LE(seen.bottom, frame.bottom);
        EXPECT_LE(seen.right - seen.left, item.getPixWidth()) << "reaches into the next cell";
        const int halfway = (item.getTop() + item.getBottom()) / 2;
        EXPECT_TRUE(std::ranges::any_of(
            player.pixelsIn({item.getLeft(), item.getTop(), item.getRight(), halfway}),
            [](const support::Pixel& p) { return std::max({p[0], p[1], p[2]}) > 100; }))
            << "too faint";
    }
    EXPECT_LE(support::overlap(*items[0], *items[1]), 0);
    EXPECT_LE(support::overlap(*items[0], *items[6]), 0) << "is in the next row";

    GalleryItem& weed = **std::ranges::find(items, "seaweed_base", &GalleryItem::getName);
    const BGUI::ClipRect all = player.drawnArea([&] { weed.draw(); });
    EXPECT_LT(all.top, (weed.getTop() + weed.getBottom()) / 2) << "nothing above the caption";
    EXPECT_NEAR(all.left + all.right, weed.getLeft() + weed.getRight(), 20) << "beside the caption";
    EXPECT_TRUE(player.drawsUpright([&] { weed.draw(); }));

    const BGUI::ClipRect count = player.changedArea([&] { items[1]->setCount(88888); });
    EXPECT_NEAR(count.bottom, player.drawnArea([&] { items[1]->draw(); }).bottom, 6)
        << "the count is the last line";
    const EatenEntityDefs& kinds = EatenEntityDefs::instance();
    const int kind = kinds.getIndexFromName(items[1]->getName());
    EXPECT_TRUE(
        player.isWritten(kinds.getDef(kind)->getDef()->getDisplayName(), BGUI::FontSlot::smaller));

    const BGUI::ImageMapCellPair& mark = *BGUI::ImageMaps::instance().getPair("questionmark");
    const std::vector<support::Blit>& marks = support::recordDrawing(*mark.imageMap).blits;
    for (GalleryItem* item : items) {
        const std::size_t before = marks.size();
        support::drawFrame(player.headless, [&] { item->draw(); });
        EXPECT_EQ(marks.size() == before, item->getCount() > 0) << item->getName();
    }
    EXPECT_TRUE(player.isWritten(BGUI::localText("galleryunknownitem"), BGUI::FontSlot::smaller));
}

TEST(EntityGalleryTest, EveryNameFitsItsCell)
{
    Player player;
    const GalleryItem& cell =
        *player.screen<EntityGallery>(ScreenName::entityGallery).getItems()[0];
    for (int kind = 0; kind < EatenEntityDefs::instance().getNumDefs(); ++kind) {
        const std::string& name =
            EatenEntityDefs::instance().getDef(kind)->getDef()->getDisplayName();
        EXPECT_LE(cell.getFont()->getStringWidth(name), cell.getPixWidth()) << name;
    }
}

TEST(EntityGalleryTest, HasOneEmptyPageWithoutAnyKind)
{
    Player player;
    TotalEntitiesEaten::deleteInstance();
    EatenEntityDefs::deleteInstance();
    EntityGallery gallery;
    player.root().addWindow(&gallery);
    gallery.setVisible(true);
    player.step();

    player.choose("arrow_button_right");
    EXPECT_EQ(gallery.getNumPages(), 1);
    EXPECT_EQ(gallery.getCurrentPage(), 0);
    EXPECT_TRUE(gallery.getItems().empty());
}
