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

/// One row of a record's field tree. It stands below the nearest row before it that is less deep.
struct InspectedField {
    /// "route.command_id", "headers[0].value", "payload.m_body". Several rows may have the same.
    std::string path;
    /// Valid UTF-8, though it may hold control characters.
    std::string value;
    /// Always a constant text.
    std::string_view type_label;
    /// The bits [start_bit, end_bit) of the record's `payload`. Bit p is bit p % 8 of byte p / 8.
    std::uint64_t start_bit = 0;
    std::uint64_t end_bit = 0;
    std::uint64_t depth = 0;
    /// Otherwise the field lies somewhere within the range.
    bool exact_range = true;
    BitRegion region = BitRegion::Payload;

    bool operator==(InspectedField const&) const = default;
};

using InspectedFields = std::vector<InspectedField>;

/// A field of two bytes makes a row of more than a hundred, and a message may have 16 MiB. So many rows are listed, and
/// one more then says that there are others.
constexpr std::size_t most_rows = most_fields;
constexpr std::string_view too_many_fields = "too many fields to list";

/// A list needs only names. The rows of a full store would take gigabytes.
enum class Detail : std::uint8_t { Names, Fields };

/// One captured record as the protocol viewer shows it.
struct InspectedRecord {
    /// For `service_slot` and `command`, where a record has none.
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

    // Only with `Detail::Fields`.

    /// The whole message. What was captured holds its bytes, or `text` does.
    ByteView payload;
    /// An HTTP message as it would have been on the wire.
    std::shared_ptr<Bytes const> text;
    /// In the order in which they are shown.
    InspectedFields fields;
    /// Where the content ends.
    std::uint64_t bit_length = 0;
};

} // namespace inspect
