#pragma once

#include "core/capture/capture_store.h"

namespace app::protocol_viewer {

/// A capture store, with functions that add sample traffic of each kind.
struct StagedTraffic {
    void http_request(std::string target);
    /// A response whose body is a catalogue in JSON.
    void http_response();
    /// The answer to a request for the account's state, with about this many bytes of small nested fields.
    void bgs_response(std::size_t bytes);
    /// The record of a joined channel, taken from the samples in turn.
    void native_join();
    /// A received native record that ends in the middle of a field.
    void unreadable();
    /// Readable records of all kinds, mixed as in a session.
    void mixture(std::size_t records);

    inspect::CaptureStore store{real_clock()};

private:
    std::uint32_t serial_ = 0;
    std::size_t mixed_ = 0;
};

} // namespace app::protocol_viewer
