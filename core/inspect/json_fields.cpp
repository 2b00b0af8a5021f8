/*
 * Lists a JSON document as rows in the order in which its values are read. The parser calls a
 * handler for each value: `add` appends a row, `open` also pushes a container on a stack, and
 * `close` writes the container's final text into its row once its items are counted. The stack's
 * height gives the depth, and its top gives the path. When a limit is reached, parsing goes on
 * without new rows, so that errors are still found and counts stay right.
 */
#include "core/inspect/json_fields.h"

#include "system/json_depth.h"

#include <fmt/core.h>
#include <nlohmann/json.hpp>

namespace inspect {
namespace {

/// Each path repeats the names above it, so one long name above many small values would take quadratic memory.
constexpr std::size_t most_path_bytes = 16 << 20;

/// Adds the rows while the parser reads, without building a tree, so that the cost is always linear.
class JsonRows final : public nlohmann::json::json_sax_t {
public:
    // Keeps both references, so `root` must not be an element of `rows`, whose elements move when
    // it grows.
    JsonRows(InspectedFields& rows, InspectedField const& root) : rows_(rows), root_(root) {}

    bool lists_all() const { return lists_all_; }

    bool null() override { return add("null", "null"); }
    bool boolean(bool truth) override { return add(truth ? "true" : "false", "bool"); }
    bool number_integer(std::int64_t number) override { return add(std::to_string(number), "number"); }
    bool number_unsigned(std::uint64_t number) override { return add(std::to_string(number), "number"); }
    // Takes the digits as written, so that no rounding shows.
    bool number_float(double, std::string const& digits) override { return add(digits, "number"); }
    bool string(std::string& text) override { return add(text, "string"); }
    bool binary(binary_t&) override { return false; }
    bool parse_error(std::size_t, std::string const&, nlohmann::json::exception const&) override { return false; }

    bool start_array(std::size_t) override { return open(array_label); }
    bool start_object(std::size_t) override { return open(open_.empty() ? "payload" : "object"); }

    bool key(std::string& name) override
    {
        member_name_ = name;
        return true;
    }

    bool end_array() override
    {
        auto const count = open_.back().count;
        return close(count == 1 ? "1 item" : fmt::format("{} items", count));
    }

    bool end_object() override
    {
        return close(open_.size() == 1 ? root_.value : fmt::format("{} fields", open_.back().count));
    }

private:
    static constexpr std::string_view array_label = "array";

    struct Container {
        std::size_t row; ///< Past the end if the container has no row.
        std::size_t count = 0;
    };

    std::string path_of_last() const
    {
        if (open_.empty())
            return root_.path;
        auto const& parent = rows_[open_.back().row];
        // `add` has already counted this value, so the first one gets index 0. In {"a":[5]} below
        // `payload`, the 5 gets the path payload.a[0].
        auto const index = open_.back().count - 1;
        return parent.type_label == array_label ? fmt::format("{}[{}]", parent.path, index)
                                                : fmt::format("{}.{}", parent.path, member_name_);
    }

    /// Counts the value even if there is no room for its row.
    bool add(std::string value, std::string_view label)
    {
        if (!open_.empty())
            ++open_.back().count;
        // Neither sum ever falls, so no row follows the first omitted one. `close` depends on
        // this: the index of a container without a row stays past the end.
        lists_all_ = lists_all_ && rows_.size() < most_rows && path_bytes_ < most_path_bytes;
        if (!lists_all_)
            return true;
        // A nested value gets the range of the whole document, marked as inexact, because its own
        // position isn't tracked.
        rows_.push_back({path_of_last(), std::move(value), label, root_.start_bit, root_.end_bit,
                         root_.depth + open_.size(), root_.exact_range && open_.empty()});
        path_bytes_ += rows_.back().path.size();
        return true;
    }

    bool open(std::string_view label)
    {
        auto const row = rows_.size();
        add("", label);
        open_.push_back({row});
        return true;
    }

    bool close(std::string value)
    {
        if (auto const row = open_.back().row; row < rows_.size())
            rows_[row].value = std::move(value);
        open_.pop_back();
        return true;
    }

    InspectedFields& rows_;
    InspectedField const& root_;
    std::size_t path_bytes_ = 0;
    bool lists_all_ = true;
    std::vector<Container> open_;
    std::string member_name_;
};

} // namespace

bool push_json_fields(InspectedFields& rows, InspectedField const& root, std::string_view json)
{
    auto const rows_before = rows.size();
    // Values need a separator or bracket between them, so n characters hold at most n / 2 + 1. At
    // the limit, the extra place is for the `rest` row.
    rows.reserve(std::min(rows_before + json.size() / 2, most_rows) + 1);
    JsonRows reader(rows, root);
    // The parser would take a zero byte for the end.
    if (json.find('\0') != json.npos || is_nested_too_deeply(json) || !nlohmann::json::sax_parse(json, &reader)) {
        // Takes back the rows that were added before the parser met the error.
        rows.resize(rows_before);
        return false;
    }
    if (!reader.lists_all())
        rows.push_back({root.path + ".rest", std::string(too_many_fields), "values", root.start_bit, root.end_bit,
                        root.depth + 1, false});
    return true;
}

} // namespace inspect
