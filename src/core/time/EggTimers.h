#pragma once

#include "core/Singleton.h"

#include <vector>

namespace BGUI {

class EggTimer;

// Advances every running countdown by the fixed game step, once an update, in the order in which
// they were started. Timers enter and leave by themselves, also while the round runs.
class EggTimers : public Singleton<EggTimers> {
public:
    void addTimer(EggTimer* timer);
    void removeTimer(EggTimer* timer);
    void update();

private:
    friend class Singleton<EggTimers>;
    EggTimers() = default;
    ~EggTimers() = default;

    std::vector<EggTimer*> timers; // not owned; one that left is a gap until the round is over
};

}
