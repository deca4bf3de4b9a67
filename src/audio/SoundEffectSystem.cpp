/*
 * Builds two maps of effects by name from an XML file and serves them to the game and to scripts.
 * The constructor reads the file, and entries are not replaced or removed afterwards, so pointers
 * handed out stay valid. Sounds marked "alwaysneeded" load while the file is read; the others wait
 * until they are marked as needed and loadNeeded runs.
 */
#include "audio/SoundEffectSystem.h"

#include "core/ScriptBinding.h"
#include "core/files/Pathnames.h"
#include "core/files/XmlDocument.h"
#include "host/Log.h"
#include "profile/Options.h"

#include <algorithm>

namespace {

constexpr int mostVoices = 32;

template <class Effect>
Effect* find(const std::map<std::string, std::unique_ptr<Effect>>& effects, const std::string& name)
{
    const auto found = effects.find(name);
    if (found != effects.end())
        return found->second.get();

    // An empty name stands for no sound and returns null quietly; only an unknown name is worth a
    // warning.
    if (!name.empty())
        host::log(host::LogPriority::warning, "audio", "no sound effect " + name);
    return nullptr;
}

template <class Effect>
std::string findName(const std::map<std::string, std::unique_ptr<Effect>>& effects,
                     const Effect* effect)
{
    // Compares addresses one by one. The maps hold no null effects, so null yields an empty name.
    for (const auto& [name, candidate] : effects)
        if (candidate.get() == effect)
            return name;
    return {};
}

}

SoundEffectSystem::SoundEffectSystem()
{
    setSoundEffectVolumeFromOptions();
    readXML();
}

void SoundEffectSystem::readXML()
{
    BGUI::XmlDocument document;
    // Without the file both maps stay empty and the game runs without named effects: look-ups
    // return null.
    if (!document.loadFile(BGUI::Pathnames::instance().getSound() + "soundeffects.xml"))
        return;

    BGUI::XmlElement root = document.getRoot();
    // The element remembers how far the iteration has come, so it must be the same object in each
    // round. That is also why readSound takes its element as non-const.
    while (BGUI::XmlElement element = root.iterateChildren()) {
        if (element.getName() == "sound")
            readSound(element);
        else if (element.getName() == "loopsound")
            readLoopSound(element);
    }
}

void SoundEffectSystem::readSound(BGUI::XmlElement& element)
{
    std::string name;
    // A query returns 0 on success. A sound without a name could not be looked up, so it is
    // skipped.
    if (element.queryStringAttribute("name", name) != 0)
        return;

    // These defaults apply when the attributes are absent.
    double minTimeApart = 0.1;
    bool alwaysNeeded = false;
    element.queryDoubleAttribute("mintimeapart", minTimeApart);
    element.queryBoolAttribute("alwaysneeded", alwaysNeeded);

    auto effect = std::make_unique<SoundEffect>();
    effect->setMinTimeApart(minTimeApart);
    while (BGUI::XmlElement sample = element.iterateChildren("sample")) {
        std::string file;
        float volume = 1;
        sample.queryFloatAttribute("volume", volume);
        // A sample without a file name is left out, but the effect stays. If it ends up with no
        // variants, its play method returns null.
        if (sample.queryStringAttribute("filename", file) == 0)
            effect->addSample(file, volume);
    }

    // Has to follow the loop above, because loadSamples covers only the variants added so far.
    if (alwaysNeeded)
        effect->loadSamples();
    // If a name occurs twice, the later entry wins. Replacing is harmless to callers, as reading
    // happens in the constructor, before a pointer can be handed out.
    soundEffects.insert_or_assign(name, std::move(effect));
}

void SoundEffectSystem::readLoopSound(const BGUI::XmlElement& element)
{
    std::string name;
    std::string file;
    // A loop has one file for all its voices, so here the file name is required as well.
    if (element.queryStringAttribute("name", name) != 0 ||
        element.queryStringAttribute("filename", file) != 0)
        return;

    bool alwaysNeeded = false;
    int voices = 1;
    float volume = 1;
    element.queryBoolAttribute("alwaysneeded", alwaysNeeded);
    element.queryIntAttribute("num", voices);
    element.queryFloatAttribute("volume", volume);

    // The count from the file is limited: 50 gives 32 voices, and a negative number gives none, in
    // which case each request to play returns noVoice.
    auto loop = std::make_unique<SoundEffectLoop>(file, std::clamp(voices, 0, mostVoices), volume);
    if (alwaysNeeded)
        loop->loadSamples();
    soundEffectLoops.insert_or_assign(name, std::move(loop));
}

SoundEffect* SoundEffectSystem::getSoundEffect(const std::string& name) const
{
    return find(soundEffects, name);
}

SoundEffectLoop* SoundEffectSystem::getSoundEffectLoop(const std::string& name) const
{
    return find(soundEffectLoops, name);
}

std::string SoundEffectSystem::getSoundEffectName(const SoundEffect* effect) const
{
    return findName(soundEffects, effect);
}

std::string SoundEffectSystem::getSoundEffectLoopName(const SoundEffectLoop* loop) const
{
    return findName(soundEffectLoops, loop);
}

void SoundEffectSystem::loadNeeded()
{
    // Effects that are already loaded are skipped, and those no longer needed are not unloaded.
    for (const auto& [name, effect] : soundEffects)
        effect->loadIfNeeded();
    for (const auto& [name, loop] : soundEffectLoops)
        loop->loadIfNeeded();
}

void SoundEffectSystem::stopLoopSounds()
{
    // Each creature that holds a voice is told through loopSoundStopped.
    for (const auto& [name, loop] : soundEffectLoops)
        loop->stopAllSamples();
}

void SoundEffectSystem::stopNonLoopSounds()
{
    for (const auto& [name, effect] : soundEffects)
        effect->stopAllSamples();
}

void SoundEffectSystem::stopAllSounds()
{
    stopNonLoopSounds();
    stopLoopSounds();
}

void SoundEffectSystem::setSoundEffectVolumeFromOptions()
{
    // Loops pick up the new value at their creature's next call to play, since SoundFile reads it
    // whenever a volume is set.
    globalEffectVolume = Options::instance().getSoundEffectVolume();
}

void SoundEffectSystem::registerScriptFunctions(lua_State* state)
{
    BGUI::bind(state, *this, &SoundEffectSystem::luaPlaySound, "playSound");
}

// Called from scripts with a name and a volume. The returned 0 tells Lua that there are no
// results, whether or not a sound was played.
int SoundEffectSystem::luaPlaySound(lua_State* state)
{
    const std::string name = BGUI::scriptText(state, 1);
    SoundEffect* const effect = getSoundEffect(name);
    if (!effect)
        return 0;

    // Only warns: the call below then returns without a sound, because an effect does not play
    // before it is loaded.
    if (!effect->isLoaded())
        host::log(host::LogPriority::warning, "audio",
                  "a script plays " + name + ", which is not loaded: mark it \"always\"");
    effect->play(static_cast<float>(BGUI::scriptNumber(state, 2)), 0);
    return 0;
}
