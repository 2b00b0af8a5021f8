#include "core/session/credential_cache.h"

#include "system/files.h"
#include "system/protection.h"

namespace session {
namespace {

using MaybeCredential = CoreResult<std::optional<SecretBytes>>;

/// Leaves room for what protection adds.
constexpr std::size_t longest_file = CredentialCache::longest_credential + 1024;

tl::unexpected<CoreError> failed_to(std::string_view operation, Error const& error)
{
    return fail(CoreError::Authentication, "credential cache {} failed: {}", operation, error.text);
}

tl::unexpected<CoreError> invalid_length()
{
    return fail(CoreError::Authentication, "credential cache has an invalid length");
}

tl::unexpected<CoreError> failed_to_store(files::WriteFailure const& failure)
{
    constexpr std::string_view steps[] = {"create directory", "create", "write", "replace"};
    return failed_to(steps[static_cast<std::size_t>(failure.step)], failure);
}

/// Nothing where there is no such file.
CoreResult<std::optional<std::uintmax_t>> inspect_size(Path const& file)
{
    std::error_code error;
    auto const type = std::filesystem::symlink_status(file, error).type();
    if (type == std::filesystem::file_type::not_found)
        return std::nullopt;
    if (!error && type != std::filesystem::file_type::regular)
        return fail(CoreError::Authentication, "credential cache is not a regular file");
    auto const size = error ? 0 : std::filesystem::file_size(file, error);
    if (error)
        return failed_to("inspect", os_error(error.value()));
    return size;
}

MaybeCredential read_credential(Path const& file)
{
    auto stored = files::read_secret(file);
    if (!stored)
        return failed_to("read", stored.error());

    auto plain = UserProtection(file.parent_path()).unprotect(*stored);
    // An error here would end every sign-in from now on, and the user can simply sign in again.
    if (!plain && plain.error() == UserProtection::Refusal::Unreadable)
        return std::nullopt;
    auto credential = SecretBytes::from(plain ? *std::move(plain) : *std::move(stored));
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

    auto const size = TRY(inspect_size(file));
    bool const signed_out = size == 0u && !from_older;
    if (!size || signed_out)
        return std::nullopt;
    if (*size > longest_file)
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
    if (auto const made = files::make_folder_for(file); !made)
        return failed_to_store(made.error());

    auto const content = UserProtection(file.parent_path()).protect(credential.view());
    if (!content)
        return failed_to("write", content.error());
    if (auto const replaced = files::replace_in_steps(file, *content, files::Access::OwnerOnly); !replaced)
        return failed_to_store(replaced.error());
    return {};
}

CoreResult<> CredentialCache::remove()
{
    auto const file = TRY(primary());
    auto const removed = has_older_file() ? files::replace(file, {}, files::Access::OwnerOnly) : files::remove(file);
    if (!removed)
        return failed_to("delete", removed.error());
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
