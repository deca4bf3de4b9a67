#pragma once

#include "audio/SoundEffect.h"
#include "audio/SoundEffectLoop.h"
#include "core/Singleton.h"

#include <map>
#include <memory>
#include <string>

struct lua_State;

namespace BGUI {

class XmlElement;

}

// Every named sound effect, from "soundeffects.xml" in the sounds folder. One-shot effects and loops
// have names of their own. Look an effect up once and keep the pointer: it lives as long as the system.
class SoundEffectSystem : public BGUI::Singleton<SoundEffectSystem> {
public:
    static bool instanceExists() { return existing() != nullptr; }

    // Look-ups return null for an unknown name, and an empty name for an unknown effect.
    SoundEffect* getSoundEffect(const std::string& name) const;
    SoundEffectLoop* getSoundEffectLoop(const std::string& name) const;
    std::string getSoundEffectName(const SoundEffect* effect) const;
    std::string getSoundEffectLoopName(const SoundEffectLoop* loop) const;

    void loadNeeded(); // loads the sounds marked as needed since the last call
    void stopLoopSounds();
    void stopNonLoopSounds();
    void stopAllSounds();
    void printUnusedFiles() const {} // this platform has nowhere to print them

    // The player's volume setting, 0 to 1. One-shot sounds that are already playing keep the old one.
    double getGlobalEffectVolume() const { return globalEffectVolume; }
    void setSoundEffectVolumeFromOptions();

    void registerScriptFunctions(lua_State* state);
    int luaPlaySound(lua_State* state);

private:
    friend class BGUI::Singleton<SoundEffectSystem>;
    SoundEffectSystem();
    ~SoundEffectSystem() = default;

    void readXML();
    void readSound(BGUI::XmlElement& element);
    void readLoopSound(const BGUI::XmlElement& element);

    double globalEffectVolume = 1;
    std::map<std::string, std::unique_ptr<SoundEffect>> soundEffects;
    std::map<std::string, std::unique_ptr<SoundEffectLoop>> soundEffectLoops;
};
