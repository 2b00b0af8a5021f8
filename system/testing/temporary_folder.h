#pragma once

#include "system/environment.h"
#include "system/path.h"

/// A new folder that the destructor removes with all its content.
class TemporaryFolder {
public:
    TemporaryFolder();
    TemporaryFolder(TemporaryFolder const&) = delete;
    TemporaryFolder& operator=(TemporaryFolder const&) = delete;
    ~TemporaryFolder();

    Path const& path() const { return path_; }
    Path operator/(Path const& name) const { return path_ / name; }

    /// An environment in which this folder holds the user's data.
    Environment as_home() const { return Environment({{"APPDATA", path_}}); }

private:
    Path path_;
};
