#pragma once
#include "product/product.h"
#include "realm/account.h"
#include "system/secret.h"

#include <map>
#include <mutex>
#include <optional>
#include <string_view>

namespace realm {

/// An account that may sign in to the native service, and the seed that client and server must prove to know.
struct Admission {
    Account account;
    SecretBytes seed;
};

/// An account that may sign in to a game's classic service, and the values that the front door gave to its client.
struct ClassicAdmission {
    Account account;
    SecretBytes session_key;
    std::string ciid;
};

/// The accounts that the front door has handed off to a game's service. Any thread may use it.
class Admissions {
public:
    /// Issues a new 64-byte seed, which replaces the account's earlier one.
    SecretBytes issue(Account const&);
    std::optional<Admission> find(std::string_view mail) const;

    /// Issues a new 56-byte ticket, which replaces the account's earlier one for this game.
    SecretBytes issue_ticket(ProductKind, ClassicAdmission);
    /// Each ticket is accepted once, and only for its own game.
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
