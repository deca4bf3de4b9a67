#pragma once

#include <numeric>
#include <ranges>

// Random numbers for play and effects, from the C library's generator, which is seeded once at the
// start of the game.
namespace BGUI {

double randomDouble0to1();          // both ends included
double randomDouble0to1Centered2(); // most likely near the middle
double randomDouble(double min, double max);
double randomDoubleCentered2(double min, double max);
float randomFloat0to1();
float randomFloat(float min, float max);

int randomInt(int min, int max); // max excluded; min when both are equal
int randomIntFromPreRandomValue(int value, int min, int max);

bool randomBool();
double randomAngle(double centre, double spread); // in [0, 360)

// Returns a random index, with a chance in proportion to its weight; 0 if there is nothing to
// choose from.
int randomIndex(std::ranges::forward_range auto&& weights)
{
    const double total = std::accumulate(std::begin(weights), std::end(weights), 0.0);
    const double chosen = randomDouble0to1() * total;
    double sum = 0;
    for (int index = 0; const double weight : weights) {
        sum += weight;
        if (sum >= chosen)
            return index;
        ++index;
    }
    return 0;
}

}
