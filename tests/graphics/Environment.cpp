#include "host/Files.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

namespace {

// Keeps the tests away from the settings of whoever runs them.
class OwnPreferences : public testing::Environment {
public:
    void SetUp() override { ASSERT_TRUE(host::files::setWritableFolder(folder.path())); }

private:
    support::TemporaryFolder folder;
};

const testing::Environment* const ownPreferences =
    testing::AddGlobalTestEnvironment(new OwnPreferences);

}
