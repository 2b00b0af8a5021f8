#include "core/games/sc2/native/records/outline.h"

#include "system/int128.h"
#include "system/strings.h"

#include <concepts>
#include <type_traits>

namespace sc2 {
namespace {

using Form = Outline::Form;

struct Member {
    std::string_view name;
    /// Mutable, so that `record` can move the value out of its initializer list.
    mutable Outline value;
};

Outline record(std::string_view name, std::initializer_list<Member> members)
{
    Outline outline{Form::Record, std::string(name)};
    for (auto const& member : members)
        outline.parts.emplace_back(std::move(member.value)).member = member.name;
    return outline;
}

Outline variant_record(std::string_view name, std::initializer_list<Member> members)
{
    auto outline = record(name, members);
    outline.is_variant = true;
    return outline;
}

Outline unit(std::string_view name)
{
    return {.form = Form::Tuple, .text = std::string(name), .is_variant = true};
}

Outline around(Outline outer, Outline part)
{
    outer.parts.push_back(std::move(part));
    return outer;
}

Outline tuple(std::string_view name, Outline part)
{
    return around(unit(name), std::move(part));
}

/// A whole number gets a ".0", which distinguishes it from an integer.
Outline float_literal(std::floating_point auto number)
{
    auto const digits = strings::float_text(number);
    auto const whole = digits.find_first_not_of("-0123456789") == std::string::npos;
    return {.text = whole ? digits + ".0" : digits, .real = number};
}

#define MEMBER(name)                                                                                                   \
    Member                                                                                                             \
    {                                                                                                                  \
#name, of(r.name)                                                                                              \
    }

/// Lists the members of every type in display order. All overloads are in one class so that they can call each other.
struct Outlines {
    static Outline of(bool truth) { return {Form::Literal, truth ? "true" : "false"}; }
    static Outline of(Int128 number) { return {Form::Literal, decimal_text(number)}; }
    static Outline of(std::integral auto number) { return of(Int128{number}); }
    static Outline of(std::string_view text) { return {Form::Text, std::string(text)}; }
    static Outline of(std::string const& text) { return {Form::Text, text}; }

    template <typename Enumeration>
    requires std::is_enum_v<Enumeration>
    static Outline of(Enumeration value) { return unit(name_of(value)); }

    template <typename Optional>
    static Outline optional(Optional const& value)
    {
        return value ? around({Form::Optional}, of(*value)) : Outline{Form::Optional};
    }

    static Outline list(auto const& elements)
    {
        Outline outline{Form::List};
        for (auto const& element : elements)
            outline.parts.push_back(of(element));
        return outline;
    }

    template <typename T>
    static Outline of(std::optional<T> const& value)
    {
        return optional(value);
    }

    template <typename T>
    static Outline of(std::vector<T> const& elements)
    {
        return list(elements);
    }

    template <typename... Alternatives>
    static Outline of(std::variant<Alternatives...> const& value)
    {
        return std::visit([](auto const& alternative) { return of(alternative); }, value);
    }

    // Generic values, decoded by the schema.

    static Outline of(BsnValue const& r)
    {
        return std::visit([](auto const& value) { return kind(value); }, r.value);
    }

    static Outline kind(BsnVoid) { return unit("Void"); }
    static Outline kind(bool truth) { return tuple("Bool", of(truth)); }
    static Outline kind(Int128 number) { return tuple("Integer", of(number)); }
    static Outline kind(BsnFourCc fourcc) { return tuple("FourCc", of(fourcc.code)); }
    static Outline kind(float number) { return tuple("Float32", float_literal(number)); }
    static Outline kind(double number) { return tuple("Float64", float_literal(number)); }
    static Outline kind(Bytes const& bytes) { return tuple("Bytes", of(bytes)); }
    static Outline kind(std::string const& text) { return tuple("String", of(text)); }
    static Outline kind(BsnBitArray const& bits) { return tuple("BitArray", of(bits)); }
    static Outline kind(BsnArray const& elements) { return tuple("Array", of(elements)); }
    static Outline kind(BsnOptional const& r) { return tuple("Optional", optional(r.value)); }
    static Outline kind(BsnChoice const& r)
    {
        return variant_record("Choice", {MEMBER(index), {"value", of(*r.value)}});
    }
    static Outline kind(BsnStruct const& structure) { return tuple("Struct", of(structure)); }

    static Outline of(BsnBitArray const& r) { return record("BsnBitArray", {MEMBER(data), MEMBER(bit_count)}); }
    static Outline of(BsnStruct const& r) { return record("BsnStruct", {MEMBER(type_id), MEMBER(fields)}); }
    static Outline of(BsnField const& r) { return record("BsnField", {MEMBER(index), MEMBER(name), MEMBER(value)}); }

    // Types that are shown as the value inside them.

    static Outline of(Reflected const& r) { return of(r.value); }
    static Outline of(ChatWhisperEcho const& r) { return of(r.whisper); }
    static Outline of(ClubSearch const& r) { return of(r.club_ids); }
    static Outline of(ClubInfo const& r) { return of(r.clubs); }
    static Outline of(ClubSummaries const& r) { return of(r.clubs); }
    static Outline of(ProfileReadResult const& r) { return of(r.value); }
    static Outline of(FriendIdentity const& r) { return of(r.value); }
    static Outline of(ContentHandle const& bytes) { return list(bytes); }

    // Records and their parts.

    static Outline of(PresenceFieldFlags r) { return around({Form::Tuple, "PresenceFieldFlags"}, of(r.bits)); }
    static Outline of(ProfileReadResult::Block const& r) { return tuple("Block", of(r.bytes)); }
    static Outline of(ProfileReadResult::Failure r) { return tuple("Failure", of(r.code)); }
    static Outline of(ProfileReadResult::Cache) { return unit("Cache"); }
    static Outline of(FriendIdentity::Account r) { return tuple("Account", of(r.id)); }

    static Outline of(ProfileReadResult::Start const& r)
    {
        return variant_record("Start", {MEMBER(packet_count), MEMBER(record_type)});
    }

    static Outline of(FriendIdentity::Character const& r)
    {
        return variant_record("Character", {MEMBER(program_id), MEMBER(region), MEMBER(realm), MEMBER(id)});
    }

    static Outline of(ToonHandle const& r)
    {
        return record("ToonHandle", {MEMBER(region), MEMBER(program_id), MEMBER(realm), MEMBER(id)});
    }

    static Outline of(ToonFullName const& r)
    {
        return record("ToonFullName", {MEMBER(region), MEMBER(program_id), MEMBER(realm), MEMBER(name)});
    }

    static Outline of(ProfileAddress const& r) { return record("ProfileAddress", {MEMBER(label), MEMBER(id)}); }

    static Outline of(CommandResponse const& r)
    {
        return record("CommandResponse", {MEMBER(command_id), MEMBER(result)});
    }

    static Outline of(ConnectionMessageFrame const& r)
    {
        return record("ConnectionMessageFrame", {MEMBER(frame_type), MEMBER(headers), MEMBER(payload)});
    }

    static Outline of(CacheStreamItem const& r)
    {
        return record("CacheStreamItem", {MEMBER(publication_time), MEMBER(content_handle)});
    }

    static Outline of(CacheStreamItems const& r)
    {
        return record("CacheStreamItems", {MEMBER(items), MEMBER(offset), MEMBER(total_items), MEMBER(token)});
    }

    static Outline of(StartupSummary const& r)
    {
        return record("StartupSummary", {MEMBER(kind), MEMBER(item_count), MEMBER(complete)});
    }

    static Outline of(ChatInvite const& r)
    {
        return record("ChatInvite", {MEMBER(channel_type), MEMBER(channel_index), MEMBER(inviter_presence)});
    }

    static Outline of(ChatJoin const& r)
    {
        return record("ChatJoin",
                      {MEMBER(success), MEMBER(channel_index), MEMBER(member_handle), MEMBER(channel_type),
                       MEMBER(channel_name_id), MEMBER(channel_shard_index), MEMBER(reason), MEMBER(token)});
    }

    static Outline of(MembershipChange const& r)
    {
        return record("MembershipChange",
                      {MEMBER(kind), MEMBER(member_handle), MEMBER(presence_id), MEMBER(display_name),
                       MEMBER(toon_name), MEMBER(party_status), MEMBER(reason)});
    }

    static Outline of(ChatMembership const& r)
    {
        return record("ChatMembership", {MEMBER(channel_index), MEMBER(end_of_initial), MEMBER(changes)});
    }

    static Outline of(ChatMessage const& r)
    {
        return record("ChatMessage", {MEMBER(channel_index), MEMBER(member_handle), MEMBER(body)});
    }

    static Outline of(ChatWhisper const& r) { return record("ChatWhisper", {MEMBER(peer), MEMBER(body)}); }

    static Outline of(ChannelDescriptor const& r)
    {
        return record("ChannelDescriptor", {MEMBER(kind), MEMBER(index), MEMBER(identifier)});
    }

    static Outline of(ChannelList const& r) { return record("ChannelList", {MEMBER(entries)}); }

    static Outline of(ConferenceDescription const& r)
    {
        return record("ConferenceDescription",
                      {MEMBER(conference_id), MEMBER(locale), MEMBER(channel_name_id), MEMBER(shard),
                       MEMBER(sort_order), MEMBER(max_members), MEMBER(target_proportion_bits)});
    }

    static Outline of(ConferenceDescriptions const& r)
    {
        return record("ConferenceDescriptions", {MEMBER(entries), MEMBER(is_last)});
    }

    static Outline of(ConferenceMemberCount const& r)
    {
        return record("ConferenceMemberCount", {MEMBER(conference_id), MEMBER(members), MEMBER(full)});
    }

    static Outline of(ConferenceMemberCounts const& r)
    {
        return record("ConferenceMemberCounts", {MEMBER(entries), MEMBER(is_last), MEMBER(sampled_at)});
    }

    static Outline of(ClubInviteAction const& r)
    {
        return record("ClubInviteAction",
                      {MEMBER(club_id), MEMBER(program), MEMBER(member_kind), MEMBER(member_realm), MEMBER(member_id)});
    }

    static Outline of(ClubSummary const& r)
    {
        return record("ClubSummary", {MEMBER(club_id),
                                      MEMBER(name),
                                      MEMBER(kind),
                                      MEMBER(category),
                                      {"private", of(r.is_private)},
                                      MEMBER(member_count),
                                      MEMBER(online)});
    }

    static Outline of(MemberClanTag const& r)
    {
        return record("MemberClanTag", {MEMBER(token), MEMBER(result), MEMBER(club_id), MEMBER(tag)});
    }

    static Outline of(PresenceField const& r)
    {
        return record("PresenceField", {MEMBER(handle), MEMBER(identifier), MEMBER(flags), MEMBER(fixed_size)});
    }

    static Outline of(PresenceFields const& r) { return record("PresenceFields", {MEMBER(entries)}); }

    static Outline of(PresenceUpdate const& r)
    {
        return record("PresenceUpdate",
                      {MEMBER(local_presence_id), MEMBER(master_presence_id), MEMBER(field_data),
                       MEMBER(cleared_handles), MEMBER(handles), MEMBER(variable_sizes), MEMBER(online)});
    }

    static Outline of(ToonNameResolved const& r)
    {
        return record("ToonNameResolved", {MEMBER(name), MEMBER(result), MEMBER(handle)});
    }

    static Outline of(ProfileReadResponse const& r)
    {
        return record("ProfileReadResponse", {MEMBER(request_id), MEMBER(result)});
    }

    static Outline of(ProfileAddressQueryResponse const& r)
    {
        return record("ProfileAddressQueryResponse", {MEMBER(request_id), MEMBER(address), MEMBER(error)});
    }

    static Outline of(FriendEntry const& r)
    {
        return record("FriendEntry", {MEMBER(identity), MEMBER(display_name), MEMBER(full_name), MEMBER(note),
                                      MEMBER(profile), MEMBER(toon_name)});
    }

    static Outline of(FriendUpdate const& r) { return record("FriendUpdate", {MEMBER(operation), MEMBER(entry)}); }

    static Outline of(FriendsPage const& r) { return record("FriendsPage", {MEMBER(updates), MEMBER(complete)}); }

    static Outline of(FriendToon const& r)
    {
        return record("FriendToon", {MEMBER(account_id), MEMBER(program_id), MEMBER(profile), MEMBER(toon_name)});
    }

    static Outline of(FriendToonPage const& r) { return record("FriendToonPage", {MEMBER(entries), MEMBER(complete)}); }

    static Outline of(AccountBlockEntry const& r)
    {
        return record("AccountBlockEntry", {MEMBER(account_id), MEMBER(nickname), MEMBER(full_name), MEMBER(role)});
    }

    static Outline of(AccountBlockPage const& r)
    {
        return record("AccountBlockPage", {MEMBER(entries), MEMBER(complete)});
    }

    static Outline of(ToonDisplay const& r) { return record("ToonDisplay", {MEMBER(name), MEMBER(realm)}); }

    static Outline of(ToonList const& r) { return record("ToonList", {MEMBER(displays)}); }

    static Outline of(ToonSelected const& r)
    {
        return record("ToonSelected", {MEMBER(name), MEMBER(realm), MEMBER(handle)});
    }
};

#undef MEMBER

} // namespace

Outline outline_of(NativeRecord const& record)
{
    return tuple(variant_name(record), Outlines::of(record));
}

Outline outline_of(BsnValue const& value)
{
    return Outlines::of(value);
}

Outline outline_of(FriendIdentity const& identity)
{
    return Outlines::of(identity);
}

std::string_view name_of(MembershipChangeKind kind)
{
    static constexpr std::string_view names[] = {"Join", "Leave", "Status"};
    return names[static_cast<int>(kind)];
}

std::string_view name_of(PartyMemberStatus status)
{
    static constexpr std::string_view names[] = {"Invalid", "Online", "Offline", "Invited"};
    return names[static_cast<int>(status)];
}

std::string_view name_of(FriendUpdateOperation operation)
{
    static constexpr std::string_view names[] = {"Add", "Remove", "Modify"};
    return names[static_cast<int>(operation)];
}

} // namespace sc2
