#include "core/games/wc3/members.h"

#include "core/games/wc3/fields.h"
#include "core/safe_text.h"

#include <utility>

namespace wc3 {
namespace {

using MaybeText = std::optional<std::string>;

CoreResult<std::uint32_t> need_uint32(ByteView message, std::uint32_t number, std::string_view complaint)
{
    auto const value = TRY(need_varint(message, number, complaint));
    if (!std::in_range<std::uint32_t>(value))
        return wire_fault(complaint);
    return static_cast<std::uint32_t>(value);
}

CoreResult<std::string> read_member_name(ByteView member)
{
    auto const name = TRY(need_bytes(member, 2, "channel member has no name"));
    return read_classic_text(name, "member name");
}

/// Returns the result of `read` for the first embedded message that `read` accepts. Skips messages without a number in
/// field 4, which every member record has.
template <class Found>
CoreResult<std::optional<Found>> find_in_member_records(ByteView notification, CoreResult<Found> (*read)(ByteView))
{
    proto::FieldReader reader(notification);
    while (true) {
        auto const field = TRY(reader.next_field());
        if (!field)
            return std::nullopt;
        if (!proto::find_varint_field(field->bytes, 4))
            continue;
        if (auto found = read(field->bytes))
            return *std::move(found);
    }
}

/// The id is the name of a portrait file, so only the exact form is accepted.
CoreResult<MaybeText> read_avatar_id(ByteView bytes)
{
    auto const id = as_text(bytes);
    if (id.empty())
        return std::nullopt;
    if (id.size() != 4 || id.front() != 'p' || id.find_first_not_of("0123456789", 1) != id.npos)
        return wire_fault("member presence has an invalid avatar id");
    return std::string(id);
}

CoreResult<Wc3Status> read_status(ByteView status)
{
    bool const online = TRY(read_online_flag(status, 1));
    bool const busy = TRY(read_online_flag(status, 3));
    bool const away = TRY(read_online_flag(status, 4));
    if (!online)
        return Wc3Status::Offline;
    return away ? Wc3Status::Away : busy ? Wc3Status::Busy : Wc3Status::Online;
}

} // namespace

CoreResult<Wc3ToonIdentity> read_toon_identity(ByteView message)
{
    Wc3ToonIdentity identity;
    identity.account_id = TRY(need_varint(message, 1, "toon identity has no account id"));
    identity.title_id = TRY(need_uint32(message, 2, "toon identity has no valid title id"));
    identity.region = TRY(need_uint32(message, 3, "toon identity has no valid region"));
    return identity;
}

CoreResult<Wc3ChannelMember> read_channel_member(ByteView message)
{
    Wc3ChannelMember member;
    member.name = TRY(read_member_name(message));
    member.handle = TRY(need_varint(message, 6, "channel member has no handle"));
    auto const identity = TRY(need_bytes(message, 7, "channel member has no toon identity"));
    member.identity = TRY(read_toon_identity(identity));
    return member;
}

CoreResult<std::optional<Wc3ChannelMember>> find_channel_member(ByteView notification)
{
    return find_in_member_records(notification, read_channel_member);
}

CoreResult<MaybeText> find_member_name(ByteView notification)
{
    return find_in_member_records(notification, read_member_name);
}

CoreResult<Wc3ToonIdentity> read_presence_subject(ByteView presence)
{
    return need_bytes(presence, 2, "member presence has no toon identity").and_then(read_toon_identity);
}

CoreResult<> apply_member_presence(Wc3ChannelMember& member, ByteView presence)
{
    if (auto const avatar = proto::find_bytes_field(presence, 4))
        member.avatar_id = TRY(read_avatar_id(*avatar));
    if (auto const clan = proto::find_bytes_field(presence, 5))
        member.clan_abbreviation = safe_optional_text(std::string(as_text(*clan)));
    if (auto const status = proto::find_bytes_field(presence, 9))
        member.status = TRY(read_status(*status));
    return {};
}

} // namespace wc3
