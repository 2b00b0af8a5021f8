#include "core/session/sign_out_latch.h"

namespace session {

void SignOutLatch::close()
{
    std::scoped_lock const lock(mutex_);
    ++waiting_sign_outs_;
    update_interruption();
    (void)store_->remove();
}

void SignOutLatch::reopen()
{
    std::scoped_lock const lock(mutex_);
    if (waiting_sign_outs_ > 0)
        --waiting_sign_outs_;
    update_interruption();
}

void SignOutLatch::set_signing_in(bool signing_in)
{
    std::scoped_lock const lock(mutex_);
    signing_in_ = signing_in;
    update_interruption();
}

CoreResult<std::optional<SecretBytes>> SignOutLatch::load()
{
    std::scoped_lock const lock(mutex_);
    return store_->load();
}

CoreResult<> SignOutLatch::store(SecretBytes const& credential)
{
    std::scoped_lock const lock(mutex_);
    return waiting_sign_outs_ > 0 ? CoreResult<>() : store_->store(credential);
}

CoreResult<> SignOutLatch::remove()
{
    std::scoped_lock const lock(mutex_);
    return store_->remove();
}

void SignOutLatch::update_interruption()
{
    if (signing_in_ && waiting_sign_outs_ > 0)
        interruption_.raise();
    else
        interruption_.lower();
}

} // namespace session
