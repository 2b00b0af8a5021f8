#pragma once
#include "core/session/credential_store.h"
#include "system/interruption.h"

#include <functional>
#include <memory>
#include <mutex>

namespace session {

/// Makes a sign-out take effect at once, from the client's thread, since the user may quit before the network thread
/// handles the command. Wraps a game's credential store, and is shared by both threads.
class SignOutLatch final : public CredentialStore {
public:
    explicit SignOutLatch(std::unique_ptr<CredentialStore> store) : store_(std::move(store)) {}

    /// Called by the client. Interrupts requests that wait for the service, and removes the credential. The network
    /// thread tries to remove it again, and reports a failure.
    void close();

    // Called by the network thread
    void cover_this_thread() const { interruption_.cover_this_thread(); }
    /// Called for each `SignOut` command that the network thread receives.
    void reopen();
    /// Calls `write` to store data of the account. While the latch is closed, the account is being signed out, and
    /// nothing is stored.
    CoreResult<> keep(std::function<CoreResult<>()> const& write);

    /// Removes a credential that can't be read, since it would end every sign-in.
    CoreResult<std::optional<SecretBytes>> load() override;
    CoreResult<> store(SecretBytes const&) override;
    CoreResult<> remove() override;

private:
    std::mutex mutex_;
    std::unique_ptr<CredentialStore> store_;
    Interruption interruption_;
    unsigned waiting_sign_outs_ = 0;
};

} // namespace session
