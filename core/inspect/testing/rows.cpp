#include "core/inspect/testing/rows.h"

#include "system/unicode.h"

#include <fmt/core.h>

#include <algorithm>
#include <stdexcept>

namespace inspect {

std::string rows_text(std::span<InspectedField const> rows)
{
    constexpr char const* regions[] = {" routing", " header", "", " padding"};
    std::string text;
    for (auto const& row : rows)
        text += fmt::format("{:{}}{} = {} ({}) {}{}{}{}\n", "", row.depth, row.path, row.value, row.type_label,
                            row.start_bit, row.exact_range ? ".." : "~", row.end_bit,
                            regions[static_cast<int>(row.region)]);
    return text;
}

InspectedField const& row_at(InspectedRecord const& record, std::string_view path)
{
    auto const found = std::ranges::find(record.fields, path, &InspectedField::path);
    if (found == record.fields.end())
        throw std::runtime_error(fmt::format("no row {} in\n{}", path, rows_text(record.fields)));
    return *found;
}

std::string stray_rows(InspectedRecord const& record)
{
    InspectedField const whole{.end_bit = 8 * record.payload.size()};
    std::vector<InspectedField const*> above;
    InspectedFields strays;
    for (auto const& row : record.fields) {
        while (!above.empty() && above.back()->depth >= row.depth)
            above.pop_back();
        auto const* parent = above.empty() ? &whole : above.back();
        // In a request, the rows of a text's length and of a choice's value lie outside the bits of the row above.
        if (!above.empty() && above.front()->type_label == "outgoing payload")
            parent = above.front();
        if (row.start_bit < parent->start_bit || row.end_bit < row.start_bit || row.end_bit > parent->end_bit ||
            !unicode::is_valid(row.value))
            strays.push_back(row);
        above.push_back(&row);
    }
    return rows_text(strays);
}

} // namespace inspect
