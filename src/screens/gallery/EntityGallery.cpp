/*
 * Builds a dialog that spreads the sorted kinds over pages and shows one page at a time. The
 * constructor creates the pages and items once; each opening then loads the pictures and refreshes
 * the counts. The arrows change `currentPage` at once, while the windows slide over some time, so
 * button releases are ignored and the page number waits until the new page is visible.
 */
#include "screens/gallery/EntityGallery.h"

#include "core/text/Text.h"
#include "entities/ElementEntity.h"
#include "entities/definitions/EatenEntityDefs.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "entities/definitions/TotalEntitiesEaten.h"
#include "graphics/images/ImageMaps.h"
#include "gui/HandOver.h"
#include "gui/Manager.h"
#include "gui/ScreenClip.h"
#include "gui/ScreenNames.h"
#include "gui/buttons/GraphicButton.h"
#include "gui/widgets/GraphicGroupBox.h"
#include "gui/widgets/Label.h"
#include "gui/widgets/WidgetDrawing.h"
#include "profile/Achievements.h"
#include "screens/gallery/GalleryItem.h"

#include <algorithm>

using namespace BGUI;

namespace {

constexpr int galleryPageWidth = 720;
constexpr int galleryPageHeight = 400;
constexpr int columns = 6;
constexpr int rows = 3;

// A page that is cut off at the frame while it slides.
class Page : public Window {
public:
    explicit Page(const Window& frame) : frame(frame) {}

    void draw() override
    {
        // Has to live until Window::draw returns, so that the items on the page are cut off too.
        const ScreenClip clip(screenRect(frame));
        Window::draw();
    }

private:
    const Window& frame;
};

struct Kind {
    std::string name;
    std::shared_ptr<ElementEntity> entity;
};

// Kinds that are drawn from the same picture file stand together; those without an entity come last.
std::vector<Kind> sortedKinds()
{
    std::vector<Kind> kinds;
    for (const auto& [name, eaten] : TotalEntitiesEaten::instance().getGalleryEatenNumProfile()) {
        const auto definition = EatenEntityDefs::instance().getDef(eaten.kind);
        kinds.push_back({name, definition ? definition->getDef() : nullptr});
    }
    // False sorts before true, so kinds with an entity come first, ordered by picture file. Kinds
    // with the pictures b, none and a end up as a, b, none. The stable sort keeps the incoming
    // order within one file.
    std::ranges::stable_sort(kinds, {}, [](const Kind& kind) {
        return std::pair(!kind.entity, kind.entity ? kind.entity->getOneNeededImage() : "");
    });
    return kinds;
}

int totalEaten()
{
    const int onPlatform = Achievements::service ? Achievements::service->getTotalEaten() : 0;
    // A platform total below 1 counts as unavailable, and the game's own total is used.
    return onPlatform >= 1 ? onPlatform : TotalEntitiesEaten::instance().getTotalEntitiesEaten();
}

}

EntityGallery::EntityGallery() : Dialog(ScreenName::entityGallery, 780, 580, undimmed)
{
    setTitle(localText("galleryemptytitle"));
    eatenLabel = &addLabel("", Placement::bottomLeft(40, 45));
    eatenLabel->setFont(FontSlot::smaller);
    // Must exist before initSubWindows runs, because each page keeps a reference to it for
    // clipping.
    frame = &add<GraphicGroupBox>(Placement::topLeft(30, 77), 0);
    frame->setPixSize(720, 397);
    initSubWindows();

    addButton(
        "ok", Placement::bottomRight(30, 20), 150, [this] { closeSubWindow(); }, "returntooptions");
    addArrow("arrow_button_left", Placement::bottomLeft(280, 20), -1);
    addArrow("arrow_button_right", Placement::bottomRight(280, 20), 1);
    pageLabel = &addLabel("", Placement::bottom(42));
}

void EntityGallery::initSubWindows()
{
    // A cell measures 720 / 6 = 120 by 400 / 3 = 133 pixels; the division drops the remainder.
    constexpr int width = galleryPageWidth / columns;
    constexpr int height = galleryPageHeight / rows;

    // The first page is made even if there are no kinds, since `pages[currentPage]` and the modulo
    // in turnPage need at least one.
    createSubWindow();
    int cell = 0;
    for (const Kind& kind : sortedKinds()) {
        // A page is added only when another kind needs it: 18 kinds fill one page, and the 19th
        // opens a second.
        if (cell == columns * rows) {
            createSubWindow();
            cell = 0;
        }
        // Cell 8 lies in column 2 of row 1, at 2 * 120 + 6 = 246 and 133 + 20 = 153.
        const auto place =
            Placement::topLeft(cell % columns * width + 6, cell / columns * height + 20);
        items.push_back(&addTo<GalleryItem>(*pages.back(), place, kind.name, kind.entity));
        items.back()->setPixSize(width, height);
        ++cell;
    }
}

void EntityGallery::createSubWindow()
{
    Window& page = add<Page>(Placement::topLeft(25, 40), *frame);
    page.setPixSize(galleryPageWidth, galleryPageHeight);
    // Only the first page starts visible, so this test must come before the page is added to the
    // list.
    page.setVisible(pages.empty());
    pages.push_back(&page);
}

void EntityGallery::addArrow(const std::string& cell, Placement place, int step)
{
    auto& arrow = add<GraphicButton>(place);
    arrow.setName(cell);
    // The same picture is passed four times, so the darker colour below is what marks a pressed
    // arrow.
    arrow.setGraphic(cell, cell, cell, cell);
    arrow.setDownColor(0.8, 0.8, 0.8, 1);
    setAction(arrow, [this, step] { turnPage(step); });
}

void EntityGallery::messageBecomeVisible()
{
    ImageMaps::instance().setAllNeeded(true);
    ImageMaps::instance().loadUnloadNeeded();
    ElementEntityDefs::instance().initializeWavyImages();
    EatenEntityDefs::instance().initializeWavyImages();

    TotalEntitiesEaten& totals = TotalEntitiesEaten::instance();
    // Comes before the items and the total below read their numbers.
    totals.copyActiveToGallery();
    for (GalleryItem* item : items)
        item->setCount(totals.getNumEatenSpecificType(item->getName()));
    eatenLabel->setText(localText("galleryeaten", intToCommaString(totalEaten())));
}

bool EntityGallery::subWindowTransitioning() const
{
    // The first test covers the time when `currentPage` already names the new page but that page
    // is still hidden.
    return !pages[currentPage]->isVisible() || std::ranges::any_of(pages, &Window::getTransition);
}

void EntityGallery::buttonReleased(Button* button)
{
    // This holds back the OK button as well as the arrows.
    if (!subWindowTransitioning())
        Dialog::buttonReleased(button);
}

void EntityGallery::turnPage(int step)
{
    Window& leaving = *pages[currentPage];
    // Adding the page count avoids a negative remainder. On page 0 of 3, a step of -1 gives (0 - 1
    // + 3) % 3 = 2, the last page.
    currentPage = (currentPage + step + getNumPages()) % getNumPages();
    handOver(leaving, *pages[currentPage],
             {.out = Transition::slideOut,
              .secondOut = Transition::opacityOut,
              .in = Transition::slideIn,
              .secondIn = Transition::opacityIn,
              .angle = step > 0 ? 180.0 : 0.0,
              .isInFromOpposite = true,
              .seconds = 0.35});
}

void EntityGallery::updateSelf()
{
    Manager::instance().setFillBack();
    Dialog::updateSelf();
    // `labelledPage` starts at -1, so the first page gets its label too.
    if (labelledPage != currentPage && pages[currentPage]->isVisible()) {
        labelledPage = currentPage;
        pageLabel->setText(localText("gallerypagenumber", std::to_string(currentPage + 1),
                                     std::to_string(getNumPages())));
    }
}
