#include "realm/admissions.h"

#include "core/bgs/native_handoff.h"
#include "system/crypto.h"
#include "system/random.h"

#include <algorithm>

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

SecretBytes Admissions::issue_ticket(ProductKind game, ClassicAdmission admission)
{
    auto ticket = *SecretBytes::copy_of(secure_random().bytes<56>());
    auto const account_id = admission.account.id;
    std::scoped_lock const lock(mutex_);
    by_account_id_[index_of(game)].insert_or_assign(account_id, Ticketed{ticket.clone(), std::move(admission)});
    return ticket;
}

std::optional<ClassicAdmission> Admissions::redeem(ProductKind game, ByteView ticket)
{
    std::scoped_lock const lock(mutex_);
    auto& issued = by_account_id_[index_of(game)];
    auto const found = std::ranges::find_if(
        issued, [&](auto const& entry) { return crypto::equal_in_constant_time(entry.second.ticket.view(), ticket); });
    if (found == issued.end())
        return std::nullopt;
    return std::move(issued.extract(found).mapped().admission);
}

} // namespace realm
