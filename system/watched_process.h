#pragma once

#include "system/descriptor.h"
#include "system/path.h"

std::uint32_t own_process_id();

/// A running program that somebody else started. A stranger who gets its number later is never taken for it.
class WatchedProcess {
public:
    static Result<WatchedProcess> find(std::uint32_t id);

    /// The file that it was running when it was found; empty where the system doesn't tell.
    Path const& program() const { return program_; }

    Result<> wait_for_end(Duration timeout = Duration::max()) const;

private:
    WatchedProcess(Descriptor handle, Path program) : handle_(std::move(handle)), program_(std::move(program)) {}

    Descriptor handle_;
    Path program_;
};
