#pragma once

// The word "loading" in the top left corner of the screen.
struct LoadingDisplay {
    static void drawLoadingMessage();
};
