#pragma once
#include "realm/account.h"
#include "system/bytes.h"
#include "system/path.h"
#include "system/result.h"

#include <optional>

namespace realm {

/// Issues and checks tickets and credentials. They are signed, not listed, so they hold for as long as the key does.
class Notary {
public:
    /// What the sign-in page's tickets are for; a credential is for its game's code.
    static constexpr std::string_view web_ticket = "web";

    /// The key is kept in the folder.
    static Result<Notary> open(Path const& folder);

    /// Never the same twice.
    std::string issue(std::string_view purpose, Account const&) const;
    std::optional<Account> holder_of(std::string_view purpose, ByteView issued) const;

private:
    explicit Notary(Bytes key) : key_(std::move(key)) {}

    std::string signed_text(std::string_view purpose, ByteView name, std::string_view nonce) const;

    Bytes key_;
};

} // namespace realm
