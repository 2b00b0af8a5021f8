#pragma once
#include "core/capture/direction.h"
#include "system/bytes.h"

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

/// One captured record as the protocol viewer shows it.
struct InspectedRecord {
    /// For `service_slot` and `command`, where a record has none.
    static constexpr std::uint8_t none = 255;

    /// "HTTP", "BGS · Connection", "Chat".
    std::string service;
    /// "GET /catalog?id=7", "Connect response", "SendMessage".
    std::string summary;
    std::string message_name;
    /// The whole message.
    Bytes payload;
    /// In the order in which they are shown.
    InspectedFields fields;
    std::uint64_t sequence = 0;
    /// Since 1970.
    std::uint64_t captured_at_ms = 0;
    /// Where the content ends.
    std::uint64_t bit_length = 0;
    Direction direction = Direction::Incoming;
    std::uint8_t service_slot = none;
    std::uint8_t command = none;
};

} // namespace inspect
