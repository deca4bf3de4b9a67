#pragma once

#include "core/Singleton.h"

#include <string>

// Turns a length into text, with the unit that gives a short number: "21.9cm" or "21.9 centimetres".
class UnitConverter : public BGUI::Singleton<UnitConverter> {
public:
    // Returns "0", without a unit, for anything below a picometre.
    std::string metersToDisplay(double metres, bool abbreviated) const;
    std::string metersUnitDisplay(double metres, double unitSize, const std::string& unitName,
                                  bool abbreviated) const;

private:
    friend class BGUI::Singleton<UnitConverter>;
    UnitConverter() = default;
    ~UnitConverter() = default;
};
