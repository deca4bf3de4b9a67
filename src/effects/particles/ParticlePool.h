#pragma once

#include "core/math/Matrix2d.h"
#include "effects/EffectCell.h"

#include <algorithm>
#include <iterator>
#include <vector>

// A fixed number of particles of one kind: the base of every particle engine. Nothing is allocated
// after construction. An effect takes a particle, fills it in and hands it back at once:
//
//     if (Particle* spark = engine.popInactive()) {
//         spark->pos = ...;
//         engine.pushActive(spark);
//     }
//
// The kind P derives from BasicParticle and names its `pictures` and `recyclesOldest`.
template <class P>
class ParticlePool {
public:
    explicit ParticlePool(int capacity) : slots(std::max(capacity, 0))
    {
        ends.older = ends.newer = &ends;
        freeSlots.reserve(slots.size());
        for (Slot& slot : slots)
            freeSlots.push_back(&slot);
        forgetPictures();
    }
    ParticlePool(const ParticlePool&) = delete;
    ParticlePool& operator=(const ParticlePool&) = delete;

    // Returns a particle with its initial values. When none is free, kinds that recycle give up
    // their oldest particle; the others return null.
    P* popInactive()
    {
        if (P::recyclesOldest && freeSlots.empty()) {
            Slot* const oldest = ends.newer == updating ? updating->newer : ends.newer;
            if (oldest != &ends)
                release(*oldest);
        }
        return popInactiveOnlyInactive();
    }
    P* forcePopInactive() { return popInactive(); }

    P* popInactiveOnlyInactive()
    {
        if (freeSlots.empty())
            return nullptr;
        P* const particle = freeSlots.back();
        freeSlots.pop_back();
        *particle = P();
        return particle;
    }

    // Shows a particle that was taken from this engine, on top of the others.
    void pushActive(P* particle)
    {
        Slot* const slot = static_cast<Slot*>(particle);
        slot->older = ends.older;
        slot->newer = &ends;
        ends.older = ends.older->newer = slot;
        ++activeCount;
    }

    void clearActive()
    {
        while (activeCount > 0)
            release(*ends.older);
    }

    int getCapacity() const { return static_cast<int>(slots.size()); }
    int getNumActive() const { return activeCount; }

    // Visits the active particles, oldest first.
    template <class Visit>
    void forEachActive(const Visit& visit) const
    {
        for (const Slot* slot = ends.newer; slot != &ends; slot = slot->newer)
            visit(static_cast<const P&>(*slot));
    }

    void draw(const BGUI::Matrix2d& worldToScreen, float opacity) const
    {
        const double scale = worldToScreen.getScale();
        forEachActive([&](const P& particle) {
            const auto index = static_cast<std::size_t>(particle.getPictureIndex());
            if (index < std::size(cells))
                cells[index].drawCentred(
                    worldToScreen * particle.pos, scale * particle.getDrawnSize(), particle.angle,
                    particle.colour, particle.getDrawnOpacity() * opacity, particle.additive);
        });
    }

protected:
    ~ParticlePool() = default;

    // Changes the active particles, oldest first, and frees those that finish. `change` may add
    // particles: the same pass reaches them, and they never replace the one being changed.
    template <class Change>
    void changeEach(const Change& change)
    {
        for (updating = ends.newer; updating != &ends;) {
            Slot& slot = *updating;
            change(static_cast<P&>(slot));
            updating = slot.newer;
            if (slot.finished)
                release(slot);
        }
        updating = nullptr;
    }

    const EffectCell& getPicture(int index) const { return cells[index]; }
    void forgetPictures() { std::ranges::copy(P::pictures, cells); }

private:
    struct Slot : P {
        Slot* older = nullptr;
        Slot* newer = nullptr;
    };

    void release(Slot& slot)
    {
        slot.older->newer = slot.newer;
        slot.newer->older = slot.older;
        freeSlots.push_back(&slot);
        --activeCount;
    }

    std::vector<Slot> slots;
    std::vector<Slot*> freeSlots; // last in, first out
    Slot ends;                    // closes the ring of active slots; its `newer` is the oldest
    Slot* updating = nullptr;
    int activeCount = 0;
    EffectCell cells[std::size(P::pictures)];
};
