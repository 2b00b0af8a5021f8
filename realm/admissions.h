#pragma once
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

/// Whom the front door has sent on to the native service. Any thread may use it.
class Admissions {
public:
    /// A fresh 64-byte seed, in the place of the account's earlier one.
    SecretBytes issue(Account const&);
    std::optional<Admission> find(std::string_view mail) const;

private:
    mutable std::mutex mutex_;
    std::map<std::string, Admission, std::less<>> by_mail_;
};

} // namespace realm
