/*
 * Plays a one-shot effect through its sound file and times it with a timer instead of asking the
 * audio device. Loading takes the timer's length from a fixed table or else from the file, playing
 * starts file and timer together, and completion or a stop clears the playing flag. Loading has to
 * come first, since playing returns at once until the file is loaded.
 */
#include "audio/SoundSample.h"

#include "host/Engine.h"

#include <algorithm>
#include <string_view>

namespace {

// Fixed lengths in seconds, which the game's timing relies on. All other files are measured.
struct PresetLength {
    std::string_view name;
    double seconds;
};

constexpr PresetLength presetLengths[] = {
    {"bullet", 0.0875},         {"buzz", 0.3143},           {"click1", 0.0635},
    {"clock", 0.8054},          {"coconut2", 0.0479},       {"dolphinlaugh1", 1.5080},
    {"dolphinsqueal1", 0.1852}, {"dolphinsqueal2", 0.7728}, {"dolphinsqueal3", 0.3596},
    {"goodie1", 0.6576},        {"gooyumyum1", 0.7909},     {"humpback7", 1.2307},
    {"puff1", 0.1714},          {"puff2", 0.1971},          {"puff3", 0.1714},
    {"puff4", 0.1714},          {"splash11", 1.2022},
};

// Also stands in when there is no engine, no path or no positive measurement, so a missing sound
// still gets a timer of 0.3 seconds.
constexpr double unknownLength = 0.3;

double measure(const std::string& path)
{
    host::Engine* engine = host::Engine::current();
    return engine && !path.empty() ? engine->audio().length(path) : 0;
}

}

double SoundSample::getPresetSampleLength(const std::string& name)
{
    const auto preset = std::ranges::find(presetLengths, name, &PresetLength::name);
    if (preset != std::end(presetLengths))
        return preset->seconds;

    const double measured = measure(SoundFile::findPath(name));
    return measured > 0 ? measured : unknownLength;
}

void SoundSample::load()
{
    if (file.isLoaded())
        return;

    file.load(false);
    setTimerLength(getPresetSampleLength(getName()));
}

void SoundSample::play(float volume, float)
{
    if (!file.isLoaded())
        return;

    // Ends the earlier run of file and timer before the new volume is set.
    if (playing)
        stop();
    file.setVolume(volume);
    file.play();
    playing = true;
    resetTimer();
    startTimer();
}

void SoundSample::stop()
{
    file.stop();
    playing = false;
    stopTimer();
}
