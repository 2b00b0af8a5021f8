#include "core/inspect/json_fields.h"

#include <fmt/core.h>
#include <nlohmann/json.hpp>

namespace inspect {
namespace {

constexpr std::size_t most_levels = 128;

/// Each row repeats the names above it, so one long name over many small values would square the document's size.
constexpr std::size_t path_budget(std::size_t document_size)
{
    return 64 * (document_size + 1024);
}

/// Makes the rows while the parser reads. No tree is built, so the cost is linear whatever the document's shape.
class JsonRows final : public nlohmann::json::json_sax_t {
public:
    JsonRows(InspectedFields& rows, InspectedField const& root, std::size_t path_budget)
        : rows_(rows), root_(root), path_budget_(path_budget)
    {}

    bool null() override { return add("null", "null"); }
    bool boolean(bool truth) override { return add(truth ? "true" : "false", "bool"); }
    bool number_integer(std::int64_t number) override { return add(std::to_string(number), "number"); }
    bool number_unsigned(std::uint64_t number) override { return add(std::to_string(number), "number"); }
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
        std::size_t row;
        std::size_t count = 0;
    };

    std::string next_path()
    {
        if (open_.empty())
            return root_.path;
        auto const& parent = rows_[open_.back().row];
        auto const index = open_.back().count++;
        return parent.type_label == array_label ? fmt::format("{}[{}]", parent.path, index)
                                                : fmt::format("{}.{}", parent.path, member_name_);
    }

    bool add(std::string value, std::string_view label)
    {
        rows_.push_back({next_path(), std::move(value), label, root_.start_bit, root_.end_bit,
                         root_.depth + open_.size(), root_.exact_range && open_.empty()});
        path_bytes_ += rows_.back().path.size();
        return path_bytes_ <= path_budget_;
    }

    bool open(std::string_view label)
    {
        if (open_.size() == most_levels || !add("", label))
            return false;
        open_.push_back({rows_.size() - 1});
        return true;
    }

    bool close(std::string value)
    {
        rows_[open_.back().row].value = std::move(value);
        open_.pop_back();
        return true;
    }

    InspectedFields& rows_;
    InspectedField const& root_;
    std::size_t path_budget_;
    std::size_t path_bytes_ = 0;
    std::vector<Container> open_;
    std::string member_name_;
};

} // namespace

bool push_json_fields(InspectedFields& rows, InspectedField const& root, std::string_view json)
{
    auto const rows_before = rows.size();
    JsonRows reader(rows, root, path_budget(json.size()));
    // The parser would take a zero byte for the end.
    if (json.find('\0') == json.npos && nlohmann::json::sax_parse(json, &reader))
        return true;
    rows.resize(rows_before);
    return false;
}

} // namespace inspect
