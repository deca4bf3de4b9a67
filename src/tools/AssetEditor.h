#pragma once

#include "editor/EditorScreen.h"
#include "editor/forms/Menus.h"
#include "graphics/SpriteToScreen.h"

namespace BGUI {
class Slider;
}

// The base of the editors that change one registry of the game in place and save it to one file. It
// has the File and Background menus, and sees to it that no work and no file is lost. An editor calls
// markChanged after every edit: leaving saves only then.
class AssetEditor : public EditorScreen {
public:
    void save(Widgets::Action onSaved = {}); // may ask first, and tells the user of a failure
    bool hasChanges() const { return changed; }

    void updateSelf() override;

    // A view with the world's origin in the middle of the screen.
    static SpriteToScreen centredView(double pixelsPerUnit);

protected:
    using Place = BGUI::Placement;
    enum class Background { white, grey, black, red, green, blue };

    // `fileLoadedWhole` is false if saving would drop something that the file holds.
    AssetEditor(const std::string& name, std::string fileName, bool fileLoadedWhole);

    [[nodiscard]] virtual bool write() = 0;
    virtual void goToMainMenu() { showMainMenu(); }

    void markChanged() { changed = true; }
    bool isShortcut(const BGUI::DEvent& event) const; // a key pressed with Control, and no dialog

    // Widgets that can be read on every background.
    BGUI::Label& addLabel(const std::string& text, Place place);
    BGUI::CheckBox& addCheckBox(const std::string& caption, Place place, bool ticked = false);
    BGUI::Slider& addSlider(const std::string& name, Place place, int width, double value);

    void addBackgroundMenu(Background initial);
    static double previewZoom(const BGUI::Slider& slider); // 1 in the slider's middle

    Widgets widgets{*this};
    Menus menus{*this};

private:
    bool askBeforeClosing() override;
    void leave();

    const std::string fileName;
    bool mayOverwrite;
    bool changed = false;
    Background background = Background::grey;
};
