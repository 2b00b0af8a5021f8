#include "system/protected_file.h"

#include "system/files.h"
#include "system/protection.h"

namespace protected_file {
namespace {

tl::unexpected<Failure> failed_to_store(files::WriteFailure const& failure)
{
    constexpr std::string_view steps[] = {"create directory", "create", "write", "replace"};
    return fail(Failure{steps[static_cast<std::size_t>(failure.step)], failure.text});
}

} // namespace

Result<std::optional<Shape>, Failure> inspect(Path const& file)
{
    std::error_code error;
    auto const type = std::filesystem::symlink_status(file, error).type();
    if (type == std::filesystem::file_type::not_found)
        return std::nullopt;
    Shape shape{.is_regular = type == std::filesystem::file_type::regular};
    if (shape.is_regular)
        shape.size = std::filesystem::file_size(file, error);
    if (error)
        return fail(Failure{"inspect", os_error(error.value()).text});
    return shape;
}

Result<std::optional<SecretBuffer>, Failure> read(Path const& file)
{
    auto stored = files::read_secret(file);
    if (!stored)
        return fail(Failure{"read", stored.error().text});

    auto plain = UserProtection(file.parent_path()).unprotect(*stored);
    if (!plain && plain.error() == UserProtection::Refusal::Unreadable)
        return std::nullopt;
    return plain ? *std::move(plain) : *std::move(stored);
}

Result<void, Failure> replace(Path const& file, ByteView secret)
{
    if (auto const made = files::make_folder_for(file); !made)
        return failed_to_store(made.error());
    auto const content = UserProtection(file.parent_path()).protect(secret);
    if (!content)
        return fail(Failure{"write", content.error().text});
    if (auto const replaced = files::replace_in_steps(file, *content, files::Access::OwnerOnly); !replaced)
        return failed_to_store(replaced.error());
    return {};
}

} // namespace protected_file
