#pragma once

#include "host/Log.h"

namespace BGUI {

// True from the moment the game starts to take itself apart.
struct Shutdown {
    static inline bool hasBegun = false;
};

// One process-wide object, made on first use and deleted at a fixed place of the shutdown.
// The destructor of T still finds the instance. Derive as `class Options : public Singleton<Options>`
// with a private constructor and `friend class Singleton<Options>`.
template <class T>
class Singleton {
public:
    static T& instance()
    {
        if (!pinstance) {
            if (Shutdown::hasBegun && wasDeleted)
                host::log(host::LogPriority::warning, "singleton",
                          "a service was asked for after its end and is made again");
            pinstance = new T;
        }
        return *pinstance;
    }

    // For code that may run before the first use or after the end.
    static T* existing() { return pinstance; }

    static void deleteInstance()
    {
        delete pinstance;
        pinstance = nullptr;
        wasDeleted = true;
    }

protected:
    Singleton() = default;
    ~Singleton() = default;
    Singleton(const Singleton&) = delete;
    Singleton& operator=(const Singleton&) = delete;

private:
    static inline T* pinstance = nullptr;
    static inline bool wasDeleted = false;
};

}
