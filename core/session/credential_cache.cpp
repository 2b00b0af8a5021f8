#include "core/session/credential_cache.h"

#include "system/files.h"
#include "system/protected_file.h"

namespace session {
namespace {

using MaybeCredential = CoreResult<std::optional<SecretBytes>>;

constexpr std::size_t longest_file = CredentialCache::longest_credential + protected_file::overhead;

CoreError cache_error(protected_file::Failure const& failure)
{
    return {CoreError::Authentication, fmt::format("credential cache {} failed: {}", failure.operation, failure.text)};
}

tl::unexpected<CoreError> invalid_length()
{
    return fail(CoreError::Authentication, "credential cache has an invalid length");
}

MaybeCredential read_credential(Path const& file)
{
    auto plain = TRY(protected_file::read(file).map_error(cache_error));
    if (!plain)
        return std::nullopt;
    auto credential = SecretBytes::from(*std::move(plain));
    if (!credential || credential->size() > CredentialCache::longest_credential)
        return invalid_length();
    return credential;
}

} // namespace

MaybeCredential CredentialCache::load()
{
    auto const own_file = TRY(primary());
    bool const from_older = has_older_file() && !files::exists(own_file);
    auto const& file = from_older ? *paths_.legacy : own_file;

    auto const shape = TRY(protected_file::inspect(file).map_error(cache_error));
    if (shape && !shape->is_regular)
        return fail(CoreError::Authentication, "credential cache is not a regular file");
    bool const signed_out = shape && shape->size == 0 && !from_older;
    if (!shape || signed_out)
        return std::nullopt;
    if (shape->size > longest_file)
        return invalid_length();
    return read_credential(file);
}

CoreResult<> CredentialCache::store(SecretBytes const& credential)
{
    if (credential.size() > longest_credential)
        return invalid_length();
    auto const file = TRY(primary());
    if (!file.has_relative_path())
        return fail(CoreError::Authentication, "credential cache has no parent directory");
    return protected_file::replace(file, credential.view()).map_error(cache_error);
}

CoreResult<> CredentialCache::remove()
{
    auto const file = TRY(primary());
    auto const removed = has_older_file() ? files::replace(file, {}, files::Access::OwnerOnly) : files::remove(file);
    if (!removed)
        return fail(cache_error({"delete", removed.error().text}));
    return {};
}

CoreResult<Path> CredentialCache::primary() const
{
    if (!paths_.primary)
        return fail(CoreError::Authentication, "could not locate the current user's home directory");
    return *paths_.primary;
}

bool CredentialCache::has_older_file() const
{
    return paths_.legacy && files::exists(*paths_.legacy);
}

} // namespace session
