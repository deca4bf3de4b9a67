/*
 * Checks that asking for a deleted service during the shutdown stops the program instead of
 * creating the service anew.
 */
#include "core/Singleton.h"

#include <gtest/gtest.h>

namespace {

struct Service : BGUI::Singleton<Service> {};

void useAfterTheShutdown()
{
    Service::instance();
    BGUI::Shutdown::begin();
    Service::deleteInstance();
    Service::instance();
}

}

TEST(SingletonDeathTest, UsingAServiceAfterTheShutdownDeletedItFails)
{
#ifdef NDEBUG
    GTEST_SKIP() << "this build has no assertions";
#endif
    // The call runs in a child process, so this test process survives it and its own shutdown
    // never begins.
    EXPECT_DEATH(useAfterTheShutdown(), "used after the shutdown");
}
