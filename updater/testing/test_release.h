#pragma once

#include "system/bytes.h"
#include "system/testing/temporary_folder.h"
#include "updater/appcast/appcast.h"

#include <set>

namespace updater {

/// Makes the folders above it as well.
void write_file(Path const&, std::string_view content);
/// A program that runs these lines of the shell.
void write_script(Path const&, std::string_view lines);
/// All below the folder, by their paths from there.
std::set<std::string> names_below(Path const& folder);

/// A small release, signed by `openssl` under a key of its own and packed by `zip`. What goes wrong throws.
class TestRelease {
public:
    /// It starts out sound: the three programs, signed, in the folder "app".
    TestRelease();

    std::string const& public_key() const { return public_key_; }

    /// A path in the tree that is packed.
    Path operator/(Path const& name) const { return folder_ / "tree" / name; }
    void add_signed_script(Path const& name, std::string_view lines) const;
    void sign_beside(Path const& name) const;

    /// Links are packed as links.
    Bytes pack(std::string const& level = "-0") const;
    /// Signs the bytes, whatever they are.
    AppcastArtifact describe(ByteView archive) const;

private:
    Bytes signature_of(Path const&) const;

    TemporaryFolder folder_;
    std::string public_key_;
};

/// A feed with this one offer, whose texts must need no escapes.
std::string feed_offering(AppcastItem const&);

} // namespace updater
