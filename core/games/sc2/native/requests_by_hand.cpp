/*
 * Encodes requests from the layout tables. The encoders check arguments that have a limit, then
 * list one value per part in wire order. `record` writes the routing header and lets
 * `RequestWriter` walk the route's layout, taking the next value at each number or text. Values
 * and parts match by position alone, so a list must follow its table exactly, including the parts
 * that are sent as zero. `encode_empty_chat_request` needs only the header and skips the tables.
 */
#include "core/games/sc2/bsn/codec.h"
#include "core/games/sc2/native/channel_slot.h"
#include "core/games/sc2/native/records/wire/forms.h"
#include "core/games/sc2/native/request_walk.h"
#include "core/games/sc2/native/requests.h"
#include "system/overloaded.h"
#include "system/unicode.h"

namespace sc2::native {
namespace {

using layout::TextForm;
namespace join_kind = request::join_kind;
namespace target_kind = request::target_kind;

constexpr std::size_t fourcc_size = 4;
// Typed, because a plain `0` is an int, and its narrowing conversion wouldn't select the unsigned
// alternative of `Value`.
constexpr std::uint64_t zero = 0;

/// The value of one part: a number, a filler that computes the number, or the bytes of a text.
using Value = std::variant<std::uint64_t, bsn::Filler, std::string_view>;
using Values = std::vector<Value>;

class RequestWriter final : public request::Walk {
public:
    // Keeps references only, so the bit writer and the values must outlive the walk.
    RequestWriter(bsn::BitWriter& writer, Values const& values) : writer_(writer), values_(values) {}

private:
    // A filler writes its own bits, and the walk is told 0 instead of the computed number. A part
    // that gets a filler therefore can't serve as a selector or have a bound that excludes 0.
    CoreResult<std::uint64_t> number(request::Number const& part, std::string const&) override
    {
        auto value = values_.at(next_++);
        if (auto* const filler = std::get_if<bsn::Filler>(&value)) {
            TRY(filler->write(writer_, part.bits));
            return zero;
        }
        TRY(writer_.write_bits(std::get<std::uint64_t>(value), part.bits));
        return std::get<std::uint64_t>(value);
    }

    // The length counts bytes, not characters, and is sent minus `min_bytes`. The caller must have
    // refused shorter texts already, or this unsigned subtraction would wrap around to a huge
    // length.
    CoreResult<> text(request::Text const& part, std::string const&) override
    {
        auto const content = std::get<std::string_view>(values_.at(next_++));
        TRY(writer_.write_bits(content.size() - part.min_bytes, part.length_bits));
        writer_.write_byte_aligned(as_bytes(content));
        return {};
    }

    // Not reached by `encode_profile_read`, which selects the plain path and sends no reader.
    CoreResult<> schema_value(request::SchemaValue const& part, std::string const&) override
    {
        return fail(CoreError::Native, "no request of ours holds a {}", part.type_name);
    }

    bsn::BitWriter& writer_;
    Values const& values_;
    std::size_t next_ = 0;
};

/// Encodes a request from one value for each part of the route's layout, in wire order.
CoreResult<Bytes> record(Route route, Values const& values)
{
    // The parts continue in the same bit stream as the header, so both must go through this one
    // writer.
    auto writer = TRY(write_routing_header(route));
    TRY(RequestWriter(writer, values).walk(request::layout_for(route)->parts, {}));
    return std::move(writer).into_bytes();
}

bool fits_in_bytes(std::string_view text, TextForm const& form)
{
    return text.size() >= form.min_bytes && text.size() <= form.max_bytes();
}

// `min_bytes` also serves as the least number of characters. With a minimum of 2, a single
// two-byte character such as "é" has enough bytes but is still refused.
bool fits(std::string_view text, TextForm const& form)
{
    auto const characters = unicode::character_count(text);
    return fits_in_bytes(text, form) && characters >= form.min_bytes && characters <= form.max_characters;
}

CoreResult<> check_bound(std::string_view text, TextForm const& form)
{
    if (!fits(text, form))
        return fail(CoreError::Native, "generated native string exceeds its schema bound");
    return {};
}

// The byte minimum matters beyond the error text: it keeps the length subtraction in
// `RequestWriter::text` from wrapping. The values hold a view of the name, so `toon` must outlive
// them.
CoreResult<Values> named_target(ToonFullName const& toon)
{
    if (!fits_in_bytes(toon.name, layout::toon_name_text))
        return fail(CoreError::Native, "whisper toon name must contain between 2 and 100 UTF-8 bytes");
    return Values{target_kind::toon_name, toon.region, toon.program_id, toon.realm, toon.name};
}

// Returns the selector and the values of its case, without the message body. The order within each
// alternative is that of the matching case in the whisper layout, so the handle's program comes
// before its region.
CoreResult<Values> whisper_target(WhisperTarget const& target)
{
    return std::visit(
        Overloaded{
            [](WhisperTarget::MemberId member) -> CoreResult<Values> {
                return Values{target_kind::presence_id, member.id};
            },
            [](WhisperTarget::AccountId account) -> CoreResult<Values> {
                return Values{target_kind::account_id, account.id};
            },
            [](WhisperTarget::Toon const& toon) -> CoreResult<Values> {
                auto const& handle = toon.handle;
                return Values{target_kind::toon_handle, handle.program_id, handle.region, handle.realm, handle.id};
            },
            [](WhisperTarget::ToonName const& toon) { return named_target(toon.name); },
            [](WhisperTarget::Wc3Account) -> CoreResult<Values> {
                return fail(CoreError::Native, "WC3 whisper target cannot be encoded by StarCraft II");
            },
            [](WhisperTarget::Name const&) -> CoreResult<Values> {
                return fail(CoreError::Native, "whisper target has no resolved Battle.net identity");
            },
        },
        target.value);
}

} // namespace

CoreResult<Bytes> encode_chat_join_private(std::string_view name, std::uint32_t token)
{
    if (name.empty())
        return fail(CoreError::Native, "private chat channel name cannot be empty");
    TRY(check_bound(name, layout::literal_channel_name));
    return record(request_route::chat_join, {join_kind::private_channel, name, token});
}

CoreResult<Bytes> encode_chat_join_localized(std::uint16_t channel_id, std::uint32_t token, std::string_view locale)
{
    if (locale.size() != fourcc_size)
        return fail(CoreError::Native, "chat locale must be a four-character FourCC");
    // The locale goes before the channel id on the wire, unlike in the parameter list.
    return record(request_route::chat_join, {join_kind::public_channel, bsn::fourcc(locale), channel_id, token});
}

CoreResult<Bytes> encode_chat_join_club(std::uint32_t club_id, std::uint32_t token)
{
    // The zero fills the `namespace` part, which comes before the club id.
    return record(request_route::chat_join, {join_kind::club, zero, club_id, token});
}

CoreResult<Bytes> encode_chat_leave(std::uint8_t slot)
{
    TRY(check_channel_slot(slot));
    return record(request_route::chat_leave, {slot});
}

CoreResult<Bytes> encode_chat_invite_answer(std::uint8_t slot, InviteAnswer answer)
{
    TRY(check_channel_slot(slot));
    auto const route =
        answer == InviteAnswer::Accept ? request_route::chat_invite_accept : request_route::chat_invite_decline;
    return record(route, {slot});
}

CoreResult<Bytes> encode_chat_message(std::uint8_t slot, std::string_view text)
{
    TRY(check_channel_slot(slot));
    TRY(check_bound(text, layout::chat_line_text));
    // The text comes first on the wire and the channel last.
    return record(request_route::chat_message, {text, slot});
}

CoreResult<Bytes> encode_chat_whisper(WhisperTarget const& target, std::string_view text)
{
    auto values = TRY(whisper_target(target));
    TRY(check_bound(text, layout::chat_line_text));
    // The body follows the target in the layout, so it is added after the target's values, however
    // many there are.
    values.emplace_back(text);
    return record(request_route::chat_whisper, values);
}

CoreResult<Bytes> encode_empty_chat_request(std::uint8_t command)
{
    return TRY(write_routing_header({service::chat, command})).into_bytes();
}

CoreResult<Bytes> encode_toon_select(NativeProtocol const& protocol, std::string_view name, std::uint32_t realm)
{
    if (!fits(name, layout::toon_name_text))
        return fail(CoreError::Native, "toon name must contain 2..=25 characters and 2..=100 UTF-8 bytes");
    // The layout has the 10-bit checksum between name and realm. The filler computes it from the
    // protocol's constant while the record is being written.
    return record(request_route::toon_select, {name, bsn::Filler(protocol.constants().toon_select_check), realm});
}

CoreResult<Bytes> encode_toon_clubs_request(std::uint32_t token, ToonHandle const& toon)
{
    return record(request_route::toon_clubs, {token, toon.program_id, toon.region, toon.realm, toon.id});
}

CoreResult<Bytes> encode_club_invitation_action(std::uint32_t pending_value, std::uint32_t club_id, InviteAnswer answer)
{
    // The wire numbers differ from those of `InviteAnswer`, where `Decline` is 0 and `Accept` is
    // 1.
    constexpr std::uint64_t accept = 1;
    constexpr std::uint64_t decline = 2;
    constexpr std::uint64_t reserved = 4;
    auto const action = answer == InviteAnswer::Accept ? accept : decline;
    // The eight values fill `action`, `program_id`, `region`, `realm`, `toon_id`, `club_id`,
    // `reserved` and `trailing`. The pending value takes the place of `program_id`, and the three
    // parts after it are zero.
    return record(request_route::club_invitation_action,
                  {action, pending_value, zero, zero, zero, club_id, reserved, zero});
}

CoreResult<Bytes> encode_profile_read(std::uint32_t request_id, ProfileAddress address, ByteView path)
{
    // The largest number that fits in the path's 8-bit length.
    constexpr std::size_t longest_path = 255;
    if (path.size() > longest_path)
        return fail(CoreError::Native, "profile read path is longer than {} bytes", longest_path);
    // The zeros are, in order, `client_hash`, the reserved bit and the reader's presence bit. With
    // that last bit clear, the second choice adds no parts, so the path is the final value.
    return record(request_route::profile_read, {zero, request_id, address.label, address.id, zero,
                                                request::profile_selection::path, zero, as_text(path)});
}

CoreResult<Bytes> encode_s2master_probe(std::uint32_t label, std::uint32_t epoch, std::uint32_t advert)
{
    // The epoch is a signed number, which is sent as its distance from the lowest one.
    constexpr std::uint32_t sign_bit = 0x8000'0000;
    // Flipping the top bit adds 2^31 modulo 2^32: the lowest number, 0x80000000, becomes 0, -1
    // becomes 0x7FFFFFFF and 0 becomes 0x80000000.
    return record(request_route::s2master_probe, {label, epoch ^ sign_bit, advert});
}

CoreResult<Bytes> encode_cache_stream_request(NativeProtocol const& protocol, std::uint32_t number,
                                              std::string_view channel, std::string_view item, std::string_view locale)
{
    // The count is sent minus one, so 0 asks for one item.
    constexpr std::uint64_t one_item = 0;
    constexpr std::uint64_t stream_kind = 1;
    // The largest number that the 32-bit `reference_time` part can hold.
    constexpr std::uint64_t latest_time = 0xFFFF'FFFF;
    if (channel.size() != fourcc_size || item.size() != fourcc_size || locale.size() != fourcc_size)
        return fail(CoreError::Native, "cache stream channel, item, and locale must be four-character FourCCs");
    // The final zero is the one-bit `direction`.
    return record(request_route::cache_stream,
                  {number, bsn::Filler(protocol.constants().cache_stream_check), one_item, stream_kind,
                   bsn::fourcc(channel), bsn::fourcc(item), bsn::fourcc(locale), latest_time, zero});
}

} // namespace sc2::native
