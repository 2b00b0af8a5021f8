/*
 * Decodes the body of a client's request into one of the `ChatRequest` alternatives.
 * `read_chat_request` looks up the route in a table of readers, and the reader it finds takes the
 * body from the bit reader. Some readers take fixed widths bit by bit, others decode a structure
 * by the protocol's schema and pick its members by name. Each read continues where the last one
 * ended, so the order of the statements is the order of the fields. The first failure ends the
 * reading and is returned.
 */
#include "realm/sc2/requests.h"

#include "core/games/sc2/bsn/codec.h"
#include "core/games/sc2/bsn/expect.h"
#include "core/games/sc2/native/dispatch.h"

#include <map>

namespace realm {
namespace {

using namespace sc2;
using Reader = bsn::BitReader;
using Read = CoreResult<ChatRequest>;

// Requests with a fixed bit layout

constexpr std::uint64_t channel_index_bits = 3;
// Ten bits allow a line of up to 1023 bytes.
constexpr std::uint64_t line_length_bits = 10;
constexpr std::uint64_t name_length_bits = 7;
// Added to the length that is sent: a four-byte name such as "Nova" is sent with the length 2.
constexpr std::uint64_t shortest_toon_name = 2;

// Reads the whole width of the type unless a narrower one is given, such as the three bits of a
// channel index.
template <class T>
CoreResult<T> number(Reader& in, std::uint64_t width = 8 * sizeof(T))
{
    return static_cast<T>(TRY(in.read_bits(width)));
}

// Discards fields that the realm doesn't use. They must still be read, because the next field
// starts right after them.
CoreResult<> skip(Reader& in, std::initializer_list<std::uint64_t> widths)
{
    for (auto const width : widths)
        TRY(in.read_bits(width));
    return {};
}

// The length comes first, counted in bytes and reduced by `shortest`. The result is a copy, so the
// request owns its text.
CoreResult<std::string> text(Reader& in, std::uint64_t length_bits, std::uint64_t shortest = 0)
{
    auto const length = TRY(in.read_bits(length_bits)) + shortest;
    return std::string(as_text(TRY(in.view_byte_aligned(length))));
}

// These are 136 bits, or 17 bytes.
CoreResult<> skip_toon_handle(Reader& in)
{
    return skip(in, {32, 8, 32, 64});
}

// Only the token and the item are kept. The 62 bits between them and the 65 bits after them are
// read to reach the end of the body.
Read read_catalog(Reader& in)
{
    auto const token = TRY(number<std::uint32_t>(in));
    TRY(skip(in, {23, 6, 1, 32})); // The check, two constants, the channel.
    auto const item = TRY(number<std::uint32_t>(in));
    TRY(skip(in, {32, 32, 1})); // The locale, two constants.
    return request::Catalog{token, item};
}

Read read_select_toon(Reader& in)
{
    auto name = TRY(text(in, name_length_bits, shortest_toon_name));
    TRY(skip(in, {10, 32})); // The check, the realm.
    return request::SelectToon{std::move(name)};
}

// The first two bits choose the form of the key, and the fields that follow depend on it. The
// value 1 is rejected.
CoreResult<ConversationKey> read_conversation(Reader& in)
{
    enum Form { private_name = 0, localized = 2, club = 3 };
    switch (TRY(in.read_bits(2))) {
    // Unlike the name in a toon selection, this length is sent as it is, so zero gives an empty
    // name.
    case private_name: return ConversationKey::Private{TRY(text(in, name_length_bits))};
    case localized:
        TRY(skip(in, {32})); // The locale.
        return ConversationKey::Public{TRY(number<std::uint16_t>(in))};
    case club:
        TRY(skip(in, {16})); // A constant.
        return ConversationKey::Club{TRY(number<std::uint32_t>(in))};
    default: return fail(CoreError::Native, "join request has an unknown form");
    }
}

Read read_join(Reader& in)
{
    // The token follows the key in every form, so the key must be read completely first.
    auto key = TRY(read_conversation(in));
    auto const token = TRY(number<std::uint32_t>(in));
    return request::Join{std::move(key), token};
}

Read read_leave(Reader& in)
{
    return request::Leave{TRY(number<std::uint8_t>(in, channel_index_bits))};
}

Read read_say(Reader& in)
{
    // The text precedes the index in the body but follows it in `Say`. Reading both within the
    // braces would take them in the wrong order, since braces are evaluated from left to right.
    auto body = TRY(text(in, line_length_bits));
    auto const index = TRY(number<std::uint8_t>(in, channel_index_bits));
    return request::Say{index, std::move(body)};
}

Read read_whisper(Reader& in)
{
    // Three bits tell how the addressee is given. Only 0, a presence id, is accepted.
    if (TRY(in.read_bits(3)) != 0)
        return fail(CoreError::Native, "the realm takes whispers to presence ids only");
    auto const presence_id = TRY(number<std::uint32_t>(in));
    return request::Whisper{presence_id, TRY(text(in, line_length_bits))};
}

// Accepting and declining have the same body and differ only in their route, so the table supplies
// the answer as a template argument.
template <bool Accept>
Read read_party_answer(Reader& in)
{
    return request::AnswerPartyInvitation{TRY(number<std::uint8_t>(in, channel_index_bits)), Accept};
}

Read read_own_clubs(Reader& in)
{
    // Nothing in the body is kept, as the request has no members to hold it.
    TRY(skip(in, {32}));
    TRY(skip_toon_handle(in));
    return request::OwnClubs{};
}

Read read_club_answer(Reader& in)
{
    constexpr std::uint64_t accepted = 1;
    auto const code = TRY(in.read_bits(2));
    TRY(skip_toon_handle(in));
    auto const club_id = TRY(number<std::uint32_t>(in));
    TRY(skip(in, {11, 16}));
    // Only the code 1 accepts. The other three values of the two bits count as declining.
    return request::AnswerClubInvitation{club_id, code == accepted};
}

Read read_lobby_probe(Reader& in)
{
    TRY(skip(in, {32, 32, 32}));
    // A reader isn't given the route, so this one names the route under which the table lists it.
    return request::Routine{request_route::s2master_probe};
}

// Requests that the schema describes

CoreResult<BsnStruct> structure(Reader& in, TypeId RequestTypes::*type)
{
    // The caller chooses the type by a pointer to a member of `RequestTypes`, which is looked up
    // in the built-in protocol.
    auto const& protocol = NativeProtocol::builtin();
    auto const value = TRY(bsn::decode_value(protocol, in, protocol.types().*type, bsn::Reflection::Allowed));
    // Returned by value because the decoded value ends with this function.
    return *TRY(bsn::expect_struct(value, "request"));
}

// Reads a member by name as a text or a number, depending on `T`. A missing member or one of
// another kind is an error.
template <class T>
CoreResult<T> member(BsnStruct const& parent, std::string_view name)
{
    auto const& value = *TRY(bsn::field(parent, name));
    if constexpr (std::is_same_v<T, std::string>) {
        if (auto const* text = value.get_if<std::string>())
            return *text;
        return fail(CoreError::Native, "{} is not a text", name);
    } else {
        // Members such as `m_programId` may arrive as a four-character code, whose numeric value
        // is then used. Anything else must be an integer.
        auto const* code = value.get_if<BsnFourCc>();
        return static_cast<T>(code ? code->code : TRY(bsn::expect_integer(value, name)));
    }
}

/// Reads the members that a toon's handle and its full name have in common.
template <class Toon>
CoreResult<Toon> toon_of_realm(BsnStruct const& value)
{
    Toon toon;
    toon.region = TRY(member<std::uint8_t>(value, "m_region"));
    toon.program_id = TRY(member<std::uint32_t>(value, "m_programId"));
    toon.realm = TRY(member<std::uint32_t>(value, "m_realm"));
    return toon;
}

Read read_party_status(Reader& in)
{
    auto const body = TRY(structure(in, &RequestTypes::status_change_request));
    auto const index = TRY(member<std::uint8_t>(body, "m_channelIndex"));
    return request::PublishPartyStatus{index, TRY(member<std::uint32_t>(body, "m_memberHandle"))};
}

Read read_toons_of_friend(Reader& in)
{
    auto const body = TRY(structure(in, &RequestTypes::toons_of_friends_request));
    return request::ToonsOfFriend{TRY(member<std::uint32_t>(body, "m_accountId"))};
}

Read read_resolve_name(Reader& in)
{
    auto const body = TRY(structure(in, &RequestTypes::resolve_toon_name_request));
    auto const& value = *TRY(bsn::struct_field(body, "m_name", "toon name"));
    auto name = TRY(toon_of_realm<ToonFullName>(value));
    // The full name ends with a text where the handle has a number, so each caller reads the last
    // member itself.
    name.name = TRY(member<std::string>(value, "m_name"));
    return request::ResolveName{std::move(name)};
}

Read read_watch_presence(Reader& in)
{
    auto const body = TRY(structure(in, &RequestTypes::temporary_presence_request));
    auto const* list = TRY(bsn::array_field(body, "m_toonList", "toon list"));
    request::WatchPresence watch;
    // One malformed handle fails the whole request. An empty list gives a request without toons.
    for (auto const& element : *list) {
        auto const& value = *TRY(bsn::expect_struct(element, "toon handle"));
        auto toon = TRY(toon_of_realm<ToonHandle>(value));
        toon.id = TRY(member<std::uint64_t>(value, "m_id"));
        watch.toons.push_back(toon);
    }
    return watch;
}

Read read_profile(Reader& in)
{
    request::ReadProfile read;
    // The address is a schema structure between fixed fields, so this reader uses both methods on
    // the same bit reader.
    TRY(skip(in, {32}));
    read.request_id = TRY(number<std::uint32_t>(in));
    auto const address = TRY(structure(in, &RequestTypes::record_address));
    read.address.label = TRY(member<std::uint32_t>(address, "m_label"));
    read.address.id = TRY(member<std::uint64_t>(address, "m_id"));
    TRY(skip(in, {5}));
    // Read only to move past it: eight bits of length, then the text.
    TRY(text(in, 8)); // The path.
    return read;
}

Read read_search_clubs(Reader& in)
{
    auto const body = TRY(structure(in, &RequestTypes::search_clubs_request));
    auto const* search = TRY(bsn::choice_field(body, "m_search", "club search"));
    // The search is a choice. Whichever alternative was sent must be a structure with a text
    // `m_name`, or the request fails.
    auto const* by_name = TRY(bsn::expect_struct(*search->value, "club search"));
    return request::SearchClubs{TRY(member<std::string>(*by_name, "m_name"))};
}

Read read_club_info(Reader& in)
{
    auto const body = TRY(structure(in, &RequestTypes::club_info_request));
    auto const* ids = TRY(bsn::array_field(body, "m_clubs", "club list"));
    request::ClubInfo info;
    // The order and any duplicates are kept as they were sent.
    for (auto const& id : *ids)
        info.club_ids.push_back(static_cast<std::uint32_t>(TRY(bsn::expect_integer(id, "club id"))));
    return info;
}

// Leaves the bit reader untouched. The unused parameter gives it the signature that the table
// requires.
template <class Request>
Read read_nothing(Reader&)
{
    return Request{};
}

// Routes missing here aren't errors: `read_chat_request` turns them into `Routine`. A route that
// needs more than an acknowledgement must therefore be listed.
std::map<Route, Read (*)(Reader&)> const readers{
    {request_route::cache_stream, read_catalog},
    {request_route::toon_select, read_select_toon},
    {request_route::conference_descriptions, read_nothing<request::Directory>},
    {request_route::conference_member_counts, read_nothing<request::MemberCounts>},
    {request_route::channel_list, read_nothing<request::ChannelList>},
    {request_route::chat_join, read_join},
    {request_route::chat_leave, read_leave},
    {request_route::chat_message, read_say},
    {request_route::chat_whisper, read_whisper},
    {request_route::chat_invite_accept, read_party_answer<true>},
    {request_route::chat_invite_decline, read_party_answer<false>},
    {request_route::status_change, read_party_status},
    {request_route::toons_of_friends, read_toons_of_friend},
    {request_route::resolve_toon_name, read_resolve_name},
    {request_route::temporary_presence, read_watch_presence},
    {request_route::profile_read, read_profile},
    {request_route::toon_clubs, read_own_clubs},
    {request_route::club_search, read_search_clubs},
    {request_route::club_info, read_club_info},
    {request_route::club_invitation_action, read_club_answer},
    {request_route::s2master_probe, read_lobby_probe},
};

} // namespace

CoreResult<ChatRequest> read_chat_request(sc2::Route route, sc2::bsn::BitReader& in)
{
    if (auto const reader = readers.find(route); reader != readers.end())
        return reader->second(in);
    // Any other chat command is a probe, which has no body.
    if (route.service != service::chat)
        TRY(decode_client_record(NativeProtocol::builtin(), RoutingHeader::of(route), in));
    return request::Routine{route};
}

} // namespace realm
