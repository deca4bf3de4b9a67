#pragma once

#include "gui/buttons/Button.h"

#include <string>

// A button for lists of profiles: a name, centred in a plain frame that follows the button's state.
class PlayerNameButton : public BGUI::Button {
public:
    void setText(const std::string& name) { text = name; }
    const std::string& getText() const { return text; }

    void draw() override;

private:
    std::string text;
};
