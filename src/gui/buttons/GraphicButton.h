#pragma once

#include "gui/buttons/ButtonLooks.h"
#include "gui/widgets/CellImage.h"

#include <string>

namespace BGUI {

// A button that shows a picture for each of its states. It is as large as that picture unless it was
// given a size; then the picture is stretched.
class GraphicButton : public Button {
public:
    void setGraphic(const std::string& up, const std::string& down, const std::string& over,
                    const std::string& disabled); // by cell name
    void setGraphic(ImageMap* map, int up, int down, int over, int disabled);
    void setShiftOnDown(int x, int y); // pixels that the picture moves while the button is down

    void setUpColor(double r, double g, double b, double a);
    void setDownColor(double r, double g, double b, double a);
    void setOverColor(double r, double g, double b, double a);
    void setDisabledColor(double r, double g, double b, double a);
    void setColorAll(double r, double g, double b, double a);

    // What the picture says, for players who don't read English.
    void setTranslation(const std::string& caption) { translation = caption; }

    ImageMap* getCurrentCell() const; // selects the state's cell and tint; null if there is none

    void updateSelf() override;
    void draw() override;

private:
    struct Look {
        CellImage image;
        Colour tint;
    };

    void takeNaturalSize();
    void drawTranslation();

    ButtonLooks<Look> looks;
    int shiftOnDownX = 0;
    int shiftOnDownY = 0;
    std::string translation;
};

}
