#include "core/session/sc2_loop.h"

#include "core/games/sc2/native/stream.h"
#include "core/session/chore.h"
#include "system/unicode.h"

#include <algorithm>

namespace session {
namespace {

using Command = SessionCommand;

constexpr auto time_data_interval = 60s;
constexpr auto recorder_interval = 15s;
constexpr auto lobby_probe_interval = 60s;
constexpr int longest_catching_up = 256;

/// Keeps reads short for the chat's diagnostic probe, whose timer is checked only between reads.
Duration longest_read(Environment const& environment)
{
    return environment.has("OMBRIVANTEL_CHAT_PROBE") ? 200ms : net::forever;
}

class Sc2Loop {
public:
    Sc2Loop(Worker& worker, sc2::Sc2ChatSession chat, LiveFeedRecorder& recorder)
        : client_(worker.client), credentials_(*worker.credentials), clock_(worker.setting.clock),
          chat_(std::move(chat)), recorder_(recorder), longest_read_(longest_read(worker.setting.environment))
    {
        chat_.connection().set_waker(client_.waker());
    }

    CoreResult<> run()
    {
        while (running_) {
            auto done = step();
            if (!done && running_)
                give_words_back();
            TRY(std::move(done));
        }
        client_.report(ConnectionStage::Offline);
        return {};
    }

    void pass_on(sc2::Sc2ChatEvent event)
    {
        recorder_.on_chat_event(event);
        if (auto const* const failed = std::get_if<sc2::chat::JoinFailed>(&event); failed && failed->key)
            recorder_.conversation_joined(*failed->key);
        // The reply to a periodic request is no reason to wake the window.
        if (!std::holds_alternative<sc2::chat::NoChange>(event))
            client_.report(ClientEvent::Sc2Chat{std::move(event)});
    }

private:
    CoreResult<> step()
    {
        if (auto const command = client_.poll_command())
            return std::visit([this](auto const& wish) { return obey(wish); }, command->value);
        TRY(do_due_chores());
        return listen();
    }

    CoreResult<> do_due_chores()
    {
        auto const now = clock_.now();
        if (time_data_.take_turn(now))
            TRY(chat_.send_time_data());
        if (recorder_tick_.take_turn(now))
            tick_recorder();
        if (lobby_probe_.take_turn(now))
            TRY(chat_.send_lobby_probe());
        return {};
    }

    void tick_recorder()
    {
        if (!std::exchange(has_settled_, true))
            recorder_.settle_pending_conversations();
        std::vector<sc2::Sc2ChatEvent> snapshot;
        std::ranges::move(chat_.member_snapshot(), std::back_inserter(snapshot));
        recorder_.apply_snapshot(snapshot);
        recorder_.heartbeat();
    }

    CoreResult<> listen()
    {
        auto const next_due = std::min({time_data_.due, recorder_tick_.due, lobby_probe_.due, chat_.next_due()});
        TRY(listen_for(std::clamp<Duration>(next_due - clock_.now(), 0s, longest_read_)));
        return {};
    }

    /// Applies pending events before a line or decision of the user is sent, since an event may give the channel index
    /// or presence id to another channel or person.
    CoreResult<> catch_up(Command wish)
    {
        unsent_ = std::move(wish);
        for (int count = 0; count < longest_catching_up && TRY(listen_for(0s)); ++count) {
        }
        unsent_.reset();
        return {};
    }

    /// Returns whether an event arrived.
    CoreResult<bool> listen_for(Duration patience)
    {
        chat_.connection().set_read_timeout(patience);
        auto event = chat_.pump_inbound();
        if (!event && !event.error().is_timeout())
            return fail(event.error());
        if (event)
            pass_on(*std::move(event));
        for (auto& line : chat_.take_refused_lines())
            client_.refuse(to_command(std::move(line)));
        return event.has_value();
    }

    // Commands that end the session

    CoreResult<> obey(Command::Disconnect)
    {
        give_words_back();
        hang_up();
        return {};
    }

    CoreResult<> obey(Command::SignOut)
    {
        hang_up();
        return credentials_.remove();
    }

    CoreResult<> obey(Command::Shutdown)
    {
        hang_up();
        return fail(application_closed_error());
    }

    /// Calls `lose` for undelivered lines: refused or unconfirmed ones, and whispers to names still being looked up.
    void give_words_back()
    {
        for (auto& event : chat_.take_events())
            pass_on(std::move(event));
        for (auto& line : chat_.take_refused_lines())
            client_.lose(to_command(std::move(line)));
        auto undelivered = chat_.undelivered();
        for (auto& line : undelivered.lines)
            client_.lose(to_command(std::move(line)));
        for (auto& [peer, text, target, conversation] : undelivered.whispers)
            client_.lose(Command::Whisper{std::move(peer), std::move(text), std::move(target), conversation});
        if (unsent_)
            client_.lose(*std::move(unsent_));
    }

    static Command to_command(sc2::chat::Undelivered::Line line)
    {
        return Command::SendChat{.text = std::move(line.text), .audience = std::move(line.audience)};
    }

    void hang_up()
    {
        running_ = false;
        recorder_.end_session();
        std::move(chat_).shutdown();
    }

    // All other commands

    CoreResult<> obey(Command::InstallCredential const& wish) { return credentials_.store(wish.credential); }

    CoreResult<> obey(Command::Join const& wish) { return survive_refusal(chat_.join(wish.key)); }

    CoreResult<> obey(Command::Leave const& wish)
    {
        TRY(catch_up(wish));
        if (wish.audience.key != chat_.audience_key(wish.slot))
            return {};
        auto const left = chat_.leave(wish.slot);
        if (left)
            recorder_.conversation_left(wish.slot);
        return survive_refusal(left);
    }

    CoreResult<> obey(Command::SendChat const& wish)
    {
        TRY(catch_up(wish));
        if (!client_.reaches(wish.audience, chat_.audience_key(wish.slot), wish))
            return {};
        auto const sent = chat_.send_chat(wish.slot, unicode::trim(wish.text), wish.audience);
        TRY(survive_refusal(sent));
        if (!sent)
            client_.refuse(wish);
        return {};
    }

    CoreResult<> obey(Command::Whisper const& wish)
    {
        TRY(catch_up(wish));
        auto const sent = chat_.whisper({wish.peer, wish.text, wish.target, wish.conversation});
        TRY(survive_refusal(sent));
        if (!sent)
            client_.refuse(wish);
        return {};
    }

    CoreResult<> obey(Command::AnswerClubInvitation wish)
    {
        return survive_failure(chat_.answer_club_invitation(wish.invitation_id, wish.accept));
    }

    CoreResult<> obey(Command::AnswerPartyInvitation wish)
    {
        TRY(catch_up(wish));
        return survive_refusal(chat_.answer_invitation(wish.slot, wish.party, wish.accept));
    }

    CoreResult<> obey(Command::SearchClubs const& wish) { return survive_failure(chat_.search_clubs(wish.name)); }

    /// Ignores a second `Connect`, and the commands of other games.
    CoreResult<> obey(auto const&) { return {}; }

    /// A request that was rejected before anything was sent does not end the session.
    CoreResult<> survive_refusal(CoreResult<> const& result)
    {
        if (result || !result.error().is(CoreError::Native))
            return result;
        client_.report(ClientEvent::StatusLine{result.error().detail()});
        return {};
    }

    CoreResult<> survive_failure(CoreResult<> const& result)
    {
        if (!result)
            client_.report(ClientEvent::StatusLine{result.error().to_string()});
        return {};
    }

    ClientLine& client_;
    CredentialStore& credentials_;
    Clock const& clock_;
    sc2::Sc2ChatSession chat_;
    LiveFeedRecorder& recorder_;
    Duration const longest_read_;

    Chore time_data_{time_data_interval, clock_.now() + time_data_interval};
    Chore recorder_tick_{recorder_interval, clock_.now() + recorder_interval};
    Chore lobby_probe_{lobby_probe_interval, clock_.now()};
    /// The command that waits for `catch_up`. If the connection is lost meanwhile, `lose` is called for the command.
    std::optional<Command> unsent_;
    bool has_settled_ = false;
    bool running_ = true;
};

} // namespace

CoreResult<> run_sc2_session(Worker& worker, sc2::chat::ChatSignIn chat, LiveFeedRecorder& recorder)
{
    Sc2Loop loop(worker, std::move(chat.session), recorder);
    for (auto& event : std::exchange(chat.events, {}))
        loop.pass_on(std::move(event));
    worker.client.report(ConnectionStage::Done);
    return loop.run();
}

} // namespace session
