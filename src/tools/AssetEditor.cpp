/*
 * Gives the asset editors their menus, readable widgets, preview helpers and a guarded way to
 * save. Leaving with changes goes through save, which asks first if the file was not loaded whole,
 * and only a successful write clears `changed` and runs the follow-up action. The chosen
 * background is stored by the menu and applied on each update.
 */
#include "tools/AssetEditor.h"

#include "core/Display.h"
#include "graphics/SpriteCamera.h"
#include "gui/Manager.h"
#include "gui/input/DEvent.h"
#include "gui/widgets/Slider.h"

using namespace BGUI;

namespace {

struct NamedColour {
    const char* caption;
    double r, g, b;
};

// In the order of AssetEditor::Background.
constexpr NamedColour backgrounds[] = {
    {"White", 1, 1, 1}, {"Grey", 0.5, 0.5, 0.5}, {"Black", 0, 0, 0},
    {"Red", 1, 0, 0},   {"Green", 0, 1, 0},      {"Blue", 0, 0, 1},
};

}

AssetEditor::AssetEditor(const std::string& name, std::string fileName, bool fileLoadedWhole)
    : EditorScreen(name),
      fileName(std::move(fileName)),
      mayOverwrite(fileLoadedWhole)
{
    menus.add("File", {{"Save", [this] { save(); }}, {"Exit", [this] { leave(); }}});
}

void AssetEditor::save(Widgets::Action onSaved)
{
    // Consent sets mayOverwrite for good, so the question comes at most once per editor after a
    // yes. The second call then passes this test. The lambda holds its own copy of onSaved for
    // when the answer comes.
    if (!mayOverwrite) {
        confirmWindow.ask(fileName + " did not load completely. Write over it?", [this, onSaved] {
            mayOverwrite = true;
            save(onSaved);
        });
        return;
    }
    // A failed write returns before onSaved, so an editor that was being left stays open with its
    // changes.
    if (!write()) {
        confirmWindow.tell(fileName + " could not be written. Your changes are not saved.");
        return;
    }
    changed = false;
    if (onSaved)
        onSaved();
}

// An unchanged copy in the player's folder would hide the data of later versions of the game.
void AssetEditor::leave()
{
    if (changed)
        save([this] { goToMainMenu(); });
    else
        goToMainMenu();
}

bool AssetEditor::askBeforeClosing()
{
    // The return value tells whether a question was put; a yes to it exits the game from the
    // lambda.
    if (changed)
        confirmWindow.ask("Quit without saving your changes to " + fileName + "?",
                          [] { Manager::instance().exit(); });
    return changed;
}

void AssetEditor::updateSelf()
{
    menus.refresh();
    Window::updateSelf();
    const NamedColour& colour = backgrounds[static_cast<int>(background)];
    Manager::instance().setFillBack(colour.r, colour.g, colour.b);
}

bool AssetEditor::isShortcut(const DEvent& event) const
{
    return event.type == DEvent::keyPressed && event.control && !anySubwindowsOpen();
}

Label& AssetEditor::addLabel(const std::string& text, Place place)
{
    Label& label = widgets.addLabel(text, place);
    // White text with a black shadow stands out against both light and dark backgrounds.
    label.setColour(1, 1, 1, 1);
    label.setShadow(true, 1, 1);
    label.setShadowColour(0, 0, 0, 1);
    return label;
}

CheckBox& AssetEditor::addCheckBox(const std::string& caption, Place place, bool ticked)
{
    CheckBox& box = widgets.addCheckBox(caption, place, ticked);
    Widgets::showOverLevel(box);
    return box;
}

Slider& AssetEditor::addSlider(const std::string& name, Place place, int width, double value)
{
    auto& slider = widgets.add<Slider>(place, Slider::small);
    slider.setName(name);
    slider.setPixWidth(width);
    slider.setSliderValue(value);
    return slider;
}

void AssetEditor::addBackgroundMenu(Background initial)
{
    background = initial;
    std::vector<Menus::Item> items;
    for (const NamedColour& colour : backgrounds) {
        // The number of items so far is the index of the colour about to be added: 0 for White, 1
        // for Grey. It must be taken before push_back.
        const auto choice = static_cast<Background>(items.size());
        items.push_back({.caption = colour.caption,
                         .action = [this, choice] { background = choice; },
                         .isChecked = [this, choice] { return background == choice; },
                         .isOfView = true});
    }
    menus.add("Background", std::move(items));
}

double AssetEditor::previewZoom(const Slider& slider)
{
    // A slider at 0.5 gives 1 and at 1 gives 2. At 0 the lower limit gives 0.1, so the zoom never
    // reaches zero.
    return std::clamp(2 * slider.getSliderValue(), 0.1, 10.0);
}

SpriteToScreen AssetEditor::centredView(double pixelsPerUnit)
{
    SpriteCamera camera;
    // The camera's zoom is the inverse of the scale: 2 pixels per unit give 0.5. The scale must
    // not be zero.
    camera.setZoom(1 / pixelsPerUnit);
    camera.setIsLevelEditor(true);

    SpriteToScreen view;
    view.setToCamera(camera, 1, 1, 0, 0, display.width, display.height, false, {});
    view.setIsLevelEditor(true);
    return view;
}
