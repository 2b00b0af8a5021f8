/*
 * Looks up struct members in the schema ahead of time and records which of them can be read as
 * plain bits. `KnownMember::find` resolves a member's type and sorts it into empty struct,
 * unsigned number from zero, or anything else. `ChatLineMembers::find` does this for the three
 * members of a chat line and fails if one is missing.
 */
#include "core/games/sc2/native/known_member.h"

namespace sc2 {
namespace {

bool is_empty_struct(NativeTypeDescription const& type)
{
    // An empty member list can also mean that the members are unknown, and then the width isn't
    // known to be zero.
    return type.kind == NativeTypeKind::Struct && type.members.empty() && !type.members_unknown;
}

// With a minimum of zero and a plain bit width, the bits read are the value itself, with no offset
// to add.
bool counts_from_zero(NativeTypeDescription const& type)
{
    return type.kind == NativeTypeKind::Integer && type.range && type.range->minimum == 0 &&
           type.range->encoding == BsnRange::Encoding::BitWidth;
}

} // namespace

CoreResult<KnownMember> KnownMember::find(NativeMetadata const& metadata, TypeId structure, std::string_view name)
{
    auto const id = TRY(metadata.struct_field_named(structure, name));
    auto const& type = *TRY(metadata.resolved_type(id));
    if (is_empty_struct(type))
        return KnownMember{id, 0};
    // The maximum is kept because the width may hold more than it allows: 3 bits can hold 7 even
    // if the maximum is 5.
    if (counts_from_zero(type))
        return KnownMember{id, type.range->width, static_cast<std::uint64_t>(type.range->maximum)};
    // `plain_bits` stays unset, which marks the member as one that can't be read as plain bits.
    return KnownMember{id};
}

CoreResult<ChatLineMembers> ChatLineMembers::find(NativeMetadata const& metadata)
{
    auto const type = TRY(metadata.type_id_named("Battlenet::Client::Chat::MessageRecv"));
    ChatLineMembers members;
    members.message = TRY(KnownMember::find(metadata, type, "Message"));
    members.member_handle = TRY(KnownMember::find(metadata, type, "m_memberHandle"));
    members.channel_index = TRY(KnownMember::find(metadata, type, "m_channelIndex"));
    return members;
}

} // namespace sc2
