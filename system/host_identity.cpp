/*
 * Computes a stable id for this machine, preferably from the system's machine id and otherwise
 * from random bytes kept in the user's folder. The machine id files are tried in order, and the
 * stored identity is read or made when none of them is valid.
 */
#include "system/host_identity.h"

#include "system/crypto.h"
#include "system/files.h"
#include "system/folders.h"
#include "system/strings.h"

namespace {

constexpr std::string_view application_id = "com.ombrivantel.sc2-chat";
constexpr std::size_t machine_id_size = 16;
constexpr std::size_t identity_size = 32;

/// On a system image that was never booted, the file is empty, or holds "uninitialized" or zeros.
std::optional<Bytes> read_machine_id(Path const& file)
{
    // An unreadable file is treated as empty text, which can't pass the size check. Sixteen bytes
    // correspond to 32 hexadecimal digits.
    auto const id = from_hex(strings::trim_ascii(files::read_text(file).value_or("")));
    return id && id->size() == machine_id_size && *id != Bytes(machine_id_size) ? id : std::nullopt;
}

Result<Bytes> read_or_make_identity(Path const& file, Random& random)
{
    auto kept = files::read(file);
    // Returns a complete identity, and also an error other than a missing file, so that a
    // temporary read failure doesn't replace an existing identity. A missing file or one of the
    // wrong size leads to a new identity.
    if (kept ? kept->size() == identity_size : !kept.error().is_not_found())
        return kept;
    auto const fresh = random.bytes<identity_size>();
    // Must succeed before the bytes are returned, or the next run would produce a different id.
    TRY(files::replace(file, fresh, files::Access::OwnerOnly));
    return to_bytes(fresh);
}

} // namespace

Result<Bytes> Host::derive_host_identity(Environment const& environment, Random& random) const
{
    for (auto const& file : machine_id_files_)
        if (auto const machine_id = read_machine_id(file))
            return to_bytes(crypto::hmac_sha256(*machine_id, {as_bytes(application_id)}));

    auto const folder = folders::user_data(environment);
    if (!folder)
        return fail("this machine has no id, and the user no folder in which to keep one");
    return read_or_make_identity(*folder / "host-identity.bin", random);
}

Host const& this_host()
{
    // Never destroyed: a network thread may outlive `main`.
    static auto const& host = *new Host({"/etc/machine-id", "/var/lib/dbus/machine-id"});
    return host;
}
