#pragma once

#include "gui/Window.h"

namespace BGUI {

// A bar that is full at 1 and empty at 0. It glides to a new ratio.
class ProgressBar : public Window {
public:
    void setActualRatioFull(double ratio);        // the one to show
    void setDisplayRatioFull(double ratio);       // the one shown now
    void setActualDisplayRatioFull(double ratio); // both: no glide
    double getActualRatioFull() const { return actualRatioFull; }
    double getDisplayRatioFull() const { return displayRatioFull; }
    void setSmooth(bool on) { smooth = on; } // false: it never glides

    int getBarWidth() const;
    virtual int getMaxBarWidth() const { return getPixWidth(); }

    void updateSelf() override;
    void draw() override;

private:
    double actualRatioFull = 0;
    double displayRatioFull = 0;
    bool smooth = true;
};

}
