#pragma once

#include "system/environment.h"
#include "system/path.h"

/// An empty folder that is removed, with all in it, when dropped.
class TemporaryFolder {
public:
    TemporaryFolder();
    TemporaryFolder(TemporaryFolder const&) = delete;
    TemporaryFolder& operator=(TemporaryFolder const&) = delete;
    ~TemporaryFolder();

    Path const& path() const { return path_; }
    Path operator/(Path const& name) const { return path_ / name; }

    /// An environment whose per-user data lies in here.
    Environment as_home() const { return Environment({{"APPDATA", path_}}); }

private:
    Path path_;
};
