#pragma once

#include "core/Singleton.h"

#include <vector>

namespace BGUI {

class EggTimer;

// Advances every running timer by the fixed game step, once per update, in the order in which they
// were started. Timers add and remove themselves, also during the update.
class EggTimers : public Singleton<EggTimers> {
public:
    void addTimer(EggTimer* timer);
    void removeTimer(EggTimer* timer);
    void update();

private:
    friend class Singleton<EggTimers>;
    EggTimers() = default;
    ~EggTimers() = default;

    std::vector<EggTimer*> timers; // not owned; a removed timer leaves a null until the update ends
};

}
