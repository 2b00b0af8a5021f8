#pragma once
#include "core/bgs/sign_in.h"
#include "core/secret.h"

#include <functional>

namespace bgs {

/// Notes what a sign-in asks of it, and lets a test play the user.
struct WatchedPort final : SignInPort {
    /// A word and a blank for each call.
    std::string story;
    std::function<CoreResult<SecretBytes>(Url const&)> user;

    CoreResult<> delete_credential() override
    {
        story += "delete ";
        return {};
    }

    CoreResult<SecretBytes> request_web_sign_in(Url page) override
    {
        story += "ask ";
        return user(page);
    }

    void pause_watchdog(bool paused) override { story += paused ? "pause " : "resume "; }
};

} // namespace bgs
