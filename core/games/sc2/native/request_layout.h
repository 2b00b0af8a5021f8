#pragma once
#include "core/games/sc2/native/routing.h"

#include <limits>
#include <span>
#include <string_view>
#include <variant>
#include <vector>

/// The requests that don't travel as the schema says, as tables. The encoders write by them, and the protocol viewer
/// reads by them. Paths, depths and labels are for the viewer alone.
namespace sc2::request {

struct Part;
using Parts = std::vector<Part>;

/// What a number may be. `refusal` has room for the number as it is shown.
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
    /// One for each value, to be shown in its place.
    std::span<std::string_view const> names;
};

/// A length, then that many bytes from the next byte boundary on.
struct Text {
    enum class Form {
        Loose,  ///< Whatever the filler and the bytes are, it reads as a text.
        Name,   ///< The same, but the length is sent less `min_bytes`.
        Strict, ///< Zero filler and valid UTF-8.
        Binary,
    };

    std::string_view path;
    unsigned depth;
    Form form;
    std::string_view length_label;
    unsigned length_bits;
    std::size_t min_bytes = 0;
    Bounds length_bounds;
    /// Why a strict text is refused.
    std::string_view bad_filler;
    std::string_view bad_content;
};

struct Case {
    std::vector<std::uint64_t> values;
    Parts parts;
};

/// Goes on by the value of an earlier number.
struct Choice {
    std::string_view selector_path;
    std::vector<Case> cases;
    /// For a value without a case, for which it has room.
    std::string_view refusal;
};

/// A count, then that many elements. Their paths go on from "path[index]".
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
    /// What follows "Battlenet::Client::". Empty if it isn't known.
    std::string_view name;
    Parts parts;
    /// The constant of the schema that it is sent with, if any.
    std::string_view constant = {};
};

/// Null for a route that has none.
Layout const* layout_for(Route);

// The values of the numbers that choose.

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
