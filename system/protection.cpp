#include "system/protection.h"

#include "system/crypto.h"
#include "system/files.h"
#include "system/random.h"

namespace {

constexpr std::size_t key_size = 32;

/// Marks encrypted content. No plain credential begins with this first byte, since credentials are texts.
constexpr std::string_view header = "\x89OMBRIVANTEL-PROTECTED-1\n";

Result<SecretBuffer> read_or_make_key(Path const& file)
{
    auto stored = files::read_secret(file);
    if (stored ? stored->size() == key_size : !stored.error().is_not_found())
        return stored;

    // A damaged key decrypts nothing, and `create_once` would keep it.
    if (stored)
        TRY(files::remove(file));
    SecretBuffer fresh(key_size);
    secure_random().fill(fresh);
    TRY(files::create_once(file, fresh, files::Access::OwnerOnly));

    // Another thread may have created the key first.
    auto key = TRY(files::read_secret(file));
    if (key.size() != key_size)
        return fail("the protection key is damaged");
    return key;
}

} // namespace

Result<Bytes> UserProtection::protect(ByteView plain) const
{
    auto const key = TRY(read_or_make_key(key_file_));
    auto stored = to_bytes(header);
    append(stored, crypto::seal(std::span(key).first<key_size>(), as_bytes(header), plain));
    return stored;
}

Result<SecretBuffer, UserProtection::Refusal> UserProtection::unprotect(ByteView stored) const
{
    if (!as_text(stored).starts_with(header))
        return fail(Refusal::NotProtected);
    auto const key = files::read_secret(key_file_);
    if (!key || key->size() != key_size)
        return fail(Refusal::Unreadable);
    auto plain = crypto::unseal(std::span(*key).first<key_size>(), as_bytes(header), stored.subspan(header.size()));
    if (!plain)
        return fail(Refusal::Unreadable);
    return *std::move(plain);
}
