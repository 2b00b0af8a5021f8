#pragma once
#include "core/games/sc2/native/records/record.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace sc2 {

/// A record or a value as a tree with the names of all members, for display.
struct Outline {
    enum class Form {
        Literal,  ///< A number or a boolean, spelled in `text`.
        Text,     ///< `text` itself.
        Optional, ///< No part, or one.
        List,     ///< Any number of parts.
        Tuple,    ///< The type or variant called `text`, around one part or none.
        Record,   ///< The type or variant called `text`, with parts that each have a `member` name.
    };

    Form form = Form::Literal;
    std::string text;
    std::vector<Outline> parts;
    std::string_view member;
    /// `text` names one of several variants, not a type.
    bool is_variant = false;
    /// The number, if the literal is a floating-point number.
    std::optional<double> real;
};

Outline outline_of(NativeRecord const&);
Outline outline_of(BsnValue const&);
Outline outline_of(FriendIdentity const&);

std::string_view name_of(MembershipChangeKind);
std::string_view name_of(PartyMemberStatus);
std::string_view name_of(FriendUpdateOperation);

} // namespace sc2
