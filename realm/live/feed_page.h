#pragma once

#include "system/result.h"

#include <nlohmann/json_fwd.hpp>

#include <cstdint>
#include <deque>
#include <map>

namespace realm {

/// One live feed as its readers see it: the channels and their last lines.
class FeedPage {
public:
    /// Events that come a second time, since their first answer was lost, are passed over.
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
