#pragma once
#include "core/error.h"
#include "realm/account.h"
#include "system/bytes.h"

#include <cstdint>
#include <vector>

/// The records that the server sends during the native sign-in.
namespace realm::logon_record {

/// A message for one of the client's authentication modules.
struct ModuleInput {
    Bytes id;
    Bytes data;
};

/// A record body without a routing header, sent as part of the front door's hand-off.
CoreResult<Bytes> front_logon_response(Account const&);

CoreResult<Bytes> configuration(bool use_s3_depot);
CoreResult<Bytes> proof_request(std::vector<ModuleInput> const&);
CoreResult<Bytes> regulator_update();
CoreResult<Bytes> resume_success(std::vector<ModuleInput> const& final_request);
CoreResult<Bytes> resume_failure(std::uint16_t error_code, std::int32_t wait_seconds);
CoreResult<Bytes> boom(std::uint16_t error_code);

} // namespace realm::logon_record
