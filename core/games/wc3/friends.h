#pragma once
#include "core/error.h"
#include "core/games/wc3/records.h"
#include "system/bytes.h"

#include <map>

namespace wc3 {

class Friends {
public:
    /// Sorted by account id.
    std::vector<Wc3Friend> list() const;
    /// Grows by one with each batch that changes anything.
    std::uint64_t revision() const { return revision_; }

    CoreResult<> on_batch_updated(ByteView body);

private:
    /// Returns whether the update changed anything.
    CoreResult<bool> apply(ByteView update);

    std::map<std::uint64_t, Wc3Friend> by_account_;
    std::uint64_t revision_ = 0;
};

} // namespace wc3
