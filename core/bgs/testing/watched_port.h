#pragma once
#include "core/bgs/sign_in.h"
#include "core/secret.h"

#include <functional>

namespace bgs {

/// Records the callbacks of a sign-in. `user` plays the user on the web page.
struct WatchedPort final : SignInPort {
    /// One word and a space for each callback.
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
