#pragma once
#include "core/bgs/account_messages.h"
#include "core/bgs/client.h"
#include "core/bgs/logon_session.h"

namespace bgs {

/// A game's code as a number, its letters in the low bytes: "S2" is 0x5332.
inline std::uint32_t program_number(ProductKind product)
{
    return read_big_endian<std::uint32_t>(as_bytes(program_code(product)));
}

/// One game of an account.
struct ProgramSummary {
    std::optional<std::string> name;
    std::uint64_t game_account_count = 0;
    std::uint32_t program = 0;
    bool is_trial = false;
    bool is_restricted = false;

    bool operator==(ProgramSummary const&) const = default;
};

struct AccountSummary {
    std::vector<AccountLicense> licenses;
    std::vector<ProgramSummary> programs;
};

AccountSummary summarize(AccountState const&);

CoreResult<AccountSummary> get_account_state(BgsClient&, LogonSession const&);

/// Requests a credential with which the game's next sign-in needs no web page.
CoreResult<SecretBytes> generate_web_credentials(BgsClient&, ProductKind);

} // namespace bgs
