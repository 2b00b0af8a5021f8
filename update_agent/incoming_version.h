#pragma once

#include "system/file_lock.h"
#include "updater/install_plan.h"

namespace update_agent {

/// A version that is being installed. No step changes an installed version, and the manifest is replaced last and
/// atomically: wherever this process is killed, the launcher finds a complete client.
class IncomingVersion {
public:
    /// Does everything that is slow or likely to fail, while the client can still report errors to the user. Verifies
    /// and unpacks the archive again, since no signature covers all files that the client has unpacked into the cache.
    /// `running_client` is the program of the client that asked for the update.
    static updater::UpdateResult<IncomingVersion> unpack(updater::InstallPlan const&, Path const& running_client);

    /// Moves the files to their final folder, and makes the version the active one.
    updater::UpdateResult<> activate(Path const& running_client) &&;

private:
    IncomingVersion(FileLock lock, Path root, std::string name, Path application)
        : lock_(std::move(lock)), root_(std::move(root)), name_(std::move(name)), application_(std::move(application))
    {}

    FileLock lock_; ///< Keeps other update agents from installing at the same time.
    Path root_;
    std::string name_;
    Path application_;
};

} // namespace update_agent
