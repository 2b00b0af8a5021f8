#include "realm/admissions.h"

#include "core/bgs/native_handoff.h"
#include "system/random.h"

namespace realm {

SecretBytes Admissions::issue(Account const& account)
{
    auto seed = *SecretBytes::copy_of(secure_random().bytes<bgs::NativeHandoff::session_key_size>());
    std::scoped_lock const lock(mutex_);
    by_mail_.insert_or_assign(account.mail, Admission{account, seed.clone()});
    return seed;
}

std::optional<Admission> Admissions::find(std::string_view mail) const
{
    std::scoped_lock const lock(mutex_);
    auto const found = by_mail_.find(mail);
    if (found == by_mail_.end())
        return std::nullopt;
    return Admission{found->second.account, found->second.seed.clone()};
}

} // namespace realm
