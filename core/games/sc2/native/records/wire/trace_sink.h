#pragma once
#include "core/capture/field_trace.h"

#include <fmt/core.h>

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace sc2::layout {

struct BitRange {
    std::uint64_t start = 0;
    std::uint64_t end = 0;
};

/// One step down a trace path: into a member, or into an element of a list.
struct Step {
    constexpr Step() = default;
    constexpr Step(char const* member) : member(member), levels(1) {}
    constexpr Step(std::size_t element, unsigned levels) : element(element), levels(levels) {}

    char const* member = nullptr;
    std::optional<std::size_t> element;
    /// How many levels the step adds to the depth.
    unsigned levels = 0;
};

/// A step that changes neither path nor depth, for a value that is a whole element or the whole record.
constexpr Step here;

/// The sink for live decoding and for encoding. It keeps nothing, and no texts are built for it.
struct NoTrace {
    static constexpr bool enabled = false;
};

/// Collects the field traces of one record for the protocol viewer. Each field comes before the fields inside it.
class TraceSink {
public:
    static constexpr bool enabled = true;

    explicit TraceSink(BitRange body);

    void enter(Step, std::uint64_t position);
    void leave();

    /// The path of the current scope, which is the last one entered and not left.
    std::string const& path() const { return path_; }
    std::uint64_t depth() const { return places_.back().depth; }
    std::uint64_t start() const { return places_.back().start; }

    /// Adds the entry for the current scope.
    void describe(BitRange, std::string_view label, std::string value);

    /// Adds the entry for a field one step below the current scope.
    void note(Step step, BitRange bits, std::string_view label, auto const& value)
    {
        enter(step, bits.start);
        describe(bits, label, fmt::format("{}", value));
        leave();
    }

    /// For callers that trace a part themselves and append the entries.
    inspect::FieldTraces& fields() { return fields_; }
    bool has_enough() const { return inspect::are_enough(fields_); }

    /// Disables the final sort by bit position, for a record whose fields are shown in another order.
    void keep_order() { sorted_ = false; }

    inspect::FieldTraces finish() &&;

private:
    struct Place {
        std::size_t parent_path_length;
        std::size_t first_field;
        std::uint64_t start;
        std::uint64_t depth;
    };

    std::string path_ = "value";
    std::vector<Place> places_;
    inspect::FieldTraces fields_;
    bool sorted_ = true;
};

} // namespace sc2::layout
