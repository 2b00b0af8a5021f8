/*
 * Converts decoded BSN values into typed records, with one overload for each kind of target. Most
 * struct targets go through a small view of the struct's members, which looks a member up by name
 * and builds the error text if it is missing. Strict overloads fail on a missing or unusable
 * member, while lenient ones leave the target as it was or skip the item. Targets are filled in
 * place, so after an error a target may be partly written and should not be used.
 */
#include "core/games/sc2/native/records/reading/from_value.h"

namespace sc2::layout {
namespace {

using std::uint16_t, std::uint32_t, std::uint64_t, std::uint8_t;

// A value that is still an optional after unwrapping has nothing inside.
bool is_absent(BsnValue const& value)
{
    return bsn::unwrapped(value).get_if<BsnOptional>() != nullptr;
}

/// The members of a struct, and the start of the error text for a missing member.
struct Members {
    // Borrowed from the decoded value, which must outlive this view.
    BsnStruct const* structure;
    std::string_view lacks;

    // Checks only that the member exists. Its value may still be an absent optional, which the
    // caller has to handle.
    CoreResult<BsnValue const*> required(std::string_view name, std::string_view what) const
    {
        if (auto const* field = structure->field_named(name))
            return &field->value;
        return missing(what);
    }

    // A member that can't be had as `Kind` gives the same error as a missing one.
    template <typename Kind>
    CoreResult<Kind const*> required_as(std::string_view name, std::string_view what) const
    {
        if (auto const* member = find_member<Kind>(structure, name))
            return member;
        return missing(what);
    }

    // `what` completes the error for a missing member, as in "toon handle omits its region".
    // `label` names the number if its conversion fails.
    template <std::unsigned_integral T>
    CoreResult<T> number(std::string_view name, std::string_view what, std::string_view label) const
    {
        return unsigned_of<T>(*TRY(required(name, what)), label);
    }

    tl::unexpected<CoreError> missing(std::string_view what) const
    {
        return fail(CoreError::Native, "{} {}", lacks, what);
    }
};

CoreResult<void> expect_present(BsnValue const& value, std::string_view label)
{
    if (is_absent(value))
        return fail(CoreError::Native, "{} is absent", label);
    return {};
}

// Absence is checked first, so that it gets its own error and not one about the wrong kind of
// value.
CoreResult<Members> members_of(BsnValue const& value, std::string_view label, std::string_view lacks)
{
    TRY(expect_present(value, label));
    return Members{TRY(bsn::expect_struct(value, label)), lacks};
}

/// The three members that a character's handle and its full name begin with.
template <typename Toon>
CoreResult<Toon> toon_in_its_realm(Members const& members)
{
    Toon toon;
    toon.region = TRY(members.number<uint8_t>("m_region", "region", "toon region"));
    toon.program_id = TRY(members.number<uint32_t>("m_programId", "program", "toon program"));
    toon.realm = TRY(members.number<uint32_t>("m_realm", "realm", "toon realm"));
    return toon;
}

// An absent handle is a valid result and gives an empty optional. A handle that is present must
// have all four members.
CoreResult<std::optional<ToonHandle>> toon_handle_from_value(BsnValue const& value)
{
    if (is_absent(value))
        return std::nullopt;
    auto const members = TRY(members_of(value, "toon handle", "toon handle omits its"));
    auto handle = TRY(toon_in_its_realm<ToonHandle>(members));
    handle.id = TRY(members.number<uint64_t>("m_id", "id", "toon id"));
    return handle;
}

// Unlike a handle, a full name must be present.
CoreResult<ToonFullName> toon_full_name_from_value(BsnValue const& value)
{
    auto const members = TRY(members_of(value, "toon full name", "toon full name omits its"));
    auto toon = TRY(toon_in_its_realm<ToonFullName>(members));
    toon.name = *TRY(members.required_as<std::string>("m_name", "name"));
    return toon;
}

CoreResult<ProfileReadResult::Start> profile_read_start(BsnValue const& value)
{
    auto const members = TRY(members_of(value, "profile read start", "profile read start omits"));
    // `Start` has no initialisers, so its members hold no usable values until both are assigned
    // below. A failure returns before they are read.
    ProfileReadResult::Start start;
    start.packet_count = TRY(members.number<uint32_t>("m_numPackets", "packet count", "profile read packet count"));
    start.record_type =
        TRY(bsn::expect_integer(*TRY(members.required("m_type", "record type")), "profile read record type"));
    return start;
}

} // namespace

// A four-character code counts as a number here, through its code.
CoreResult<Int128> number_of(BsnValue const& value, std::string_view label)
{
    if (auto const* fourcc = value.get_if<BsnFourCc>())
        return fourcc->code;
    return bsn::expect_integer(value, label);
}

CoreResult<void> from_value(BsnValue const& value, Labelled<Int128> target)
{
    target.value = TRY(number_of(value, target.label));
    return {};
}

CoreResult<void> from_value(BsnValue const& value, Labelled<Bytes> target)
{
    target.value = to_bytes(TRY(bsn::expect_bytes(value, target.label)));
    return {};
}

// Accepts whatever the value is, even an absent one.
CoreResult<void> from_value(BsnValue const&, Unused)
{
    return {};
}

// The name is dropped, but it is still checked, so a malformed one fails the conversion.
CoreResult<void> from_value(BsnValue const& value, UnusedToonName)
{
    TRY(toon_full_name_from_value(value));
    return {};
}

// Joins the parts that are found with a space: "Ann" and "Lee" give "Ann Lee", and a surname alone
// gives "Lee" without a leading space. With neither part, the text stays as it was. Text that is
// already there would be kept in front, so it should start out empty.
CoreResult<void> from_value(BsnValue const& value, RealName name)
{
    auto const* structure = bsn::unwrapped(value).get_if<BsnStruct>();
    for (auto const* member : {"m_givenName", "m_surname"}) {
        if (auto const* part = find_member<std::string>(structure, member))
            name.text = name.text ? *name.text + ' ' + *part : *part;
    }
    return {};
}

// A value that is not an array counts as zero items, not as an error.
CoreResult<void> from_value(BsnValue const& value, ItemCount items)
{
    auto const* array = value.get_if<BsnArray>();
    items.count = array ? array->size() : 0;
    return {};
}

CoreResult<void> from_value(BsnValue const& value, std::optional<PartyMemberStatus>& status)
{
    auto const* number = find_member<Int128>(value.get_if<BsnStruct>(), "m_partyStatus");
    // The range is checked before the cast, so no number outside the enumeration's bounds gets in.
    // A missing or unknown status leaves the target unchanged. `Invited` is the upper bound, so a
    // status with a higher number would be ignored until this line changes.
    if (number && *number >= 0 && *number <= static_cast<int>(PartyMemberStatus::Invited))
        status = static_cast<PartyMemberStatus>(*number);
    return {};
}

CoreResult<void> from_value(BsnValue const& value, std::optional<ProfileAddress>& address)
{
    auto const members = TRY(members_of(value, "friend profile address", "friend profile address omitted its"));
    // Both members are looked up before either is converted, so a missing id is reported ahead of
    // an unusable label.
    auto const* label_value = TRY(members.required("m_label", "label"));
    auto const* id_value = TRY(members.required("m_id", "id"));
    auto const label = TRY(unsigned_of<uint32_t>(*label_value, "friend profile label"));
    auto const id = TRY(unsigned_of<uint64_t>(*id_value, "friend profile id"));
    address = unless_blank({label, id});
    return {};
}

CoreResult<void> from_value(BsnValue const& value, std::vector<BsnStruct>& frame_headers)
{
    auto const* array = value.get_if<BsnArray>();
    if (!array)
        return fail(CoreError::Native, "message frame headers are not an array");
    // Headers are copied and appended one at a time. If one is not a struct, those before it
    // remain in the target.
    for (auto const& header : *array)
        frame_headers.push_back(*TRY(bsn::expect_struct(header, "message frame header")));
    return {};
}

// The tag selects the alternative: 0 is a start, 1 a block, 2 a failure and 3 a cache result,
// whose content is not looked at. Blocks and failure codes are written straight into the variant
// by the overloads for labelled targets, whereas a start is assigned only once it has been read
// completely.
CoreResult<void> from_value(BsnValue const& value, ProfileReadResult& result)
{
    auto const& [tag, chosen] = *TRY(bsn::expect_choice(value, "profile read result"));
    if (tag == 0)
        result.value = TRY(profile_read_start(*chosen));
    else if (tag == 1)
        return from_value(*chosen, Labelled{held<ProfileReadResult::Block>(result.value).bytes, "profile read block"});
    else if (tag == 2)
        return from_value(*chosen,
                          Labelled{held<ProfileReadResult::Failure>(result.value).code, "profile read failure"});
    else if (tag == 3)
        result.value = ProfileReadResult::Cache{};
    else
        return fail(CoreError::Native, "profile read result has an unknown choice");
    return {};
}

// The request id is stored before the result is examined. Tag 0 then fills only the address and
// tag 1 only the error, so a response that started out empty never ends up with both.
CoreResult<void> from_value(BsnValue const& value, ProfileAddressQueryResponse& response)
{
    constexpr auto lacks = "profile address query omitted its";
    auto const members = TRY(members_of(value, "profile address query response", lacks));
    response.request_id =
        TRY(members.number<uint32_t>("m_requestId", "request id", "profile address query request id"));

    auto const* result = TRY(members.required("m_result", "result"));
    TRY(expect_present(*result, "profile address query result"));
    auto const& [tag, chosen] = *TRY(bsn::expect_choice(*result, "profile address query result"));
    if (tag == 0) {
        auto const success = TRY(members_of(*chosen, "profile address query success result", lacks));
        return from_value(*TRY(success.required("m_address", "address")), response.address);
    }
    if (tag == 1) {
        auto const failure = TRY(members_of(*chosen, "profile address query failure result", lacks));
        response.error = TRY(failure.number<uint32_t>("m_error", "error", "profile address query error"));
        return {};
    }
    return fail(CoreError::Native, "profile address query returned unknown result {}", decimal_text(tag));
}

CoreResult<void> from_value(BsnValue const& value, ToonNameResolved& response)
{
    auto const members = TRY(members_of(value, "toon-name response", "toon-name response omits its"));
    response.name = TRY(toon_full_name_from_value(*TRY(members.required("m_name", "name"))));
    response.result = TRY(members.number<uint16_t>("m_result", "result", "toon-name result"));
    // The member itself must exist, but its value may be absent, and then the response has no
    // handle.
    response.handle = TRY(toon_handle_from_value(*TRY(members.required("m_handle", "handle field"))));
    return {};
}

// Collects ids from arrays of integers, going down through the nested parts of the value. Integers
// outside an array are ignored, and so are those that don't fit 32 bits. Ids are appended as they
// are found, and duplicates are kept.
CoreResult<void> from_value(BsnValue const& value, ClubSearch& search)
{
    if (auto const* array = value.get_if<BsnArray>()) {
        for (auto const& element : *array) {
            if (auto const id = as_u32(element.get_if<Int128>()))
                search.club_ids.push_back(*id);
        }
    }
    for_each_part(value, [&](BsnValue const& part) { from_value(part, search); });
    return {};
}

CoreResult<void> from_value(BsnValue const& value, MemberClanTag& clan)
{
    auto const members = TRY(members_of(value, "member-clan-tag response", "member-clan-tag response omits its"));
    // The token sits one level down, in the echoed request. The error text is shared, so a missing
    // token is reported as an omission of the response.
    Members const request{TRY(members.required_as<BsnStruct>("GetMemberClanTags", "request token")), members.lacks};
    clan.token = TRY(request.number<uint32_t>("m_token", "token", "member-clan-tag token"));
    clan.result = TRY(members.number<uint16_t>("m_result", "result", "member-clan-tag result"));
    // A group id that is missing or absent leaves the field unset, but one that is present and
    // doesn't fit 32 bits is an error.
    if (auto const* club = members.structure->field_named("m_clubId"); club && !is_absent(club->value))
        clan.club_id = TRY(unsigned_of<uint32_t>(club->value, "member clan id"));
    // The tag is optional too, and without it the field stays as it was.
    if (auto const* tag = find_member<std::string>(members.structure, "m_clubTag"))
        clan.tag = *tag;
    return {};
}

CoreResult<void> from_value(BsnValue const& value, ClubInviteAction& invitation)
{
    auto const members = TRY(members_of(value, "client club invitation", "client club invitation omits its"));
    Members const action{TRY(members.required_as<BsnStruct>("m_action", "action")), "club invitation omits its"};
    auto const club_id = TRY(action.number<uint32_t>("m_clubId", "group id", "club invitation group id"));
    auto const member = TRY(toon_handle_from_value(*TRY(action.required("m_member", "member"))));
    // The handle reader accepts an absent value, but an invitation needs a member, so absence
    // becomes an error here.
    if (!member)
        return fail(CoreError::Native, "club invitation member is absent");
    // Values are matched by position, and the program comes before the region here, the reverse of
    // the order in which a handle is read. Reordering the members of the target would mix them up.
    invitation = {club_id, member->program_id, member->region, member->realm, member->id};
    return {};
}

// Accepts 0 to 4294967295. A null pointer, a negative number or 4294967296 gives nothing, so
// callers can pass the result of a member lookup directly.
std::optional<uint32_t> as_u32(Int128 const* number)
{
    if (!number || *number < 0 || *number > std::numeric_limits<uint32_t>::max())
        return std::nullopt;
    return static_cast<uint32_t>(*number);
}

} // namespace sc2::layout
