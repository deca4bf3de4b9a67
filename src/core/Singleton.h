#pragma once

#include <cassert>
#include <vector>

namespace BGUI {

// The state of the game's shutdown, which ends every service in one fixed order.
struct Shutdown {
    static void begin()
    {
        hasBegun = true;
        ++number;
    }

    static inline bool hasBegun = false;
    static inline int number = 0; // tests start and end the game many times in one process

    // The deleteInstance of every service that exists, the oldest service first.
    static inline std::vector<void (*)()> liveServices;
};

// One process-wide service, created on first use and deleted by the list in app/StartUp.cpp.
// The destructor of T still finds the instance. Derive as `class Options : public Singleton<Options>`
// with a private constructor and `friend class Singleton<Options>`.
template <class T>
class Singleton {
public:
    static T& instance()
    {
        if (!pinstance) {
            assert(!hasEnded() && "a service is used after the shutdown has deleted it");
            pinstance = new T;
            Shutdown::liveServices.push_back(deleteInstance);
        }
        return *pinstance;
    }

    // Returns null instead of creating the service. For code that may run before or after its life.
    static T* existing() { return pinstance; }

    static void deleteInstance()
    {
        if (pinstance)
            std::erase(Shutdown::liveServices, deleteInstance);
        delete pinstance;
        pinstance = nullptr;
        if (Shutdown::hasBegun)
            endedInShutdown = Shutdown::number;
    }

protected:
    Singleton() = default;
    ~Singleton() = default;
    Singleton(const Singleton&) = delete;
    Singleton& operator=(const Singleton&) = delete;

private:
    static bool hasEnded() { return Shutdown::hasBegun && endedInShutdown == Shutdown::number; }

    static inline T* pinstance = nullptr;
    static inline int endedInShutdown = -1;
};

}
