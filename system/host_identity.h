#pragma once

#include "system/bytes.h"
#include "system/environment.h"
#include "system/path.h"
#include "system/random.h"
#include "system/result.h"

/// Derives the id by which a service recognises this machine.
class Host {
public:
    /// The first file with a valid machine id counts.
    explicit Host(std::vector<Path> machine_id_files) : machine_id_files_(std::move(machine_id_files)) {}

    /// Returns 32 stable bytes, which reveal neither the machine id nor the ids that other programs derive from it.
    /// Without a machine id, the bytes are random and stored in the user's data folder.
    Result<Bytes> derive_host_identity(Environment const&, Random&) const;

private:
    std::vector<Path> machine_id_files_;
};

Host const& this_host();
