#pragma once
#include "core/error.h"
#include "core/games/sc2/toon.h"

#include <concepts>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

/// How a layout points at the part of a record that a value of the schema stands for, where the type alone won't tell.
namespace sc2::layout {

/// A number or a byte string, and what errors call it.
template <typename T>
struct Labelled {
    T& value;
    std::string_view label;
};

template <typename T>
Labelled(T&, std::string_view) -> Labelled<T>;

/// Given name and surname, joined by a blank.
struct RealName {
    std::optional<std::string>& text;
};

/// An array of which only the length matters.
struct ItemCount {
    std::uint64_t& count;
};

/// A value that the record doesn't keep. It is written blank.
struct Unused {};

/// The same for a character's full name, which must still be one.
struct UnusedToonName : Unused {};

/// What follows the groups in a list of groups.
enum class ClubListEnd { Token, Ranks };

/// The content of an optional that the wire is about to fill, or to send. An absent one is made present and blank.
template <typename T>
T& filled(std::optional<T>& optional)
{
    return optional ? *optional : optional.emplace();
}

/// The same for one alternative of a variant.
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
