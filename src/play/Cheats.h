#pragma once

#include "core/Singleton.h"
#include "profile/DeveloperSwitches.h"

#include <string>

namespace BGUI {
class DEvent;
}

// Developer mode and its keys. Typing the developer code of the settings switches the mode on and
// off. While it is on, Tab with most digits changes a developer switch, and the grave accent opens the
// console. The switches themselves are `developerSwitches`, so that lower modules can read them.
class Cheats : public BGUI::Singleton<Cheats> {
public:
    void messageCallback(BGUI::DEvent& event); // gets every event, after the windows
    bool isDeveloperMode() const { return developerMode; }
    bool allowLevelToCount() const { return developerSwitches.allowLevelToCount(); }

    void setShowCollisionInfo(bool on) { developerSwitches.showCollisionInfo = on; }
    void setShowWaterInfo(bool on) { developerSwitches.showWaterInfo = on; }
    void setShowPaths(bool on) { developerSwitches.showPaths = on; }
    void setShowWorldMapPos(bool on) { developerSwitches.showWorldMapPos = on; }
    void setShowLoadPosition(bool on) { developerSwitches.showLoadPosition = on; }
    void setShowAmbientSound(bool on) { developerSwitches.showAmbientSound = on; }
    void setShowWaveMaker(bool on) { developerSwitches.showWaveMaker = on; }
    void setWideEyes(bool on) { developerSwitches.wideEyes = on; }
    void setSmallEyes(bool on) { developerSwitches.smallEyes = on; }
    void setBigEyes(bool on) { developerSwitches.bigEyes = on; }
    void setCyclops(bool on) { developerSwitches.cyclops = on; }
    void setPersonify(bool on) { developerSwitches.personify = on; }
    void setFelinify(bool on) { developerSwitches.felinify = on; }
    void setRainbowColor(bool on) { developerSwitches.rainbowColor = on; }
    void setSuperFast(bool on) { developerSwitches.superFast = on; }
    void setGoThroughWalls(bool on) { developerSwitches.goThroughWalls = on; }
    void setInvinsible(bool on) { developerSwitches.invinsible = on; }
    void setGravityWell(bool on) { developerSwitches.gravityWell = on; }

    // This platform has no on-screen keyboard for cheats.
    void update() {}
    void closeKeyboardAndConsole() {}
    void textFieldEnterKey() {}
    void enterVirtualNumber(const std::string& number) {}
    void resetVirtualCheatKeyboard() {}

private:
    friend class BGUI::Singleton<Cheats>;
    Cheats() = default;
    ~Cheats() { developerSwitches = {}; }

    void characterTyped(char character);
    void developerKeyPressed(int key);

    std::string typedCharacters; // the last ones, at most as many as the code has
    bool developerMode = false;
};

inline bool keyboardShouldReturn()
{
    return false;
}
