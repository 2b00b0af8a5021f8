#include "core/session/scr_loop.h"

#include "core/session/chore.h"
#include "core/session/roster_pause.h"
#include "core/trace.h"
#include "system/decimal.h"
#include "system/unicode.h"

namespace session {
namespace {

using Command = SessionCommand;

constexpr auto ping_interval = 60s;
constexpr auto heartbeat_interval = 15s;

class ScrLoop {
public:
    ScrLoop(Worker& worker, scr::ScrClient chat, LiveFeedRecorder& recorder)
        : client_(worker.client), credentials_(*worker.credentials), clock_(worker.setting.clock),
          chat_(std::move(chat)), recorder_(recorder)
    {}

    CoreResult<> run()
    {
        emit_channel_snapshot();
        emit_chat_messages(chat_.session.chat_messages);
        client_.report(ConnectionStage::Done);
        emit_friends_snapshot();
        while (running_) {
            auto stepped = step();
            if (running_)
                emit_news();
            TRY(std::move(stepped));
        }
        return {};
    }

private:
    CoreResult<> step()
    {
        if (auto const command = client_.poll_command())
            return std::visit([this](auto const& wish) { return obey(wish); }, command->value);

        auto const now = clock_.now();
        if (ping_.take_turn(now))
            return chat_.ping();
        if (heartbeat_.take_turn(now))
            recorder_.heartbeat();
        if (auto const fetched = chat_.fetch_profile_avatar(); !fetched)
            trace::line_fmt("[S1] profile avatar lookup failed: {}", fetched.error().to_string());
        return listen();
    }

    CoreResult<> listen()
    {
        auto const until = std::min({ping_.due, heartbeat_.due, chat_.next_avatar_turn().value_or(Instant::max()),
                                     pause_.due(chat_.session.channel.revision())});
        auto pumped = chat_.pump(until, client_.waker());
        if (pumped)
            return {};
        if (!pumped.error().is_timeout()) {
            chat_.disconnect_chat();
            return pumped;
        }
        pause_.end();
        return {};
    }

    // Events for the client. The recorder gets each of them first.

    void emit_news()
    {
        if (has_moved() || pause_.due(chat_.session.channel.revision()) <= clock_.now())
            emit_channel_snapshot();
        emit_chat_messages(chat_.session.chat_messages);
        if (chat_.session.friends_revision != friends_revision_told_)
            emit_friends_snapshot();
    }

    bool has_moved() const
    {
        return chat_.session.channel.joined_id() != channel_told_ || !chat_.session.messages_before_channel.empty();
    }

    void emit_channel_snapshot()
    {
        emit_chat_messages(chat_.session.messages_before_channel);
        auto const& channel = chat_.session.channel;
        channel_told_ = channel.joined_id();
        pause_.begin(channel.revision(), clock_.now());
        if (auto const& snapshot = channel.snapshot()) {
            recorder_.on_scr_channel_snapshot(*snapshot);
            client_.report(ClientEvent::ScrChannel{*snapshot});
        }
    }

    void emit_chat_messages(std::vector<scr::ScrChatMessage>& heard)
    {
        for (auto& message : std::exchange(heard, {})) {
            recorder_.on_scr_chat_message(message);
            client_.report(ClientEvent::ScrChat{std::move(message)});
        }
    }

    void emit_friends_snapshot()
    {
        friends_revision_told_ = chat_.session.friends_revision;
        std::vector<scr::ScrFriend> friends;
        for (auto const& [account_id, entry] : chat_.session.friends)
            friends.push_back(entry);
        trace::line_fmt("[S1] friends snapshot={}", friends.size());
        client_.report(ClientEvent::ScrFriends{std::move(friends)});
    }

    // Commands that end the session

    CoreResult<> obey(Command::Disconnect)
    {
        running_ = false;
        chat_.disconnect_chat();
        return {};
    }

    CoreResult<> obey(Command::Shutdown) { return obey(Command::Disconnect{}); }

    CoreResult<> obey(Command::SignOut)
    {
        TRY(obey(Command::Disconnect{}));
        TRY(credentials_.remove());
        client_.report(ConnectionStage::Offline);
        return {};
    }

    // All other commands

    CoreResult<> obey(Command::InstallCredential const& wish) { return credentials_.store(wish.credential); }

    CoreResult<> obey(Command::ScrJoin const& wish)
    {
        std::string const channel(unicode::trim(wish.channel));
        auto const id = strings::parse_decimal<std::uint32_t>(channel);
        TRY(settle("join", wish, id ? chat_.join_channel_by_id(*id) : chat_.join_channel_by_name(channel)));
        emit_channel_snapshot();
        return {};
    }

    CoreResult<> obey(Command::ScrSetStatus const& wish)
    {
        if (!wish.audience.key.empty() && !client_.reaches(wish.audience, audience_key(), wish))
            return {};
        auto const objections = chat_.session.objections;
        auto const sent = chat_.set_status(wish.status);
        // The service accepts every command, and reports a failure only in an alert.
        if (sent && chat_.session.objections != objections) {
            emit_news(); // Report the alert before the refused line.
            client_.refuse(wish);
        }
        return settle("classic command", wish, sent);
    }

    CoreResult<> obey(Command::SendChat const& wish)
    {
        if (!client_.reaches(wish.audience, audience_key(), wish))
            return {};
        return settle("classic send", wish, chat_.send_chat(wish.text));
    }

    std::string audience_key() const
    {
        auto const& channel = chat_.session.channel;
        return channel.joined_id() ? channel.snapshot()->key() : "";
    }

    CoreResult<> obey(Command::Whisper const& wish) { return settle("classic whisper", wish, whisper(wish)); }

    CoreResult<> whisper(Command::Whisper const& wish)
    {
        if (auto const* const account = wish.target.get_if<WhisperTarget::AccountId>())
            return chat_.whisper_by_account(account->id, wish.text);
        auto const* const named = wish.target.get_if<WhisperTarget::Name>();
        auto const& name = named ? named->name : wish.peer;
        TRY(chat_.whisper_by_name(name, wish.text));
        client_.report(ClientEvent::ScrWhisperEcho{name, wish.text, wish.conversation});
        return {};
    }

    /// Ignores a second `Connect`, and the commands of other games.
    CoreResult<> obey(auto const&) { return {}; }

    CoreResult<> settle(std::string_view deed, Command wish, CoreResult<> const& result)
    {
        if (!result)
            trace::line_fmt("[S1] {} failed: {}", deed, result.error().to_string());
        return client_.settle(std::move(wish), result);
    }

    ClientLine& client_;
    CredentialStore& credentials_;
    Clock const& clock_;
    scr::ScrClient chat_;
    LiveFeedRecorder& recorder_;

    Chore ping_{ping_interval, clock_.now() + ping_interval};
    Chore heartbeat_{heartbeat_interval, clock_.now() + heartbeat_interval};
    RosterPause pause_;
    std::optional<std::uint32_t> channel_told_;
    std::uint64_t friends_revision_told_ = 0;
    bool running_ = true;
};

} // namespace

CoreResult<> run_scr_session(Worker& worker, scr::ScrClient chat, LiveFeedRecorder& recorder)
{
    return ScrLoop(worker, std::move(chat), recorder).run();
}

} // namespace session
