#pragma once
#include "core/capture/captured.h"
#include "core/capture/field_trace.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace inspect {

/// The part of a message that some bits belong to.
enum class BitRegion : std::uint8_t { Routing, Header, Payload, Padding };

/// One row of a record's field tree. Its parent is the nearest row above it with a smaller `depth`.
struct InspectedField {
    /// "route.command_id", "headers[0].value", "payload.m_body". Not always unique.
    std::string path;
    /// Valid UTF-8, though it may hold control characters.
    std::string value;
    /// Always a string literal.
    std::string_view type_label;
    /// The bits [start_bit, end_bit) of the record's `payload`. Bit p is bit p % 8 of byte p / 8.
    std::uint64_t start_bit = 0;
    std::uint64_t end_bit = 0;
    std::uint64_t depth = 0;
    /// If false, the field lies somewhere within the range.
    bool exact_range = true;
    BitRegion region = BitRegion::Payload;

    bool operator==(InspectedField const&) const = default;
};

using InspectedFields = std::vector<InspectedField>;

/// The limit of rows for one record. If there are more fields, one last row says `too_many_fields`. A field of 2 bytes
/// takes a row of more than 100 bytes, and a message may have 16 MiB.
constexpr std::size_t most_rows = most_fields;
constexpr std::string_view too_many_fields = "too many fields to list";

/// A list uses `Names`: with fields, the records of a full store would take gigabytes.
enum class Detail : std::uint8_t { Names, Fields };

/// One captured record as the protocol viewer shows it.
struct InspectedRecord {
    /// The value of `service_slot` and `command` for a record without them.
    static constexpr std::uint8_t none = 255;

    /// "HTTP", "BGS · Connection", "Chat".
    std::string service;
    /// "GET /catalog?id=7", "Connect response", "SendMessage".
    std::string summary;
    std::string message_name;
    /// Of the whole message, in bytes.
    std::size_t size = 0;
    Direction direction = Direction::Incoming;
    std::uint8_t service_slot = none;
    std::uint8_t command = none;
    CapturedRecord captured;

    // Set only with `Detail::Fields`:

    /// The whole message. Its bytes belong to `captured` or to `text`.
    ByteView payload;
    /// An HTTP message as it would have been on the wire.
    std::shared_ptr<Bytes const> text;
    /// In the order in which they are shown.
    InspectedFields fields;
    /// The end of the content; padding may follow.
    std::uint64_t bit_length = 0;
};

} // namespace inspect
