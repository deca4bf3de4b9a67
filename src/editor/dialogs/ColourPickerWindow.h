#pragma once

#include "core/math/Colour.h"
#include "editor/forms/Form.h"

#include <array>

class KGraphic;

// The editors' colour dialog: a hue bar, a square of saturation and value, and four number fields.
// The fields are the colour. The cursors have coordinates of their own, so that they stay in place
// where the fields say nothing, as about the hue of a grey.
class ColourPickerWindow : public Form {
public:
    explicit ColourPickerWindow(BGUI::Window& parent);
    ~ColourPickerWindow() override;

    // Opens the picker on a colour. "Ok" passes the new one to `onOk`; both buttons close it.
    void pick(const BGUI::Colour& start, std::function<void(const BGUI::Colour&)> onOk);

    BGUI::Colour getColour() const; // also while it is open, for a preview
    void setColour(const BGUI::Colour& colour);

    void draw() override;
    void messageMousePressed(int x, int y, int button) override;
    void messageMouseDrag(int x, int y, int button, bool moved) override;

private:
    void createHGraphic();
    void createSvGraphic(float ofHue);
    void setColourCursorAndTexture();
    void drawCursors() const;

    std::array<BGUI::TextInput*, 4> channels; // red, green, blue and alpha
    std::function<void(const BGUI::Colour&)> okAction;
    BGUI::Colour startColour;
    float hue = 1;
    float saturation = 1;
    float value = 1;
    bool draggingSv = false; // where the last press was
    bool draggingHue = false;
    std::unique_ptr<KGraphic> svPicture;
    std::unique_ptr<KGraphic> huePicture;
};
