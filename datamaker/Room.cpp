#include "datamaker/Room.h"

#include <array>
#include <cmath>

namespace datamaker {

namespace {

constexpr double secondsOfEcho = 1.3; // until it is a thousandth
constexpr float dullness = 0.35f;     // of the walls: high notes go first
constexpr float bassCut = 0.035f;     // echoes of low notes only blur

// Four walls that pass the sound on to each other. No two lengths have a common divisor.
class Walls {
public:
    Walls()
    {
        for (std::size_t i = 0; i < walls.size(); ++i) {
            walls[i].samples.resize(lengths[i]);
            walls[i].keeps = float(std::pow(0.001, lengths[i] / (secondsOfEcho * sampleRate)));
        }
    }

    struct Echo {
        float left, right;
    };

    Echo pass(float left, float right)
    {
        std::array<float, 4> back;
        for (std::size_t i = 0; i < walls.size(); ++i)
            back[i] = walls[i].hear();

        const float half = (back[0] + back[1] + back[2] + back[3]) / 2;
        for (std::size_t i = 0; i < walls.size(); ++i)
            walls[i].send((i % 2 ? right : left) + back[i] - half);
        return {back[0] + back[2], back[1] + back[3]};
    }

private:
    static constexpr std::array<std::size_t, 4> lengths = {1433, 1867, 2221, 2593};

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
            place = (place + 1) % samples.size();
        }
    };
    std::array<Wall, 4> walls;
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
