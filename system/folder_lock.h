#pragma once

#include "system/descriptor.h"
#include "system/path.h"

/// One process's claim to a folder. It ends with this value or with the process, however that ends.
class FolderLock {
public:
    /// Never waits: nothing while another holds it.
    static Result<std::optional<FolderLock>> try_take(Path const& folder);

private:
    explicit FolderLock(Descriptor folder) : folder_(std::move(folder)) {}

    Descriptor folder_;
};
