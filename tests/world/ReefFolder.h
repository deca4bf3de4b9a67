#pragma once

#include "graphics/DataFolder.h"

// Something for levels to show: the cells "coral" (64 x 32 pixels) and "rock" (32 x 32), and the
// animation "weed".
struct ReefFolder : DataFolder {
    ReefFolder()
    {
        write(imageMaps, R"(<imagemaps><imagemap name="reef" width="64" height="64">
            <cell name="coral" x1="0" y1="0" x2="64" y2="32"/>
            <cell name="rock" x1="0" y1="32" x2="32" y2="64"/></imagemap></imagemaps>)");
        write(animations, R"(<animationdefs><animationdef name="weed" time="1">
            <frame cellname="rock"/></animationdef></animationdefs>)");
    }
};
