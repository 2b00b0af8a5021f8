#pragma once

#include "system/descriptor.h"
#include "system/path.h"

std::uint32_t own_process_id();

/// A running program that another process started. A later process that reuses its id is never mistaken for it.
class WatchedProcess {
public:
    static Result<WatchedProcess> find(std::uint32_t id);

    /// The program's executable at the time of `find`; empty if unknown.
    Path const& program() const { return program_; }

    Result<> wait_for_end(Duration timeout = Duration::max()) const;

private:
    WatchedProcess(Descriptor handle, Path program) : handle_(std::move(handle)), program_(std::move(program)) {}

    Descriptor handle_;
    Path program_;
};
