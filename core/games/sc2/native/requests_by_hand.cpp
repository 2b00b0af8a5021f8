#include "core/games/sc2/bsn/codec.h"
#include "core/games/sc2/native/channel_slot.h"
#include "core/games/sc2/native/records/wire/forms.h"
#include "core/games/sc2/native/requests.h"
#include "system/overloaded.h"
#include "system/unicode.h"

#include <initializer_list>

namespace sc2::native {
namespace {

using bsn::BitWriter;
using layout::TextForm;

struct Bits {
    std::uint64_t value;
    std::uint64_t width;
};

constexpr Bits zeros(std::uint64_t width)
{
    return {0, width};
}

namespace join_form {
constexpr Bits private_channel{0, 2};
constexpr Bits localized{2, 2};
constexpr Bits club{3, 2};
} // namespace join_form

namespace target_form {
constexpr Bits presence_id{0, 3};
constexpr Bits toon_name{1, 3};
constexpr Bits account_id{3, 3};
constexpr Bits toon_handle{5, 3};
} // namespace target_form

constexpr std::size_t fourcc_size = 4;

bool fits_in_bytes(std::string_view text, TextForm const& form)
{
    return text.size() >= form.min_bytes && text.size() <= form.max_bytes();
}

bool fits(std::string_view text, TextForm const& form)
{
    auto const characters = unicode::character_count(text);
    return fits_in_bytes(text, form) && characters >= form.min_bytes && characters <= form.max_characters;
}

CoreResult<> write(BitWriter& writer, std::initializer_list<Bits> fields)
{
    for (auto const [value, width] : fields)
        TRY(writer.write_bits(value, width));
    return {};
}

CoreResult<> write_text(BitWriter& writer, std::string_view text, TextForm const& form)
{
    TRY(writer.write_bits(text.size() - form.min_bytes, form.length_bits));
    writer.write_byte_aligned(as_bytes(text));
    return {};
}

CoreResult<> write_bounded_text(BitWriter& writer, std::string_view text, TextForm const& form)
{
    if (!fits(text, form))
        return fail(CoreError::Native, "generated native string exceeds its schema bound");
    return write_text(writer, text, form);
}

CoreResult<> write_toon_handle(BitWriter& writer, ToonHandle const& toon)
{
    return write(writer, {{toon.program_id, 32}, {toon.region, 8}, {toon.realm, 32}, {toon.id, 64}});
}

CoreResult<BitWriter> begin_record(Route route, std::initializer_list<Bits> fields = {})
{
    auto writer = TRY(write_routing_header(route));
    TRY(write(writer, fields));
    return writer;
}

CoreResult<Bytes> end_record(BitWriter& writer, std::initializer_list<Bits> fields = {})
{
    TRY(write(writer, fields));
    return std::move(writer).into_bytes();
}

CoreResult<Bytes> record(Route route, std::initializer_list<Bits> fields)
{
    return TRY(begin_record(route, fields)).into_bytes();
}

CoreResult<> write_named_target(BitWriter& writer, ToonFullName const& toon)
{
    if (!fits_in_bytes(toon.name, layout::toon_name_text))
        return fail(CoreError::Native, "whisper toon name must contain between 2 and 100 UTF-8 bytes");
    TRY(write(writer, {target_form::toon_name, {toon.region, 8}, {toon.program_id, 32}, {toon.realm, 32}}));
    return write_text(writer, toon.name, layout::toon_name_text);
}

CoreResult<> write_whisper_target(BitWriter& writer, WhisperTarget const& target)
{
    return std::visit(Overloaded{
                          [&](WhisperTarget::MemberId member) {
                              return write(writer, {target_form::presence_id, {member.id, 32}});
                          },
                          [&](WhisperTarget::AccountId account) {
                              return write(writer, {target_form::account_id, {account.id, 32}});
                          },
                          [&](WhisperTarget::Toon const& toon) -> CoreResult<> {
                              TRY(write(writer, {target_form::toon_handle}));
                              return write_toon_handle(writer, toon.handle);
                          },
                          [&](WhisperTarget::ToonName const& toon) { return write_named_target(writer, toon.name); },
                          [](WhisperTarget::Wc3Account) -> CoreResult<> {
                              return fail(CoreError::Native, "WC3 whisper target cannot be encoded by StarCraft II");
                          },
                          [](WhisperTarget::Name const&) -> CoreResult<> {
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
    auto writer = TRY(begin_record(request_route::chat_join, {join_form::private_channel}));
    TRY(write_bounded_text(writer, name, layout::literal_channel_name));
    return end_record(writer, {{token, 32}});
}

CoreResult<Bytes> encode_chat_join_localized(std::uint16_t channel_id, std::uint32_t token, std::string_view locale)
{
    if (locale.size() != fourcc_size)
        return fail(CoreError::Native, "chat locale must be a four-character FourCC");
    return record(request_route::chat_join,
                  {join_form::localized, {bsn::fourcc(locale), 32}, {channel_id, 16}, {token, 32}});
}

CoreResult<Bytes> encode_chat_join_club(std::uint32_t club_id, std::uint32_t token)
{
    return record(request_route::chat_join, {join_form::club, zeros(16), {club_id, 32}, {token, 32}});
}

CoreResult<Bytes> encode_chat_leave(std::uint8_t slot)
{
    TRY(check_channel_slot(slot));
    return record(request_route::chat_leave, {{slot, channel_slot_bits}});
}

CoreResult<Bytes> encode_chat_invite_answer(std::uint8_t slot, InviteAnswer answer)
{
    TRY(check_channel_slot(slot));
    auto const route =
        answer == InviteAnswer::Accept ? request_route::chat_invite_accept : request_route::chat_invite_decline;
    return record(route, {{slot, channel_slot_bits}});
}

CoreResult<Bytes> encode_chat_message(std::uint8_t slot, std::string_view text)
{
    TRY(check_channel_slot(slot));
    auto writer = TRY(begin_record(request_route::chat_message));
    TRY(write_bounded_text(writer, text, layout::chat_line_text));
    return end_record(writer, {{slot, channel_slot_bits}});
}

CoreResult<Bytes> encode_chat_whisper(WhisperTarget const& target, std::string_view text)
{
    auto writer = TRY(begin_record(request_route::chat_whisper));
    TRY(write_whisper_target(writer, target));
    TRY(write_bounded_text(writer, text, layout::chat_line_text));
    return end_record(writer);
}

CoreResult<Bytes> encode_empty_chat_request(std::uint8_t command)
{
    return record({service::chat, command}, {});
}

CoreResult<Bytes> encode_toon_select(NativeProtocol const& protocol, std::string_view name, std::uint32_t realm)
{
    constexpr std::uint64_t check_bits = 10;
    if (!fits(name, layout::toon_name_text))
        return fail(CoreError::Native, "toon name must contain 2..=25 characters and 2..=100 UTF-8 bytes");
    auto writer = TRY(begin_record(request_route::toon_select));
    TRY(write_text(writer, name, layout::toon_name_text));
    TRY(bsn::Filler(protocol.constants().toon_select_check).write(writer, check_bits));
    return end_record(writer, {{realm, 32}});
}

CoreResult<Bytes> encode_toon_clubs_request(std::uint32_t token, ToonHandle const& toon)
{
    auto writer = TRY(begin_record(request_route::toon_clubs, {{token, 32}}));
    TRY(write_toon_handle(writer, toon));
    return end_record(writer);
}

CoreResult<Bytes> encode_club_invitation_action(std::uint32_t pending_value, std::uint32_t club_id, InviteAnswer answer)
{
    constexpr Bits accept{1, 2};
    constexpr Bits decline{2, 2};
    return record(request_route::club_invitation_action, {answer == InviteAnswer::Accept ? accept : decline,
                                                          {pending_value, 32},
                                                          zeros(8),
                                                          zeros(32),
                                                          zeros(64),
                                                          {club_id, 32},
                                                          {4, 11},
                                                          zeros(16)});
}

CoreResult<Bytes> encode_profile_read(NativeProtocol const& protocol, std::uint32_t request_id, ProfileAddress address,
                                      ByteView path)
{
    constexpr std::size_t longest_path = 255;
    if (path.size() > longest_path)
        return fail(CoreError::Native, "profile read path is longer than {} bytes", longest_path);

    auto const address_type = protocol.types().record_address;
    auto const address_value =
        TRY(protocol.build_struct(address_type, {{"m_label", address.label}, {"m_id", address.id}}));
    auto writer = TRY(begin_record(request_route::profile_read, {zeros(32), {request_id, 32}}));
    TRY(bsn::encode(protocol, writer, address_type, address_value, bsn::Reflection::Allowed));
    TRY(write(writer, {zeros(5), {path.size(), 8}}));
    writer.write_byte_aligned(path);
    return end_record(writer);
}

CoreResult<Bytes> encode_s2master_probe(std::uint32_t label, std::uint32_t epoch, std::uint32_t advert)
{
    // The epoch is a signed number, and so travels as its distance from the lowest one.
    constexpr std::uint32_t sign_bit = 0x8000'0000;
    return record(request_route::s2master_probe, {{label, 32}, {epoch ^ sign_bit, 32}, {advert, 32}});
}

CoreResult<Bytes> encode_cache_stream_request(NativeProtocol const& protocol, std::uint32_t number,
                                              std::string_view channel, std::string_view item, std::string_view locale)
{
    constexpr std::uint64_t check_bits = 23;
    if (channel.size() != fourcc_size || item.size() != fourcc_size || locale.size() != fourcc_size)
        return fail(CoreError::Native, "cache stream channel, item, and locale must be four-character FourCCs");

    auto writer = TRY(begin_record(request_route::cache_stream, {{number, 32}}));
    TRY(bsn::Filler(protocol.constants().cache_stream_check).write(writer, check_bits));
    TRY(write(writer, {zeros(6), {1, 1}}));
    for (auto const code : {channel, item, locale})
        TRY(writer.write_bits(bsn::fourcc(code), 32));
    return end_record(writer, {{0xFFFF'FFFF, 32}, zeros(1)});
}

} // namespace sc2::native
