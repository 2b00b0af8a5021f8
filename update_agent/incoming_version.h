#pragma once

#include "system/file_lock.h"
#include "updater/install_plan.h"

namespace update_agent {

/// A version on its way into an installation. No step touches a version that is there, and the manifest changes last
/// and at once: wherever the process is killed, the launcher finds a whole client.
class IncomingVersion {
public:
    /// Does all that takes long or is likely to fail, while the client can still tell the user. The files come from
    /// the archive, verified once more, since no signature covers what has lain unpacked in the cache.
    /// `running_client` is the program that asked for the update, whose service profile is kept.
    static updater::UpdateResult<IncomingVersion> unpack(updater::InstallPlan const&, Path const& running_client);

    /// Gives it its folder and makes it the active one.
    updater::UpdateResult<> activate(Path const& running_client) &&;

private:
    IncomingVersion(FileLock lock, Path root, std::string name, Path application)
        : lock_(std::move(lock)), root_(std::move(root)), name_(std::move(name)), application_(std::move(application))
    {}

    FileLock lock_; ///< Keeps the agent of a second client out.
    Path root_;
    std::string name_;
    Path application_;
};

} // namespace update_agent
