#pragma once

#include "graphics/images/ImageMap.h"
#include "support/RecordingGraphic.h"

#include <memory>
#include <utility>

namespace support {

// Gives the map a picture that writes down what is drawn of it.
inline RecordingGraphic& recordDrawing(BGUI::ImageMap& map)
{
    auto picture = std::make_unique<RecordingGraphic>();
    RecordingGraphic& graphic = *picture;
    map.setGraphic(std::move(picture));
    return graphic;
}

}
