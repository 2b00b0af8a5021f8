#pragma once
#include "realm/account.h"
#include "system/bytes.h"
#include "system/path.h"
#include "system/result.h"

#include <optional>

namespace realm {

/// Issues and checks tickets and credentials. Both are signed texts, valid for as long as the key is kept.
class Notary {
public:
    /// The purpose of the sign-in page's tickets. A credential's purpose is its game's program code.
    static constexpr std::string_view web_ticket = "web";

    /// Reads the signing key from the folder, or creates it there.
    static Result<Notary> open(Path const& folder);

    /// Returns a different text for each call.
    std::string issue(std::string_view purpose, Account const&) const;
    std::optional<Account> holder_of(std::string_view purpose, ByteView issued) const;

private:
    explicit Notary(Bytes key) : key_(std::move(key)) {}

    std::string signed_text(std::string_view purpose, ByteView name, std::string_view nonce) const;

    Bytes key_;
};

} // namespace realm
