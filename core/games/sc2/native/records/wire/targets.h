#pragma once
#include "core/error.h"
#include "core/games/sc2/toon.h"

#include <concepts>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

/// Types that tell how to convert a schema value into a part of a record, where the part's own type doesn't.
namespace sc2::layout {

/// A number or a byte string, with the name for error texts.
template <typename T>
struct Labelled {
    T& value;
    std::string_view label;
};

template <typename T>
Labelled(T&, std::string_view) -> Labelled<T>;

/// Given name and surname, joined by a space.
struct RealName {
    std::optional<std::string>& text;
};

/// An array of which only the length matters.
struct ItemCount {
    std::uint64_t& count;
};

/// A value that the record doesn't keep. When encoding, a blank value is sent.
struct Unused {};

/// Like `Unused`, but for a character's full name. Decoding fails if the value isn't one.
struct UnusedToonName : Unused {};

/// What follows the groups in a list of groups.
enum class ClubListEnd { Token, Ranks };

/// The content of an optional, for reading into it or sending it. An absent content is created blank.
template <typename T>
T& filled(std::optional<T>& optional)
{
    return optional ? *optional : optional.emplace();
}

/// Like `filled`, but for one alternative of a variant.
template <typename T, typename... Alternatives>
T& held(std::variant<Alternatives...>& variant)
{
    auto* const value = std::get_if<T>(&variant);
    return value ? *value : variant.template emplace<T>();
}

/// An address of two zeros means that there is no profile.
inline std::optional<ProfileAddress> unless_blank(ProfileAddress address)
{
    return address == ProfileAddress{} ? std::nullopt : std::optional(address);
}

template <std::unsigned_integral T>
CoreResult<T> narrowed(Int128 number, std::string_view label)
{
    if (number < 0 || number > std::numeric_limits<T>::max()) [[unlikely]]
        return fail(CoreError::Native,
                    std::string(label) + " is outside u" + std::to_string(std::numeric_limits<T>::digits));
    return static_cast<T>(number);
}

} // namespace sc2::layout
