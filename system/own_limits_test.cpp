#include "system/own_limits.h"

#include "system/files.h"

#include <gtest/gtest.h>

namespace {

TEST(OwnLimits, ConfinedProcessCannotOpenAFile)
{
    EXPECT_EXIT(std::_Exit(confine_this_process() && !files::read("/dev/null") ? 0 : 1), testing::ExitedWithCode(0),
                "");
}

} // namespace
