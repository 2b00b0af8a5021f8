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
    /// How much deeper the step leads.
    unsigned levels = 0;
};

/// The step that stays in place, for a value that is a whole element or the whole record.
constexpr Step here;

/// The sink of live decoding and of encoding. Nothing is kept, and no text is ever built for it.
struct NoTrace {
    static constexpr bool enabled = false;
};

/// Gathers the fields of one record for the protocol viewer, each before those inside it.
class TraceSink {
public:
    static constexpr bool enabled = true;

    explicit TraceSink(BitRange body);

    void enter(Step, std::uint64_t position);
    void leave();

    /// The place entered last.
    std::string const& path() const { return path_; }
    std::uint64_t depth() const { return places_.back().depth; }
    std::uint64_t start() const { return places_.back().start; }

    /// Adds the entry for the place entered last.
    void describe(BitRange, std::string_view label, std::string value);

    /// Adds the entry for a field one step further down.
    void note(Step step, BitRange bits, std::string_view label, auto const& value)
    {
        enter(step, bits.start);
        describe(bits, label, fmt::format("{}", value));
        leave();
    }

    /// For whoever traces a part by itself, and adds to them.
    inspect::FieldTraces& fields() { return fields_; }
    bool has_enough() const { return inspect::are_enough(fields_); }

    /// Spares the list the closing sort, for a record that is shown in an order other than that of its bits.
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
