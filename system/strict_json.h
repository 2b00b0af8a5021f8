#pragma once

#include "system/result.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

/// Reads small JSON documents of a known structure directly into variables, without a JSON library.
///
///     strict_json::read(text, {"Feed", {{"id", &feed.id}, {"url", &feed.url}}});
namespace strict_json {

struct Member;

struct Record {
    enum class Form {
        Object,
        ObjectOrArray, ///< An object, or an array of all members' values in order.
    };

    std::string_view name; ///< Errors call it "struct `name`".
    std::vector<Member> members;
    Form form = Form::Object;
};

struct Member {
    std::string_view name;
    /// Only an optional may be absent or null. Each string is allocated once, so wiping it leaves no copy behind.
    std::variant<std::string*, std::optional<std::string>*, std::uint32_t*, std::uint64_t*, Record> into;
    std::string_view text_expectation = "a string"; ///< The type that errors name if the value isn't a string.
};

/// Accepts members in any order and skips unknown ones. Fails if a member is missing, duplicate or of the wrong type,
/// if there are more than 128 levels, or if anything but white space follows the value.
/// An error ends in " at line L column C" and never quotes a string value, which may be a secret.
Result<> read(std::string_view document, Record const&);

/// Appends `text` as a JSON string, escaping only what JSON requires.
void append_text(std::string& json, std::string_view text);

} // namespace strict_json
