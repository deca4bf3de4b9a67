#pragma once

#include <memory>

namespace BGUI {

// The base class of objects that a Watch can point to: windows and listeners.
class Watchable {
protected:
    Watchable() = default;
    Watchable(const Watchable&) {} // nobody watches the copy
    Watchable& operator=(const Watchable&) { return *this; }
    ~Watchable() = default;

    void endWatches() { life.reset(); }

private:
    template <class T>
    friend class Watch;

    std::shared_ptr<char> life; // made for the first watcher
};

// A pointer that becomes null when its target is deleted. Use it for every pointer to a window or a
// listener that is kept beyond the current call.
template <class T>
class Watch {
public:
    Watch(T* watched = nullptr) : target(watched)
    {
        if (!watched)
            return;
        Watchable& watchable = *watched;
        if (!watchable.life)
            watchable.life = std::make_shared<char>();
        life = watchable.life;
    }

    T* get() const { return life.expired() ? nullptr : target; }
    T* operator->() const { return get(); }
    explicit operator bool() const { return get() != nullptr; }

private:
    T* target;
    std::weak_ptr<char> life;
};

}
