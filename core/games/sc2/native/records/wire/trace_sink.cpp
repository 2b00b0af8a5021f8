#include "core/games/sc2/native/records/wire/trace_sink.h"

#include <fmt/core.h>

#include <algorithm>

namespace sc2::layout {

TraceSink::TraceSink(BitRange body) : places_{Place{.start = body.start}}
{
    // Reserve the space, because growing a long list takes longer than tracing its fields. Most fields have at least 32
    // bits. Once there are `most_fields`, only the fields that enclose the last one are added.
    constexpr std::size_t holders = 20;
    fields_.reserve(std::min<std::size_t>((body.end - body.start) / 32, inspect::most_fields) + holders);
}

void TraceSink::enter(Step step, std::uint64_t position)
{
    places_.push_back({path_.size(), fields_.size(), position, depth() + step.levels});
    if (step.member)
        path_ += fmt::format(".{}", step.member);
    if (step.element)
        path_ += fmt::format("[{}]", *step.element);
}

void TraceSink::leave()
{
    path_.resize(places_.back().parent_path_length);
    places_.pop_back();
}

void TraceSink::describe(BitRange bits, std::string_view label, std::string value)
{
    auto const before_its_parts = fields_.begin() + places_.back().first_field;
    fields_.insert(before_its_parts, {path_, std::move(value), label, bits.start, bits.end, depth()});
}

inspect::FieldTraces TraceSink::finish() &&
{
    if (sorted_)
        inspect::sort_field_traces(fields_);
    return std::move(fields_);
}

} // namespace sc2::layout
