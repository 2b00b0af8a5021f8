/*
 * Converts members of typed records to schema values. Most overloads of `to_value` name their
 * members in a draft and let `bsn::build` fit it to the type, while a few make the value directly.
 * Whatever the typed record lacks comes from `blank_value`, which walks the schema recursively and
 * makes the smallest plain value of each type. All functions are free of state, and the first
 * failure in a nested value ends the whole conversion.
 */
#include "realm/records/to_value.h"

#include "core/games/sc2/bsn/draft.h"
#include "system/overloaded.h"

#include <algorithm>

namespace realm {
namespace {

using namespace sc2;
using bsn::alternative, bsn::Draft, bsn::DraftMembers, bsn::members;

ValueResult build(SchemaType type, Draft draft)
{
    return bsn::build(type.metadata, type.id, std::move(draft));
}

// Declared early because arrays and structs call it for their parts, and it calls them in turn.
ValueResult blank_value(SchemaType);

// Makes exactly `count` elements and doesn't compare the count with the type's range.
// `blank_value` passes the range's minimum, and `ItemCount` passes its own number.
ValueResult blank_array(SchemaType type, std::size_t count)
{
    auto const element = TRY(type.metadata.array_element_type(type.id));
    BsnArray elements;
    while (elements.size() < count)
        elements.push_back(TRY(blank_value({type.metadata, element})));
    return BsnValue{std::move(elements)};
}

ValueResult blank_struct(NativeMetadata const& metadata, NativeTypeDescription const& type)
{
    BsnStruct structure{type.id};
    for (auto const& member : type.members) {
        auto value = TRY(blank_value({metadata, member.type}));
        // Each field takes its tag and name from the schema, in the schema's order.
        structure.fields.push_back({member.value, member.name, std::move(value)});
    }
    return BsnValue{std::move(structure)};
}

ValueResult blank_value(SchemaType schema_type)
{
    auto const& metadata = schema_type.metadata;
    auto const& type = *TRY(metadata.resolved_type(schema_type.id));
    auto const range = type.range.value_or(BsnRange{});
    // Only the kinds with a length use this. An integer type may have a negative minimum, which
    // would turn into a huge number here, so the integer case reads the range itself.
    auto const shortest = static_cast<std::size_t>(range.minimum);

    using Kind = NativeTypeKind;
    switch (type.kind) {
    case Kind::Array: return blank_array(schema_type, shortest);
    case Kind::ByteString:
    case Kind::Blob: return BsnValue{Bytes(shortest)};
    // The bytes are rounded up while the exact bit count is kept: a minimum of 10 bits gives 2
    // bytes and the count 10.
    case Kind::BitArray: return BsnValue{BsnBitArray{Bytes(bsn::bytes_for_bits(shortest)), shortest}};
    case Kind::Bool: return BsnValue{false};
    case Kind::Choice:
        // The first alternative is taken with a blank value of its own type. `at` throws if a
        // choice has no members.
        return bsn::make_choice(type.members.at(0).value, TRY(blank_value({metadata, type.members.at(0).type})));
    case Kind::Enum: return BsnValue{type.members.at(0).value};
    case Kind::FourCc: return BsnValue{BsnFourCc{}};
    // Zero if the range allows it, otherwise the bound nearest to zero: 3 to 10 gives 3, and -9 to
    // -2 gives -2.
    case Kind::Integer: return BsnValue{std::clamp<Int128>(0, range.minimum, range.maximum)};
    // An absent optional needs no inner value, so the recursion ends here.
    case Kind::Optional: return BsnValue{BsnOptional{}};
    case Kind::Float32: return BsnValue{0.0f};
    case Kind::Float64: return BsnValue{0.0};
    case Kind::Struct: return blank_struct(metadata, type);
    // Filled with dashes to the minimum length, so a minimum of 2 gives two dashes and a minimum
    // of 0 an empty string.
    case Kind::String: return BsnValue{std::string(shortest, '-')};
    case Kind::Void:
    case Kind::Alias: break;
    }
    return BsnValue{};
}

// Handles and full names share three members and differ in the fourth, which the caller passes as
// `last`: an `m_id` or an `m_name`.
Draft toon_draft(auto const& toon, bsn::DraftMember last)
{
    return members({{"m_region", toon.region},
                    {"m_programId", BsnFourCc{toon.program_id}},
                    {"m_realm", toon.realm},
                    std::move(last)});
}

Draft handle_draft(ToonHandle const& handle)
{
    return toon_draft(handle, {"m_id", handle.id});
}

Draft address_draft(std::optional<ProfileAddress> profile)
{
    // An absent address is sent as a default one, because the struct needs both members.
    auto const address = profile.value_or(ProfileAddress{});
    return members({{"m_label", address.label}, {"m_id", address.id}});
}

} // namespace

ValueResult number_value(SchemaType type, Int128 number)
{
    // The two kinds are different alternatives of a value, so the schema has to decide. For a
    // four-character code, only the low 32 bits of the number are kept.
    if (TRY(type.metadata.resolved_type(type.id))->kind == NativeTypeKind::FourCc)
        return BsnValue{BsnFourCc{static_cast<std::uint32_t>(number)}};
    return BsnValue{number};
}

ValueResult to_value(SchemaType type, layout::Unused)
{
    return blank_value(type);
}

ValueResult to_value(SchemaType, layout::Labelled<Bytes> bytes)
{
    return BsnValue{bytes.value};
}

// "Ann Lee Roy" gives "Ann" and "Lee Roy". Without a space, `blank` is `npos`, so the first
// `substr` returns the whole text as the given name and the surname stays empty.
ValueResult to_value(SchemaType type, layout::RealName name)
{
    auto const& text = *name.text;
    auto const blank = text.find(' ');
    auto const surname = blank == std::string::npos ? "" : text.substr(blank + 1);
    return build(type, members({{"m_givenName", text.substr(0, blank)}, {"m_surname", surname}}));
}

// Only the number of items is known, so each one is sent blank.
ValueResult to_value(SchemaType type, layout::ItemCount items)
{
    return blank_array(type, items.count);
}

ValueResult to_value(SchemaType type, std::optional<PartyMemberStatus> status)
{
    // The status must be present, since it is read without a check. The captain flag is always
    // sent as false.
    return build(type, members({{"m_partyStatus", static_cast<int>(*status)}, {"m_captain", false}}));
}

ValueResult to_value(SchemaType type, std::optional<ProfileAddress> address)
{
    return build(type, address_draft(address));
}

ValueResult to_value(SchemaType, std::vector<BsnStruct> const& frame_headers)
{
    BsnArray headers;
    // The headers are already schema values, so they are only wrapped and the type isn't needed.
    for (auto const& header : frame_headers)
        headers.push_back({header});
    return BsnValue{std::move(headers)};
}

ValueResult to_value(SchemaType type, ProfileReadResult const& result)
{
    // One lambda for each alternative of the result. `std::visit` doesn't compile if an
    // alternative has no matching lambda.
    Overloaded const draft{
        [](ProfileReadResult::Start const& start) {
            return alternative(
                "start", members({{"m_numPackets", start.packet_count}, {"m_type", BsnValue{start.record_type}}}));
        },
        [](ProfileReadResult::Block const& block) { return alternative("block", block.bytes); },
        [](ProfileReadResult::Failure failure) { return alternative("failure", failure.code); },
        [](ProfileReadResult::Cache) { return alternative("cache"); },
    };
    return build(type, std::visit(draft, result.value));
}

ValueResult to_value(SchemaType type, ProfileAddressQueryResponse const& response)
{
    // An error takes precedence: if one is set, the address is ignored. A success without an
    // address carries the default one.
    auto const result = response.error
                            ? alternative("failure", members({{"m_error", *response.error}}))
                            : alternative("success", members({{"m_address", address_draft(response.address)}}));
    return build(type, members({{"m_requestId", response.request_id}, {"m_result", result}}));
}

ValueResult to_value(SchemaType type, ToonNameResolved const& response)
{
    DraftMembers parts{{"m_name", toon_draft(response.name, {"m_name", response.name.name})},
                       {"m_result", response.result}};
    // Without a handle, the member is left out of the draft instead of being sent as zeros, so a
    // reader can tell the two apart.
    if (response.handle)
        parts.push_back({"m_handle", handle_draft(*response.handle)});
    return build(type, members(std::move(parts)));
}

ValueResult to_value(SchemaType type, ClubSearch const& search)
{
    auto const ids = bsn::elements({search.club_ids.begin(), search.club_ids.end()});
    // The answer is always a success with token 0, even if no club was found and the list is
    // empty.
    return build(type, members({{"SearchClubs", members({{"m_token", 0}})},
                                {"m_result", alternative("success", members({{"m_clubs", ids}}))}}));
}

ValueResult to_value(SchemaType type, MemberClanTag const& clan)
{
    DraftMembers parts{{"GetMemberClanTags", members({{"m_token", clan.token}})}, {"m_result", clan.result}};
    // The id and the tag are independent: either can be left out without the other.
    if (clan.club_id)
        parts.push_back({"m_clubId", *clan.club_id});
    if (clan.tag)
        parts.push_back({"m_clubTag", *clan.tag});
    return build(type, members(std::move(parts)));
}

ValueResult to_value(SchemaType type, ClubInviteAction const& invitation)
{
    // Filled by position, so a new order of the fields in `ToonHandle` would mix up these values
    // without a compiler error where the types convert.
    ToonHandle const member{invitation.member_kind, invitation.program, invitation.member_realm, invitation.member_id};
    auto const action =
        members({{"m_clubId", invitation.club_id}, {"m_member", handle_draft(member)}, {"m_code", 0}, {"m_result", 0}});
    return build(type, members({{"m_action", action}}));
}

} // namespace realm
