#pragma once
#include "core/bgs/json/reader.h"

#include <nlohmann/json.hpp>

namespace bgs::json {

/// One JSON-RPC message: an array of a header and a body. Invalid numbers in the header count as absent.
struct Envelope {
    static CoreResult<Envelope> parse(std::string_view text);

    Envelope() = default;
    Envelope(Envelope&&) = default;
    /// Wipes the body, since any of its texts may be a credential.
    ~Envelope() { wipe_texts(body); }

    bool is_response = false;
    std::optional<std::uint64_t> token;
    std::optional<std::uint32_t> service_hash;
    std::optional<std::uint32_t> method_id;
    /// The status as received; absent for success.
    std::optional<std::string> failed_status;
    Json body;
};

} // namespace bgs::json
