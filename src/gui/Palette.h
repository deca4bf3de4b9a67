/*
 * Holds compile-time colour constants, one per channel, on a scale where 1 is full strength. The
 * back and overlay colours have no alpha, so the drawing code supplies it: Window::draw passes the
 * window's opacity with the back colour, and a Transition starts from the back colour and passes
 * an alpha taken from its progress.
 */
#pragma once

namespace BGUI {

// The colours that widgets and screens share.
struct Palette {
    static constexpr double defaultBackR = 0, defaultBackG = 0, defaultBackB = 0;
    static constexpr double defaultOverlayR = 0, defaultOverlayG = 0, defaultOverlayB = 0;

    static constexpr float textColourR = 0.39f, textColourG = 0.345f, textColourB = 0,
                           textColourA = 1;
    static constexpr float textBlueColourR = 0.36036f, textBlueColourG = 0.42133f,
                           textBlueColourB = 0.53192f, textBlueColourA = 1;
    // Half transparent, so what lies behind the shadow still shows through.
    static constexpr float textShadowColourR = 0.7f, textShadowColourG = 0.7f,
                           textShadowColourB = 0.7f, textShadowColourA = 0.5f;

    static constexpr float buttonTextColourR = 1, buttonTextColourG = 1, buttonTextColourB = 1,
                           buttonTextColourA = 1;
    static constexpr float buttonTextShadowColourR = 0, buttonTextShadowColourG = 0,
                           buttonTextShadowColourB = 0, buttonTextShadowColourA = 0.8f;

    static constexpr float titleColourR = 0.7f, titleColourG = 0.7f, titleColourB = 0.7f,
                           titleColourA = 0.7f;
    static constexpr float titleShadowColourR = 0, titleShadowColourG = 0, titleShadowColourB = 0,
                           titleShadowColourA = 0.6f;
};

}
