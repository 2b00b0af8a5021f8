#include "core/error.h"

#include <gtest/gtest.h>

#include <cerrno>

namespace {

TEST(CoreError, HasOneTextForUsersAndOneForDevelopers)
{
    struct Case {
        CoreError error;
        char const* text;
        char const* debug_text;
    };
    Case const cases[] = {
        {{CoreError::Transport, "no \"route\""}, "transport error: no \"route\"", R"(Transport("no \"route\""))"},
        {CoreError::unmapped_native_route(3, 7), "unsupported native record route slot=3 command=7",
         "UnmappedNativeRoute { slot: 3, command: 7 }"},
        {CoreError::native_resume_rejected(-1, Int128{1} << 64),
         "native Battle.net resume was rejected (error=-1 wait=18446744073709551616)",
         "NativeResumeRejected { error_code: -1, wait: 18446744073709551616 }"},
        {os_error(EPIPE), "Broken pipe (os error 32)", R"x(Io("Broken pipe (os error 32)"))x"},
        {CoreError::protobuf_decode("bad", {{"Header", "token"}}),
         "failed to decode Protobuf message: Header.token: bad", R"(ProtobufDecode("Header.token: bad"))"},
        {CoreError::json("eof", 3, 14), "eof at line 3 column 14", R"(Json("eof at line 3 column 14"))"},
        {CoreError::json("eof"), "eof", R"(Json("eof"))"},
    };
    for (auto const& c : cases) {
        EXPECT_EQ(c.error.to_string(), c.text);
        EXPECT_EQ(c.error.debug_text(), c.debug_text);
    }
}

TEST(CoreError, TryKeepsTheTimeoutOfASystemError)
{
    auto const read = []() -> CoreResult<int> { return TRY(Result<int>(fail(os_error(ETIMEDOUT)))); };
    EXPECT_TRUE(read().error().is(CoreError::Io));
    EXPECT_TRUE(read().error().is_timeout());
}

} // namespace
