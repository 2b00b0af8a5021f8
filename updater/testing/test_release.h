#pragma once

#include "system/bytes.h"
#include "system/testing/temporary_folder.h"
#include "updater/appcast/appcast.h"

#include <set>

namespace updater {

/// Also creates missing parent folders.
void write_file(Path const&, std::string_view content);
/// Writes an executable shell script.
void write_script(Path const&, std::string_view lines);
/// The relative paths of all files and folders below `folder`.
std::set<std::string> names_below(Path const& folder);

/// A small release, signed by `openssl` with a new key and packed by `zip`. Throws on any failure.
class TestRelease {
public:
    /// Creates a valid release: the three programs and their signatures, in the folder "app".
    TestRelease();

    std::string const& public_key() const { return public_key_; }

    /// A path in the folder that is packed.
    Path operator/(Path const& name) const { return folder_ / "tree" / name; }
    void add_signed_script(Path const& name, std::string_view lines) const;
    void sign_beside(Path const& name) const;

    /// Packs symbolic links as links.
    Bytes pack(std::string const& level = "-0") const;
    /// Signs the bytes, which needn't be a valid archive.
    AppcastArtifact describe(ByteView archive) const;

private:
    Bytes signature_of(Path const&) const;

    TemporaryFolder folder_;
    std::string public_key_;
};

/// A feed that offers this item alone. The texts must not need XML escapes.
std::string feed_offering(AppcastItem const&);

} // namespace updater
