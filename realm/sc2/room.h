#pragma once

#include "core/games/sc2/conversation_key.h"
#include "core/games/sc2/native/records/chat.h"
#include "realm/sc2/person.h"

#include <map>

namespace realm {

/// A channel or a party, with its members.
struct Room {
    struct Member {
        Person* person;
        std::uint32_t handle;
        std::optional<sc2::PartyMemberStatus> party_status;
    };

    sc2::ConversationKey key;
    /// Keyed by the person's id.
    std::map<std::uint32_t, Member> members;
    std::uint32_t next_handle = 1;

    bool is_party() const { return key.is<sc2::ConversationKey::Party>(); }
    bool holds(Person const& person) const { return members.contains(person.id); }
};

} // namespace realm
