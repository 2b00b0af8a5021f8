#pragma once
#include "core/games/sc2/metadata/type.h"

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace sc2 {

/// One member's place on the wire.
struct LayoutField {
    /// The member's position in its struct.
    std::uint64_t field_index = 0;
    std::uint64_t filler_before = 0;

    bool operator==(LayoutField const&) const = default;
};

/// A `wire:` line of a schema.
struct WireOrder {
    enum class Kind { Generated, Captured, Identity, Empty, VerifiedReflection, CapturedReflection, Custom };

    TypeId type = 0;
    Kind kind = Kind::Generated;
    /// Replaces the type's name in the label of the layout.
    std::optional<std::string> short_name;
    std::vector<LayoutField> fields;
};

/// The content of a schema file. The notation is explained at the top of `resources/native-schema.txt`.
struct NativeSchema {
    std::vector<NativeTypeDescription> types;
    std::vector<WireOrder> wire_orders;
    /// Types of which the schema file marks at least one line as assumed.
    std::vector<TypeId> assumed_types;
    std::map<std::string, std::uint32_t, std::less<>> constants;
    std::set<std::string, std::less<>> assumed_constants;
};

/// Errors contain the line number.
CoreResult<NativeSchema> parse_schema(std::string_view text);

/// The text of the schema file, which is built into the program.
std::string_view builtin_schema_text();

} // namespace sc2
