/*
 * Describes requests as tables: for each listed route, the parts that follow the routing header,
 * in wire order. Small helpers build single parts, functions for the larger requests join them
 * into lists, and the table at the end ties the lists to their routes. `layout_for` hands an entry
 * to the code that walks it part by part. The encoders pass their values by position, so a part
 * that is moved, added or removed here needs the same change in its encoder.
 */
#include "core/games/sc2/native/request_layout.h"

#include "core/games/sc2/native/channel_slot.h"
#include "core/games/sc2/native/records/wire/forms.h"
#include "system/find.h"

namespace sc2::request {
namespace {

using Shown = Number::Shown;

// A template for numbers of one width, called like a function: `uint8("target.region", 2)` gives a
// `Number` with that path, depth 2, label "uint8" and 8 bits. Without further arguments the depth
// is 1 and any value is allowed.
struct NumberOfWidth {
    std::string_view label;
    unsigned bits;
    Shown shown = Shown::AsSent;

    Number operator()(std::string_view path, unsigned depth = 1, Bounds bounds = {}) const
    {
        return {path, depth, label, bits, shown, bounds};
    }
};

constexpr NumberOfWidth boolean{"bool", 1};
constexpr NumberOfWidth uint5{"uint5", 5};
constexpr NumberOfWidth uint7{"uint7", 7};
constexpr NumberOfWidth uint8{"uint8", 8};
constexpr NumberOfWidth uint16{"uint16", 16};
constexpr NumberOfWidth uint32{"uint32", 32};
constexpr NumberOfWidth uint64{"uint64", 64};
constexpr NumberOfWidth opaque64{"opaque uint64", 64};
constexpr NumberOfWidth fourcc{"fourcc", 32, Shown::AsCharacters};
constexpr NumberOfWidth fourcc_as_number{"fourcc", 32};

// The limit itself is allowed: with `most` = 16, a 16 passes and a 17 is refused.
Bounds at_most(std::uint64_t most, std::string_view refusal)
{
    return {0, most, refusal};
}

Bounds exactly(std::uint64_t value, std::string_view refusal)
{
    return {value, value, refusal};
}

Text text(std::string_view path, unsigned depth, unsigned length_bits)
{
    return {path, depth, Text::Form::Loose, "length", length_bits};
}

// The length is sent minus `min_bytes`, so a name of exactly that many bytes has a length field of
// 0. The width is a parameter because presence values use 5 bits where whispers and toon selection
// use 7.
Text toon_name(std::string_view path, unsigned depth, NumberOfWidth length)
{
    return {path, depth, Text::Form::Name, length.label, length.bits, layout::toon_name_text.min_bytes};
}

// The 8-bit length allows at most 255 bytes, the limit that `encode_profile_read` checks.
Text bytes(std::string_view path, unsigned depth)
{
    return {path, depth, Text::Form::Binary, uint8.label, uint8.bits};
}

// The encoders check names against `toon_name_text`, while the layouts take the width from
// `uint7`. This keeps the two in step.
static_assert(layout::toon_name_text.length_bits == uint7.bits);
constexpr Number channel_index{"channel_index", 1, "uint3", native::channel_slot_bits};

Text chat_line()
{
    return text("body", 1, layout::chat_line_text.length_bits);
}

// The 2-bit kind can be 0 to 3, but 1 has only a display name and no case, so the walk refuses it.
// The token follows whichever case was chosen.
Parts chat_join()
{
    // Static because `Number::names` is a span, which still refers to this array after the
    // function has returned.
    static constexpr std::string_view kinds[] = {"private", "unknown", "public", "club"};
    return {
        Number{.path = "kind", .depth = 1, .label = "choice", .bits = 2, .names = kinds},
        Choice{"kind",
               {
                   {{join_kind::private_channel}, {text("name", 1, layout::literal_channel_name.length_bits)}},
                   {{join_kind::public_channel}, {fourcc("locale"), uint16("channel_name_id")}},
                   {{join_kind::club}, {uint16("namespace"), uint32("club_id")}},
               },
               "unknown outgoing chat join kind"},
        uint32("token"),
    };
}

// The two toon cases differ in order: region before program with a name, program before region
// with a handle. `named_target` and `whisper_target` list their values in the same orders.
Parts whisper()
{
    auto const region = uint8("target.region", 2);
    auto const program = fourcc("target.program_id", 2);
    auto const realm = uint32("target.realm", 2);
    return {
        Number{"target.kind", 1, "choice", 3},
        Choice{"target.kind",
               {
                   {{target_kind::presence_id}, {uint32("target.presence_id", 2)}},
                   {{target_kind::toon_name}, {region, program, realm, toon_name("target.name", 2, uint7)}},
                   {{target_kind::account_id}, {uint32("target.account_id", 2)}},
                   {{target_kind::toon_handle}, {program, region, realm, uint64("target.id", 2)}},
               },
               "unknown outgoing whisper target"},
        chat_line(),
    };
}

// `maximum_items` is sent as one less than its meaning, so a 0 on the wire is displayed as 1. For
// the checksum, the encoder passes a filler instead of a number.
Parts stream_items()
{
    return {
        uint32("token"),
        Number{"checksum", 1, "uint23", 23},
        Number{"maximum_items", 1, "uint6", 6, Shown::PlusOne},
        Number{"stream_kind", 1, "uint1", 1},
        fourcc("channel"),
        fourcc("item_name"),
        fourcc("locale"),
        Number{"reference_time", 1, "int32", 32},
        boolean("direction"),
    };
}

Parts toon_clubs()
{
    return {uint32("token"), fourcc_as_number("toon.program_id"), uint8("toon.region"), uint32("toon.realm"),
            uint64("toon.id")};
}

Parts club_invitation_action()
{
    return {
        Number{"action", 1, "uint2", 2},
        fourcc_as_number("program_id"),
        uint8("region"),
        uint32("realm"),
        uint64("toon_id"),
        uint32("club_id"),
        Number{"reserved", 1, "uint11", 11},
        uint16("trailing"),
    };
}

Parts toon_selection()
{
    return {toon_name("name", 1, uint7), Number{"checksum", 1, "uint10", 10}, uint32("realm")};
}

// The cases for the 5-bit `value.kind`. Kinds with the same wire form share a case, for example 5,
// 6 and 9 with one uint32. Kinds 14, 16, 18, 21 to 23, 30 and 31 have none: their length is
// unknown here, so the walk refuses them rather than take the later parts from a wrong position.
// Kind 0 is valid and adds no bits.
std::vector<Case> presence_values()
{
    constexpr auto data = "value.data";
    auto const region = uint8("value.region", 2);
    auto const program = fourcc("value.program_id", 2);
    auto const id = uint32("value.id", 2);
    auto const version = uint16("value.version", 2);
    // A number holds at most 64 bits, so longer values are split: kind 24 takes 64 + 64 + 8 = 136
    // bits, and kind 27 takes 64 + 64 = 128.
    return {
        {{0}, {}},
        {{1, 2}, {uint8(data, 2)}},
        {{3, 4}, {uint16(data, 2)}},
        {{5, 6, 9}, {uint32(data, 2)}},
        {{7, 8, 10}, {uint64(data, 2)}},
        {{11}, {boolean(data, 2)}},
        {{12}, {fourcc(data, 2)}},
        {{13}, {text(data, 2, 7)}},
        {{15}, {Number{"value.image_table_entry", 2, "opaque uint32", 32}}},
        {{17}, {region, program, uint32("value.realm", 2), toon_name("value.name", 2, uint5)}},
        {{19}, {uint32("value.label", 2), uint64("value.id", 2)}},
        {{20}, {id, version}},
        {{24},
         {opaque64("value.toon_handle", 2), opaque64("value.toon_handle_continued", 2),
          Number{"value.toon_handle_tail", 2, "opaque uint8", 8}}},
        {{25}, {region, program, id}},
        {{26}, {uint32("value.account_id", 2)}},
        {{27}, {opaque64("value.achievement", 2), opaque64("value.achievement_continued", 2)}},
        {{28}, {region, program, id, version}},
        {{29}, {text("value.nickname", 2, 5)}},
    };
}

Parts presence_update()
{
    return {
        Number{"value.kind", 1, "choice", 5},
        Choice{"value.kind", presence_values(), "presence update value kind {} has no verified decoder"},
        uint32("handle"),
        Number{"generated_checksum", 1, "opaque uint9", 9},
        uint32("presence_id"),
    };
}

// The prefix and the suffix must each have one exact value. The 5-bit tag count could reach 31,
// but its bound stops it at 16.
Parts matchmaking_list()
{
    // The list's path goes before those of its count and elements: ".count" becomes
    // "filter.tags.count", and the empty element path becomes "filter.tags[0]", "filter.tags[1]"
    // and so on.
    return {
        Number{"filter.generated_prefix", 2, "opaque uint20", 20, Shown::AsSent,
               exactly(0x7BE40, "MMQ get-list filter has unknown generated prefix {:#x}")},
        List{"filter.tags",
             uint5(".count", 2, at_most(16, "MMQ get-list tag count {} exceeds the protocol maximum")),
             {fourcc("", 3)}},
        Number{"filter.generated_suffix", 2, "opaque bool", 1, Shown::AsSent,
               exactly(0, "MMQ get-list filter has unknown generated suffix")},
        fourcc("program_id"),
        uint32("token"),
    };
}

Parts site_latencies()
{
    Text const name{
        .path = ".name",
        .depth = 2,
        .form = Text::Form::Strict,
        .length_label = "uint6",
        .length_bits = 6,
        .length_bounds = at_most(32, "site name length {} exceeds the protocol maximum"),
        .bad_filler = "site name has non-zero alignment padding",
        .bad_content = "site name is not valid UTF-8",
    };
    return {
        List{"sites",
             uint7(".count", 1, at_most(64, "site latency count {} exceeds the protocol maximum")),
             {name, Number{".wire_tag", 2, "opaque uint3", 3}, uint32(".latency_ms", 2), boolean(".preferred", 2)}}};
}

// The selection and the presence bit are both sent before either of their bodies, so two choices
// follow, each finding its number by path. Selections 2 and 4 to 7 have no case and are refused.
// The second choice needs no refusal text, because both values of its single bit have a case.
Parts profile_read()
{
    // These two are given by a schema type instead of parts. `RequestWriter` refuses them, so the
    // encoder has to select the plain path and clear the presence bit.
    SchemaValue const slice{"specification.selection.slice", 3, "Battlenet::Profile::ReadSelection::Slice"};
    SchemaValue const readers{"specification.reader", 3, "Battlenet::Profile::ReaderList"};
    List const generated_path{"specification.generated_path",
                              uint8(".count", 3, at_most(32, "profile generated path contains {} segments")),
                              {bytes("", 3)}};
    return {
        uint32("client_hash"),
        uint32("request_id"),
        uint32("address.label", 2),
        uint64("address.id", 2),
        Number{"specification.generated_reserved", 2, "reserved bit", 1},
        Number{"specification.selection", 2, "uint3 choice", 3},
        boolean("specification.reader.present", 2),
        Choice{"specification.selection",
               {
                   {{profile_selection::path}, {bytes("specification.path", 2)}},
                   {{profile_selection::slice}, {slice}},
                   {{profile_selection::generated_path}, {generated_path}},
               },
               "unsupported profile read selection {}"},
        Choice{"specification.reader.present", {{{0}, {}}, {{1}, {readers}}}},
    };
}

// The bound of `settings_type` applies to the number as sent, while it is shown plus one: 0 to 2
// pass and appear as 1 to 3, and a sent 3 is refused with a message that says 4.
Parts profile_settings()
{
    Text const value{
        .path = ".value",
        .depth = 3,
        .form = Text::Form::Strict,
        .length_label = "uint10",
        .length_bits = 10,
        .bad_filler = "profile setting string has non-zero alignment padding",
        .bad_content = "profile setting value is not valid UTF-8",
    };
    return {
        List{"settings.string_settings",
             uint7(".count", 2, at_most(100, "profile settings count {} exceeds the protocol maximum")),
             {Number{".wire_tag", 3, "opaque uint29", 29}, value, uint32(".index", 3)}},
        Number{"settings_type", 1, "enum2", 2, Shown::PlusOne,
               at_most(2, "profile settings type {} is outside the protocol range")},
    };
}

// A row without parts is a request that ends after the routing header. `record` uses the result of
// its lookup directly, so a route that it encodes must have a row here.
std::vector<Layout> all_layouts()
{
    namespace route = request_route;
    return {
        {route::enable_encryption, "Connection::EnableEncryption"},
        {{service::presence, 0}, "Presence::UpdateRequest", presence_update()},
        {route::statistics_subscribe, "Presence::StatisticsSubscribe", {boolean("on")}},
        {route::chat_join, "Chat::JoinRequest", chat_join()},
        {route::chat_leave, "Chat::LeaveRequest", {channel_index}},
        {route::chat_invite_accept, "Chat::InviteAcceptRequest", {channel_index}},
        {route::chat_invite_decline, "Chat::InviteDeclineRequest", {channel_index}},
        {route::chat_message, "Chat::SendMessage", {chat_line(), channel_index}},
        {route::chat_whisper, "Chat::SendWhisper", whisper()},
        {route::channel_list, "Chat::ChannelListRequest"},
        {route::conference_descriptions, "Chat::EnumConferenceDescriptions"},
        {route::conference_member_counts, "Chat::EnumConferenceMemberCounts"},
        {{service::s2_master, 27}, "S2Master::CurrentSeason"},
        {{service::s2_master, 28}, "S2Master::MMQGetListRequest", matchmaking_list()},
        {{service::s2_master, 35}, "S2Master::SiteLatencyInfo", site_latencies()},
        {route::s2master_probe, "", {uint32("label"), Number{"epoch", 1, "int32", 32}, uint32("advert")}},
        {route::cache_stream, "Cache::GetStreamItemsRequest", stream_items(), "cache_stream_check"},
        {{service::club, 11}, "S2Map::GameGroupSubscribeRequest", {fourcc("tag"), boolean("type")}},
        {route::toon_clubs, "Club::GetToonClubsRequest", toon_clubs()},
        {route::club_invitation_action, "Club::InvitationActionRequest", club_invitation_action()},
        {route::profile_read, "Profile::ReadRequest", profile_read(), "profile_read_path"},
        {{service::profile, 5}, "Profile::ChangeSettings", profile_settings()},
        {route::toon_select, "Toon::SelectRequest", toon_selection(), "toon_select_check"},
    };
}

} // namespace

// The table is built on the first call, and C++ makes concurrent first calls wait for it. It
// doesn't change afterwards, so a returned pointer stays valid until the process ends.
Layout const* layout_for(Route route)
{
    // Never destroyed: a network thread may still be sending while the program ends.
    static auto const& layouts = *new std::vector(all_layouts());
    return first_with(layouts, route, &Layout::route);
}

} // namespace sc2::request
