/*
 * Ends at once with exit code 0, without using the engine.
 */
#include "host/Engine.h"

int main()
{
    return 0;
}
