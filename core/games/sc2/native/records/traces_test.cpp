#include "core/games/sc2/native/records/testing/specimens.h"
#include "system/testing/results.h"

#include <fmt/core.h>
#include <gtest/gtest.h>

namespace sc2::testing {
namespace {

/// A line to a field: its depth, path, bits, type and value.
std::string traces_of(std::string_view specimen)
{
    std::string text = "\n";
    for (auto const& field : must(decode_both_ways(specimen_named(specimen).bits.written()).traced).fields)
        text += fmt::format("{} {} {}..{} <{}> {}\n", field.depth, field.path, field.start_bit, field.end_bit, field.type_label, field.value);
    return text;
}

TEST(RecordTraces, Dump) { for (auto const& s : specimens()) fmt::print("## {}{}", s.name, traces_of(s.name)); }

} // namespace
} // namespace sc2::testing
