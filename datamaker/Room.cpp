#include "datamaker/Room.h"

#include <array>
#include <cmath>

namespace datamaker {

namespace {

constexpr double secondsOfEcho = 1.3; // until it is a thousandth
constexpr float dullness = 0.35f;     // of the walls: high notes go first
constexpr float bassCut = 0.035f;     // echoes of low notes only blur

// Walls that pass the sound on to each other. No two lengths have a common divisor, so that their
// echoes never meet in one tone.
class Walls {
public:
    Walls()
    {
        for (std::size_t i = 0; i < count; ++i) {
            walls[i].samples.resize(lengths[i]);
            walls[i].keeps = float(std::pow(0.001, lengths[i] / (secondsOfEcho * sampleRate)));
        }
    }

    struct Echo {
        float left, right;
    };

    Echo pass(float left, float right)
    {
        std::array<float, count> back;
        Echo heard{0, 0};
        for (std::size_t i = 0; i < count; ++i) {
            back[i] = walls[i].hear();
            (i % 2 ? heard.right : heard.left) += back[i];
        }

        const float shared = (heard.left + heard.right) * 2 / count;
        for (std::size_t i = 0; i < count; ++i)
            walls[i].send((i % 2 ? right : left) + back[i] - shared);
        return heard;
    }

private:
    static constexpr std::size_t count = 8;
    static constexpr std::array<std::size_t, count> lengths = {1433, 1601, 1867, 2053,
                                                               2251, 2399, 2617, 2797};

    struct Wall {
        Samples samples;
        std::size_t place = 0;
        float keeps = 0;
        float dulled = 0;

        float hear()
        {
            dulled += (1 - dullness) * (samples[place] - dulled);
            return dulled * keeps;
        }
        void send(float sample)
        {
            samples[place] = sample;
            if (++place == samples.size())
                place = 0;
        }
    };
    std::array<Wall, count> walls;
};

}

void addEchoes(Samples& left, Samples& right, double loudness)
{
    Walls walls;
    float lowLeft = 0, lowRight = 0;
    const auto volume = static_cast<float>(loudness);
    const Samples dryLeft = left;
    const Samples dryRight = right;

    // The first round only fills the room, so that the loop begins as it will go on.
    for (const bool isHeard : {false, true}) {
        for (std::size_t i = 0; i < left.size(); ++i) {
            lowLeft += bassCut * (dryLeft[i] - lowLeft);
            lowRight += bassCut * (dryRight[i] - lowRight);
            const auto echo = walls.pass(dryLeft[i] - lowLeft, dryRight[i] - lowRight);
            if (isHeard) {
                left[i] += volume * echo.left;
                right[i] += volume * echo.right;
            }
        }
    }
}

}
