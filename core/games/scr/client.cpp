#include "core/games/scr/client.h"

#include "core/battle_tag.h"
#include "core/classic/text.h"
#include "core/games/scr/attributes.h"
#include "core/games/scr/reading.h"
#include "core/safe_text.h"
#include "core/trace.h"

namespace scr {
namespace {

constexpr std::size_t most_listed_channels = 1024;
constexpr auto farewell_timeout = 2s;
constexpr auto avatar_timeout = 5s;
constexpr auto pause_after_failed_avatar = 60s;

std::string method_name(classic::Method method)
{
    return classic::name_of(method, game.own_methods);
}

CoreResult<SecretBuffer> body_unless_refused(classic::ClassicFrame reply)
{
    if (reply.header.status.value_or(0) == 0)
        return std::move(reply.body);
    auto const refusal = proto::decode<message::Refusal>(reply.body).value_or(message::Refusal{});
    if (auto reason = safe_optional_text(refusal.reason))
        return fail(CoreError::Server, *std::move(reason));
    return fail(CoreError::Server, "{} failed with status {}", method_name(reply.header.method), *reply.header.status);
}

CoreResult<> check_text(std::string_view text, std::string_view what)
{
    if (!classic::is_sendable(text))
        return fail(CoreError::ClassicWire, "{} is empty, too long, or contains controls", what);
    return {};
}

} // namespace

// The connection

CoreResult<SecretBuffer> ScrClient::call(classic::Method method, ByteView body, Duration timeout)
{
    auto reply = channel_.call(method, body, timeout);
    apply_pending_requests();
    return body_unless_refused(TRY(std::move(reply)));
}

CoreResult<> ScrClient::request(classic::Method method, proto::Message auto const& message)
{
    TRY(call(method, proto::encode(message)));
    return {};
}

CoreResult<> ScrClient::pump(Instant deadline, net::Waker const& waker)
{
    auto listened = channel_.listen(deadline, waker);
    apply_pending_requests();
    return listened;
}

void ScrClient::apply_pending_requests()
{
    for (auto& pending = channel_.pending_requests; !pending.empty(); pending.pop_front()) {
        auto const& [method, body] = pending.front();
        if (auto const applied = session.apply(method, body); !applied)
            trace::line_fmt("[S1] ignored {}: {}", method_name(method), applied.error().to_string());
    }
}

CoreResult<> ScrClient::start(SecretBytes const& ticket)
{
    message::AuthSessionRequest const credentials{secret_copy(ticket.view()), game.title_id,
                                                  std::string(game.client_version), classic::platform_code};
    auto const admitted = TRY(call(classic::method::auth_session, proto::encode(credentials)));
    auto const named = TRY(proto::decode<message::AuthSessionResponse>(admitted));
    account.id = named.account_id.value_or(account.id);
    if (auto battle_tag = safe_optional_text(named.battle_tag))
        account.battle_tag = std::move(battle_tag);
    if (named.region)
        account.region = narrow_id(named.region);

    auto const connected = TRY(call(method::connect));
    auto const listing = TRY(proto::decode<message::ConnectResponse>(connected));
    for (auto const& info : listing.channel) {
        if (auto const listed = read_channel(info); listed && session.channels.size() < most_listed_channels)
            session.channels.emplace(listed->id, *listed);
    }
    return {};
}

CoreResult<> ScrClient::ping()
{
    TRY(call(method::ping));
    return {};
}

void ScrClient::disconnect_chat()
{
    (void)call(method::disconnect, {}, farewell_timeout);
    channel_.close();
}

// Channels

CoreResult<> ScrClient::join_channel_by_id(std::uint32_t id)
{
    return session.channel.joined_id() == id ? CoreResult<>() : join({.id = id});
}

CoreResult<> ScrClient::join_channel_by_name(std::string const& name)
{
    TRY(check_text(name, "channel name"));
    return join({.name = name});
}

CoreResult<> ScrClient::join(message::JoinChannelRequest const& wish)
{
    auto const reply = TRY(call(method::join_channel, proto::encode(wish)));
    if (!session.enter(TRY(proto::decode<message::ChannelEntered>(reply)).channel))
        return fail(CoreError::ClassicWire, "JoinChannel returned no channel id");
    return {};
}

// Lines

CoreResult<> ScrClient::send_chat(std::string const& text)
{
    TRY(check_text(text, "chat message"));
    auto const channel_id = session.channel.joined_id();
    if (!channel_id)
        return fail(CoreError::ClassicWire, "join a channel first");
    TRY(request(method::send_message, message::Line{channel_id, text}));
    // The service may have moved the user to another channel before it replied.
    auto& heard = session.channel.joined_id() == channel_id ? session.chat_messages : session.messages_before_channel;
    if (!own_lines_echoed)
        heard.push_back({ScrChatKind::Talk, own_name(), text});
    return {};
}

CoreResult<> ScrClient::set_status(std::string const& line)
{
    TRY(check_text(line, "chat message"));
    return request(method::send_command, message::Line{session.channel.joined_id(), line});
}

CoreResult<> ScrClient::whisper_by_account(std::uint32_t account_id, std::string const& text)
{
    if (account_id == 0)
        return fail(CoreError::ClassicWire, "whisper account id must be positive");
    TRY(check_text(text, "whisper message"));
    return request(classic::method::send_whisper, message::AccountWhisper{account_id, text});
}

CoreResult<> ScrClient::whisper_by_name(std::string const& name, std::string const& text)
{
    TRY(check_text(name, "whisper target"));
    TRY(check_text(text, "whisper message"));
    return request(method::send_whisper, message::WhisperByName{name, text});
}

std::string ScrClient::own_name() const
{
    if (!account.battle_tag)
        return "You";
    for (auto const& member : session.channel.snapshot()->members) {
        if (attributes::has_battle_tag(member, *account.battle_tag))
            return member.name;
    }
    return std::string(strip_discriminator(*account.battle_tag));
}

// Avatars

CoreResult<> ScrClient::fetch_profile_avatar()
{
    if (auto collected = collect_avatar(); !collected) {
        channel_.give_up(std::exchange(avatar_lookup_, std::nullopt)->token);
        avatar_due_ = now() + pause_after_failed_avatar;
        return collected;
    }
    if (avatar_lookup_ || !session.channel.wishes_for_avatars() || now() < avatar_due_)
        return {};

    auto name = *session.channel.take_avatar_wish();
    avatar_due_ = now() + avatar_timeout;
    auto const token =
        TRY(channel_.send_request(method::get_profile_avatar, proto::encode(message::AvatarRequest{name})));
    avatar_lookup_ = AvatarLookup{std::move(name), token};
    return {};
}

CoreResult<> ScrClient::collect_avatar()
{
    if (!avatar_lookup_)
        return {};
    auto reply = channel_.take_reply(avatar_lookup_->token);
    if (!reply && now() >= avatar_due_)
        return fail(CoreError::Server, "{} went unanswered", method::get_profile_avatar.name);
    if (!reply)
        return {};

    auto const body = TRY(body_unless_refused(*std::move(reply)));
    auto const response = TRY(proto::decode<message::AvatarResponse>(body));
    session.channel.learn_avatar(std::exchange(avatar_lookup_, std::nullopt)->name, read_avatar(response));
    avatar_due_ = now();
    return {};
}

std::optional<Instant> ScrClient::next_avatar_turn() const
{
    return avatar_lookup_ || session.channel.wishes_for_avatars() ? std::optional(avatar_due_) : std::nullopt;
}

} // namespace scr
