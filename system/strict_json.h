#pragma once

#include "system/result.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

/// Small JSON documents of a known shape, read straight into their variables. Needs no library.
///
///     strict_json::read(text, {"Feed", {{"id", &feed.id}, {"url", &feed.url}}});
namespace strict_json {

struct Member;

struct Record {
    enum class Form {
        Object,
        ObjectOrArray, ///< Or else an array of all the members' values, in order.
    };

    std::string_view name; ///< Errors call it "struct `name`".
    std::vector<Member> members;
    Form form = Form::Object;
};

struct Member {
    std::string_view name;
    /// Only an optional may be absent or null. A text is allocated once, so wiping it leaves no copy behind.
    std::variant<std::string*, std::optional<std::string>*, std::uint32_t*, std::uint64_t*, Record> into;
    std::string_view text_expectation = "a string"; ///< What errors say that a text should have been.
};

/// Members may come in any order, and those of other names are skipped. One that is missing, doubled or of the wrong
/// type is an error, and so are more than 128 levels and anything but white space after the value.
/// An error ends in " at line L column C" and never quotes a text of the document, which may be a secret.
Result<> read(std::string_view document, Record const&);

/// Appends `text` as a JSON string, escaping no more than must be.
void append_text(std::string& json, std::string_view text);

} // namespace strict_json
