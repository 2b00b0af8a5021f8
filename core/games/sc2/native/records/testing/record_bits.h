#pragma once
#include "core/capture/field_trace.h"
#include "core/games/sc2/native/records/record.h"

#include <cstdint>
#include <functional>
#include <string_view>

namespace sc2::testing {

/// Builds a record bit by bit. Shares no code with the codec or the layouts, so that tests can check both against it.
class RecordBits {
public:
    RecordBits(unsigned service, unsigned command);

    RecordBits& bits(unsigned width, std::uint64_t value);
    RecordBits& zeros(unsigned width);
    RecordBits& bytes(ByteView);
    RecordBits& text(unsigned length_width, std::string_view);
    RecordBits& toon_name(std::string_view);
    RecordBits& then(std::function<void(RecordBits&)> const& write) { return times(1, write); }
    RecordBits& times(std::size_t count, std::function<void(RecordBits&)> const& write);

    Bytes const& written() const { return bytes_; }
    std::uint64_t size() const { return size_; }

private:
    void push(bool bit);

    Bytes bytes_;
    std::uint64_t size_ = 0;
};

std::string repeated(std::string_view, std::size_t count);

/// The results of the live and the traced decoder for the same bits.
struct BothDecodings {
    CoreResult<NativeRecord> live;
    CoreResult<inspect::TracedRecord<NativeRecord>> traced;
    std::uint64_t live_end = 0;
    std::uint64_t traced_end = 0;

    bool agree() const;
};

/// The bytes must begin with the header of a typed route.
BothDecodings decode_both_ways(ByteView, std::optional<std::uint64_t> bit_count = std::nullopt);

} // namespace sc2::testing
