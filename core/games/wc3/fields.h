#pragma once
#include "core/wire/protobuf.h"

#include <functional>

/// The classic messages of this game have no schema. Each reader picks the fields that it needs, and of several with
/// one number the first counts.
namespace wc3 {

/// A `ClassicWire` error whose text begins with "WC3: ".
[[gnu::cold]] tl::unexpected<CoreError> wire_fault(std::string_view text);

// Each fails with the complaint if the field is missing or of another kind.
CoreResult<ByteView> need_bytes(ByteView message, std::uint32_t number, std::string_view complaint);
CoreResult<std::uint64_t> need_varint(ByteView message, std::uint32_t number, std::string_view complaint);

/// Stops at the first failure, be it the message's or the visitor's.
CoreResult<> for_each_field(ByteView message, std::function<CoreResult<>(proto::Field const&)> const& visit);

/// Takes each embedded message with that number. A bad one costs none of the others; the first failure is returned at
/// the end. The complaint is that of a field which is no message.
CoreResult<> for_each_item(ByteView message, std::uint32_t number, std::string_view complaint,
                           std::function<CoreResult<>(ByteView item)> const& take);

/// What may be shown of a text that others have chosen. Only an empty field is refused: whatever they wrote, something
/// stands in its place.
CoreResult<std::string> read_classic_text(ByteView, std::string_view label);
/// Empty for a field that is missing.
std::string read_optional_classic_text(ByteView message, std::uint32_t number);

/// False unless the field is the varint 1.
CoreResult<bool> read_online_flag(ByteView message, std::uint32_t number);

CoreResult<> expect_empty_body(ByteView body, std::string_view method_name);

} // namespace wc3
