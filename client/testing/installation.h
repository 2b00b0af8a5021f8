#pragma once

#include "system/testing/temporary_folder.h"

#include <string>

namespace client {

/// This build, as `cmake --install` leaves it under a folder that is removed afterwards. What goes wrong throws.
class Installation {
public:
    Installation();

    /// Once more, over what is there.
    void install() const;

    /// As a pattern, it would be the name of other folders.
    Path prefix() const { return folder_ / "[new]"; }
    Path root() const { return prefix() / "lib/ombrivantel"; }
    Path launcher() const { return root() / "Ombrivantel"; }
    /// Of this build's version.
    Path client() const;
    Path client_of(std::string_view version) const { return root() / "versions" / version / "ombrivantel-app"; }

private:
    TemporaryFolder folder_;
};

struct Release {
    std::string version; ///< What this build is offered as. It goes on calling itself by its own.
    std::string notes;   ///< In Markdown.
    Path key;
    std::string address; ///< Under which `folder` is served.
    Path folder;
};

/// Has `scripts/release` sign and publish this build.
void make_release(Release const&);

} // namespace client
