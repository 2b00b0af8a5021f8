#pragma once
#include "core/session/credential_store.h"
#include "system/interruption.h"

#include <functional>
#include <memory>
#include <mutex>

namespace session {

/// Lets a sign-out take hold at once, from the client's thread, however long its command waits for the network
/// thread: the user may quit in the next moment. It stands before a game's credential store, and both threads share it.
class SignOutLatch final : public CredentialStore {
public:
    explicit SignOutLatch(std::unique_ptr<CredentialStore> store) : store_(std::move(store)) {}

    /// The client's side: cuts whatever waits for the service's answer, and removes the credential. A failure to
    /// remove it is left for the network thread to meet again, and to report.
    void close();

    // The network thread's side.
    void cover_this_thread() const { interruption_.cover_this_thread(); }
    /// It has come to the sign-out's command.
    void reopen();
    /// Stores something of the account. While the latch is closed, that is the account being left, and nothing is done.
    CoreResult<> keep(std::function<CoreResult<>()> const& write);

    /// One that can't be read would end every sign-in, so it goes.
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
