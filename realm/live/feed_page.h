#pragma once

#include "system/result.h"

#include <nlohmann/json_fwd.hpp>

#include <cstdint>
#include <deque>
#include <map>

namespace realm {

/// The web page of one live feed, with its channels and their last lines.
class FeedPage {
public:
    /// Skips events that the client repeats because it never got the response to its first attempt.
    Result<> take_batch(std::string_view json);

    std::string html() const;

private:
    struct Channel {
        std::string name;
        std::deque<std::string> lines;
    };

    void take_event(std::string const& product, nlohmann::json const& event);

    std::map<std::string, std::uint64_t> last_seq_of_session_;
    std::map<std::pair<std::string, std::string>, Channel> channels_; ///< By product and key.
};

} // namespace realm
