#include "datamaker/Reverb.h"

#include <array>
#include <cmath>

namespace datamaker {

namespace {

constexpr double secondsOfEcho = 1.3; // until the echo has faded to a thousandth
constexpr float dullness = 0.35f;     // how much the walls damp high notes
constexpr float bassCut = 0.035f;     // reverb on low notes only muddies them

// Delay lines that feed each other. No two lengths have a common divisor, so their echoes never add
// up to a tone.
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

    // The first pass only builds up the reverb, so that the loop's beginning has the echoes of its
    // end.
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
