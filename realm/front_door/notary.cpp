#include "realm/front_door/notary.h"

#include "system/crypto.h"
#include "system/files.h"
#include "system/random.h"
#include "system/strings.h"

#include <fmt/core.h>

namespace realm {

Result<Notary> Notary::open(Path const& folder)
{
    auto const file = folder / "notary.key";
    TRY(files::create_once(file, secure_random().bytes<32>(), files::Access::OwnerOnly));
    return Notary(TRY(files::read(file)));
}

std::string Notary::issue(std::string_view purpose, Account const& account) const
{
    return signed_text(purpose, as_bytes(account.name), to_hex(secure_random().bytes<8>()));
}

std::optional<Account> Notary::holder_of(std::string_view purpose, ByteView issued) const
{
    auto const pieces = strings::split(as_text(issued), '-');
    auto const name = pieces.size() == 4 ? from_hex(pieces[1]) : std::nullopt;
    if (!name || !crypto::equal_in_constant_time(issued, as_bytes(signed_text(purpose, *name, pieces[2]))))
        return std::nullopt;
    return account_named(std::string(as_text(*name)));
}

std::string Notary::signed_text(std::string_view purpose, ByteView name, std::string_view nonce) const
{
    auto const claim = fmt::format("{}-{}-{}", purpose, to_hex(name), nonce);
    return claim + "-" + to_hex(crypto::hmac_sha256(key_, {as_bytes(claim)}));
}

} // namespace realm
