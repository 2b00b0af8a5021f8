#pragma once
#include "product/product.h"
#include "realm/account.h"
#include "system/secret.h"

#include <map>
#include <mutex>
#include <optional>
#include <string_view>

namespace realm {

/// The right of an account to enter the native service, and the seed that both sides prove to know.
struct Admission {
    Account account;
    SecretBytes seed;
};

/// The right of an account to enter a game's classic service, and what its logon at the front door was told.
struct ClassicAdmission {
    Account account;
    SecretBytes session_key;
    std::string ciid;
};

/// Whom the front door has sent on to which game's service. Any thread may use it.
class Admissions {
public:
    /// A fresh 64-byte seed, in the place of the account's earlier one.
    SecretBytes issue(Account const&);
    std::optional<Admission> find(std::string_view mail) const;

    /// A fresh 56-byte ticket, in the place of the account's earlier one for that game.
    SecretBytes issue_ticket(ProductKind, ClassicAdmission);
    /// A ticket is good once, and for its own game.
    std::optional<ClassicAdmission> redeem(ProductKind, ByteView ticket);

private:
    struct Ticketed {
        SecretBytes ticket;
        ClassicAdmission admission;
    };

    mutable std::mutex mutex_;
    std::map<std::string, Admission, std::less<>> by_mail_;
    PerProduct<std::map<std::uint32_t, Ticketed>> by_account_id_;
};

} // namespace realm
