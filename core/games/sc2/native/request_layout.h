#pragma once
#include "core/games/sc2/native/routing.h"

#include <limits>
#include <span>
#include <string_view>
#include <variant>
#include <vector>

/// Layout tables for the requests whose wire format isn't described by the schema. The encoders write with these
/// tables, and the protocol viewer reads with them. Depths and labels are for the viewer alone.
namespace sc2::request {

struct Part;
using Parts = std::vector<Part>;

/// The allowed range of a number. `refusal` is the error text, with a placeholder for the displayed number.
struct Bounds {
    std::uint64_t least = 0;
    std::uint64_t most = std::numeric_limits<std::uint64_t>::max();
    std::string_view refusal;
};

struct Number {
    enum class Shown { AsSent, PlusOne, AsCharacters };

    std::string_view path;
    unsigned depth;
    std::string_view label;
    unsigned bits;
    Shown shown = Shown::AsSent;
    Bounds bounds;
    /// Names to display instead of the values, indexed by value.
    std::span<std::string_view const> names;
};

/// A length, then that many bytes from the next byte boundary on.
struct Text {
    enum class Form {
        Loose,  ///< Accepts any filler bits and any bytes.
        Name,   ///< Like `Loose`, but the length is sent minus `min_bytes`.
        Strict, ///< Requires zero filler bits and valid UTF-8.
        Binary,
    };

    std::string_view path;
    unsigned depth;
    Form form;
    std::string_view length_label;
    unsigned length_bits;
    std::size_t min_bytes = 0;
    Bounds length_bounds;
    /// The error texts for a `Strict` text.
    std::string_view bad_filler;
    std::string_view bad_content;
};

struct Case {
    std::vector<std::uint64_t> values;
    Parts parts;
};

/// Selects the following parts by the value of an earlier number.
struct Choice {
    std::string_view selector_path;
    std::vector<Case> cases;
    /// The error text for a value without a case, with a placeholder for the value.
    std::string_view refusal;
};

/// A count, then that many elements. The paths of the elements start with "path[index]".
struct List {
    std::string_view path;
    Number count;
    Parts element;
};

struct SchemaValue {
    std::string_view path;
    unsigned depth;
    std::string_view type_name;
};

struct Part : std::variant<Number, Text, Choice, List, SchemaValue> {
    using variant::variant;
};

struct Layout {
    Route route;
    /// The name of the request's type, without "Battlenet::Client::". Empty if unknown.
    std::string_view name;
    Parts parts;
    /// The schema constant that is part of the request, if any.
    std::string_view constant = {};
};

/// Null for a route without a layout.
Layout const* layout_for(Route);

// Values of the numbers by which a `Choice` selects.

namespace join_kind {
constexpr std::uint64_t private_channel = 0;
constexpr std::uint64_t public_channel = 2;
constexpr std::uint64_t club = 3;
} // namespace join_kind

namespace target_kind {
constexpr std::uint64_t presence_id = 0;
constexpr std::uint64_t toon_name = 1;
constexpr std::uint64_t account_id = 3;
constexpr std::uint64_t toon_handle = 5;
} // namespace target_kind

namespace profile_selection {
constexpr std::uint64_t path = 0;
constexpr std::uint64_t slice = 1;
constexpr std::uint64_t generated_path = 3;
} // namespace profile_selection

} // namespace sc2::request
