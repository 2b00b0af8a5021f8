#pragma once
#include "core/wire/protobuf.h"

#include <functional>

/// The classic messages of this game have no schema. Each reader picks the fields that it needs. If a field repeats,
/// the first one counts.
namespace wc3 {

/// A `ClassicWire` error whose text begins with "WC3: ".
[[gnu::cold]] tl::unexpected<CoreError> wire_fault(std::string_view text);

// Both functions fail with the text `complaint` if the field is missing or has another type.
CoreResult<ByteView> need_bytes(ByteView message, std::uint32_t number, std::string_view complaint);
CoreResult<std::uint64_t> need_varint(ByteView message, std::uint32_t number, std::string_view complaint);

/// Stops at the first failure, either of the parser or of `visit`.
CoreResult<> for_each_field(ByteView message, std::function<CoreResult<>(proto::Field const&)> const& visit);

/// Calls `take` for each embedded message with this field number, even after a failure; the first failure is returned
/// at the end. `complaint` is the error for a field that is no message.
CoreResult<> for_each_item(ByteView message, std::uint32_t number, std::string_view complaint,
                           std::function<CoreResult<>(ByteView item)> const& take);

/// Makes a text from other users safe to show. Fails only for an empty field. If the safe text is empty, returns
/// U+FFFD.
CoreResult<std::string> read_classic_text(ByteView, std::string_view label);
/// Empty if the field is missing.
std::string read_optional_classic_text(ByteView message, std::uint32_t number);

/// False if the field is missing. Numbers above 1 are an error.
CoreResult<bool> read_online_flag(ByteView message, std::uint32_t number);

CoreResult<> expect_empty_body(ByteView body, std::string_view method_name);

} // namespace wc3
