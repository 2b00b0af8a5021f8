#include "core/session/sign_out_latch.h"

namespace session {

void SignOutLatch::close()
{
    std::scoped_lock const lock(mutex_);
    ++waiting_sign_outs_;
    interruption_.raise();
    (void)store_->remove();
}

void SignOutLatch::reopen()
{
    std::scoped_lock const lock(mutex_);
    if (waiting_sign_outs_ > 0 && --waiting_sign_outs_ == 0)
        interruption_.lower();
}

CoreResult<> SignOutLatch::keep(std::function<CoreResult<>()> const& write)
{
    std::scoped_lock const lock(mutex_);
    return waiting_sign_outs_ > 0 ? CoreResult<>() : write();
}

CoreResult<std::optional<SecretBytes>> SignOutLatch::load()
{
    std::scoped_lock const lock(mutex_);
    auto credential = store_->load();
    if (!credential)
        (void)store_->remove();
    return std::move(credential).value_or(std::nullopt);
}

CoreResult<> SignOutLatch::store(SecretBytes const& credential)
{
    return keep([&] { return store_->store(credential); });
}

CoreResult<> SignOutLatch::remove()
{
    std::scoped_lock const lock(mutex_);
    return store_->remove();
}

} // namespace session
