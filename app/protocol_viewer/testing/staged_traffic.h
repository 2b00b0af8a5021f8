#pragma once

#include "core/capture/capture_store.h"

namespace app::protocol_viewer {

/// A store of its own, and traffic of each kind to put into it.
struct StagedTraffic {
    void http_request(std::string target);
    /// A catalogue in JSON.
    void http_response();
    /// The answer to a request for the account's state, with about this many bytes of small nested fields.
    void bgs_response(std::size_t bytes);
    /// A channel has been joined: each of the samples in turn.
    void native_join();
    /// A received native record that ends in the middle of a field.
    void unreadable();
    /// All that can be read, mixed as in a session.
    void mixture(std::size_t records);

    inspect::CaptureStore store{real_clock()};

private:
    std::uint32_t serial_ = 0;
    std::size_t mixed_ = 0;
};

} // namespace app::protocol_viewer
