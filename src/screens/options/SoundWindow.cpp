/*
 * Lets the player set the music and effect volumes with two sliders, which are loaded from the
 * options whenever the window appears. Moving the music slider changes the option and the playing
 * music; the effect slider is read only in `okAction`, which applies both and closes the window.
 */
#include "screens/options/SoundWindow.h"

#include "audio/NewMusicSystem.h"
#include "audio/SoundEffectSystem.h"
#include "gui/ScreenNames.h"
#include "gui/widgets/Slider.h"
#include "profile/Options.h"

using namespace BGUI;

SoundWindow::SoundWindow() : OptionsSubWindow(ScreenName::soundWindow, "soundwindowtitle", 400, 470)
{
    addOkButton(Placement::bottom(30), 200);
    effectSlider = &addBoxedSlider(100, "quietlabel", "loudlabel");
    musicSlider = &addBoxedSlider(240, "quietlabel", "loudlabel");
    // Only this slider reports to the window, so `sliderValueChanged` need not ask which one
    // moved.
    musicSlider->setListener(this);
    addLabel(localText("soundeffectvolume"), Placement::top(76));
    addLabel(localText("musicvolume"), Placement::top(216));
}

void SoundWindow::messageBecomeVisible()
{
    effectSlider->setSliderValue(Options::instance().getSoundEffectVolume());
    musicSlider->setSliderValue(Options::instance().getMusicVolume());
}

void SoundWindow::sliderValueChanged(Slider*)
{
    setMusicVolume();
}

void SoundWindow::setMusicVolume()
{
    // The option comes first, because the music system takes its volume from there.
    Options::instance().setMusicVolume(musicSlider->getSliderValue());
    NewMusicSystem::instance().setMusicVolumeFromOptions();
}

void SoundWindow::okAction()
{
    setMusicVolume();
    Options::instance().setSoundEffectVolume(effectSlider->getSliderValue());
    SoundEffectSystem::instance().setSoundEffectVolumeFromOptions();
    closeSubWindow();
}
