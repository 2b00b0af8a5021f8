#pragma once

#include "system/testing/temporary_folder.h"

#include <string>
#include <vector>

namespace updater {

/// An installation with the real launcher, whose clients are scripts that print their version and arguments.
class TestInstallation {
public:
    /// Installs 0.1.37 as the only version.
    TestInstallation();

    Path root() const { return folder_ / "the root"; }
    Path launcher() const { return root() / "Ombrivantel"; }
    /// The launcher's working folder.
    Path elsewhere() const { return folder_.path(); }

    void add_version(std::string const& version) const;
    void set_manifest(std::string_view json) const;

    /// Runs the launcher. Returns the output of the client, or the log if the launcher fails.
    std::string launch(std::vector<std::string> const& arguments = {}) const;

private:
    TemporaryFolder folder_;
};

} // namespace updater
