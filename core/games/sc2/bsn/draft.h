#pragma once
#include "core/games/sc2/bsn/value.h"

#include <concepts>
#include <string_view>
#include <type_traits>
#include <vector>

namespace sc2 {
class NativeMetadata;
}

namespace sc2::bsn {

struct DraftMember;
using DraftMembers = std::vector<DraftMember>;

/// A value written down by the names of its members and alternatives. The schema supplies the types, indexes and tags:
///
///     members({{"m_channelIndex", 1}, {"m_statusChange", alternative("Active", true)}})
struct Draft {
    enum class Form { Value, Members, Elements, Alternative };

    Draft() = default;
    Draft(BsnValue);
    Draft(BsnFourCc);
    Draft(Bytes);
    Draft(std::string);

    template <std::integral Number>
    Draft(Number number) : value{std::conditional_t<std::is_same_v<Number, bool>, bool, Int128>{number}}
    {}

    Form form = Form::Value;
    BsnValue value;
    DraftMembers parts;
};

struct DraftMember {
    std::string_view name;
    Draft draft;
};

/// A struct. Members that are optional, void or empty may be left out.
Draft members(DraftMembers);
Draft elements(std::vector<Draft>);
Draft alternative(std::string_view name, Draft = {});

/// Converts a draft to a value of the given type. A value given for an optional becomes a present optional.
CoreResult<BsnValue> build(NativeMetadata const&, std::uint32_t type_id, Draft);

} // namespace sc2::bsn
