#include "core/games/wc3/offline_cookie.h"

#include "system/files.h"
#include "system/folders.h"
#include "system/protected_file.h"

namespace wc3 {
namespace {

CoreError store_error(protected_file::Failure const& failure)
{
    return {CoreError::Authentication,
            fmt::format("WC3 offline cookie could not {}: {}", failure.operation, failure.text)};
}

CoreResult<> check_length(ByteView cookie)
{
    if (cookie.empty() || cookie.size() > longest_cookie)
        return fail(CoreError::Authentication, "WC3 offline cookie has an invalid length");
    return {};
}

} // namespace

OfflineCookieStore::OfflineCookieStore(Environment const& environment)
{
    if (auto const folder = folders::user_data(environment))
        path_ = *folder / "WC3" / "wc3-offline-cookie.bin";
}

CoreResult<std::optional<SecretBytes>> OfflineCookieStore::read() const
{
    if (!path_)
        return std::nullopt;
    auto const shape = TRY(protected_file::inspect(*path_).map_error(store_error));
    if (!shape)
        return std::nullopt;
    if (!shape->is_regular || shape->size == 0 || shape->size > longest_cookie + protected_file::overhead)
        return fail(CoreError::Authentication, "WC3 offline cookie has an invalid file shape");

    auto cookie = TRY(protected_file::read(*path_).map_error(store_error));
    if (!cookie)
        return std::nullopt;
    TRY(check_length(*cookie));
    return SecretBytes::from(*std::move(cookie));
}

CoreResult<> OfflineCookieStore::replace(ByteView cookie) const
{
    TRY(check_length(cookie));
    if (!path_)
        return fail(CoreError::Authentication, "could not locate a WC3 offline-cookie directory");
    return protected_file::replace(*path_, cookie).map_error(store_error);
}

CoreResult<> OfflineCookieStore::remove() const
{
    if (!path_)
        return {};
    if (auto const removed = files::remove(*path_); !removed)
        return fail(store_error({"delete", removed.error().text}));
    return {};
}

} // namespace wc3
