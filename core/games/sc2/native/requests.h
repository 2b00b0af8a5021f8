/*
 * Declares the encoders for outgoing requests, in two groups by how the wire format is known.
 * Those in the first group fill the layout tables and take the `NativeProtocol` only where a
 * checksum needs one of its constants. Those in the second group build their fields from the
 * schema and therefore always take it. Arguments that break a checked limit come back as an error
 * in the `CoreResult`, not as a partial record.
 */
#pragma once
#include "core/games/sc2/native/protocol.h"
#include "core/games/sc2/toon.h"
#include "core/whisper_target.h"

#include <array>
#include <cstdint>
#include <span>
#include <string_view>

// Each encoder returns the bytes of one whole record, ready for `NativeClient::send_bytes`.

namespace sc2::native {

// These numbers are never sent. A chat invite picks one of two routes by the answer, and a club
// invitation translates it to an action number of its own.
enum class InviteAnswer { Decline, Accept };

// Encoded with the tables in request_layout.h: the schema lacks these requests or has another wire order.

CoreResult<Bytes> encode_chat_join_private(std::string_view name, std::uint32_t token);
// The locale must be exactly four bytes long.
CoreResult<Bytes> encode_chat_join_localized(std::uint16_t channel_id, std::uint32_t token, std::string_view locale);
CoreResult<Bytes> encode_chat_join_club(std::uint32_t club_id, std::uint32_t token);
CoreResult<Bytes> encode_chat_leave(std::uint8_t slot);
CoreResult<Bytes> encode_chat_invite_answer(std::uint8_t slot, InviteAnswer);
CoreResult<Bytes> encode_chat_message(std::uint8_t slot, std::string_view text);
// Fails for a target that is a bare name or a WC3 account, since neither has a wire form here.
CoreResult<Bytes> encode_chat_whisper(WhisperTarget const&, std::string_view text);
CoreResult<Bytes> encode_empty_chat_request(std::uint8_t command);
CoreResult<Bytes> encode_toon_select(NativeProtocol const&, std::string_view name, std::uint32_t realm);
CoreResult<Bytes> encode_toon_clubs_request(std::uint32_t token, ToonHandle const&);
// `pending_value` is sent in the place that the layout calls `program_id`.
CoreResult<Bytes> encode_club_invitation_action(std::uint32_t pending_value, std::uint32_t club_id, InviteAnswer);
// The path may have up to 255 bytes.
CoreResult<Bytes> encode_profile_read(std::uint32_t request_id, ProfileAddress, ByteView path);
// `epoch` holds the bit pattern of a signed 32-bit number.
CoreResult<Bytes> encode_s2master_probe(std::uint32_t label, std::uint32_t epoch, std::uint32_t advert);
CoreResult<Bytes> encode_cache_stream_request(NativeProtocol const&, std::uint32_t number, std::string_view channel,
                                              std::string_view item, std::string_view locale);

// Encoded with the schema.

CoreResult<Bytes> encode_ping(NativeProtocol const&, std::int64_t unix_microseconds);
CoreResult<Bytes> encode_channel_list_request(NativeProtocol const&);
CoreResult<Bytes> encode_conference_descriptions_request(NativeProtocol const&);
CoreResult<Bytes> encode_conference_member_counts_request(NativeProtocol const&);
CoreResult<Bytes> encode_toons_of_friends_request(NativeProtocol const&, std::uint32_t account_id);
CoreResult<Bytes> encode_statistics_subscribe(NativeProtocol const&, bool on);
// Takes one to ten handles and fails for an empty span.
CoreResult<Bytes> encode_temporary_presence(NativeProtocol const&, std::span<ToonHandle const>);

/// Tells a party that this member is online.
CoreResult<Bytes> encode_status_change(NativeProtocol const&, std::uint8_t slot, std::uint32_t member_handle);
CoreResult<Bytes> encode_club_search(NativeProtocol const&, std::uint32_t token, std::string_view name);
CoreResult<Bytes> encode_club_info_request(NativeProtocol const&, std::uint32_t token,
                                           std::span<std::uint32_t const> club_ids);
CoreResult<Bytes> encode_resolve_toon_name(NativeProtocol const&, ToonFullName const&);
// The payload's size is sent in a header of its own, taken from `payload`.
CoreResult<Bytes> encode_message_frame(NativeProtocol const&, std::uint8_t route_command, std::uint32_t correlation_id,
                                       ByteView payload);

/// Returns two records, to be sent in this order. They use the sequence numbers `counter` and `counter - 1`.
CoreResult<std::array<Bytes, 2>> encode_lobby_frames(NativeProtocol const&, std::uint32_t counter);

} // namespace sc2::native
