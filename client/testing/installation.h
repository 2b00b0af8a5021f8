#pragma once

#include "system/testing/temporary_folder.h"

#include <string>

namespace client {

/// This build, installed by `cmake --install` into a temporary folder. Throws on any failure.
class Installation {
public:
    Installation();

    /// Installs again over the existing installation.
    void install() const;

    /// Has brackets, so that installing fails if a step takes the path for a glob pattern.
    Path prefix() const { return folder_ / "[new]"; }
    Path root() const { return prefix() / "lib/ombrivantel"; }
    Path launcher() const { return root() / "Ombrivantel"; }
    /// The client of this build's version.
    Path client() const;
    Path client_of(std::string_view version) const { return root() / "versions" / version / "ombrivantel-app"; }

private:
    TemporaryFolder folder_;
};

struct Release {
    std::string version; ///< The version to offer this build as. The program still reports its own version.
    std::string notes;   ///< In Markdown.
    Path key;
    std::string address; ///< The URL under which `folder` is served.
    Path folder;
};

/// Has `scripts/release` sign and publish this build.
void make_release(Release const&);

} // namespace client
