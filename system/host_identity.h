#pragma once

#include "system/bytes.h"
#include "system/environment.h"
#include "system/path.h"
#include "system/random.h"
#include "system/result.h"

/// The machine, as a service may know it again.
class Host {
public:
    /// The machine's id is in the first of these files that holds one.
    explicit Host(std::vector<Path> machine_id_files) : machine_id_files_(std::move(machine_id_files)) {}

    /// 32 bytes that stay the same, and from which nobody can tell the machine's id or what other programs make of it.
    /// A machine without an id gets random ones, which are kept in the user's folder.
    Result<Bytes> derive_host_identity(Environment const&, Random&) const;

private:
    std::vector<Path> machine_id_files_;
};

Host const& this_host();
