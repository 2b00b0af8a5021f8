#include "core/session/wc3_loop.h"

#include "core/games/wc3/offline_cookie.h"
#include "core/session/chore.h"
#include "core/session/wc3_emitters.h"

#include <fmt/core.h>

namespace session {
namespace {

using Command = SessionCommand;

constexpr auto heartbeat_interval = 15s;

class Wc3Loop {
public:
    Wc3Loop(Worker& worker, wc3::Wc3ClassicSession chat, LiveFeedRecorder& recorder)
        : worker_(worker), client_(worker.client), clock_(worker.setting.clock), chat_(std::move(chat)),
          recorder_(recorder)
    {}

    CoreResult<> run()
    {
        tell_news();
        client_.report(ConnectionStage::Done);
        auto const ended = serve();
        chat_.close();
        recorder_.end_session();
        if (ended && reports_offline_)
            client_.report(ConnectionStage::Offline);
        return ended;
    }

private:
    CoreResult<> serve()
    {
        while (running_) {
            auto const command = client_.poll_command();
            auto done = command ? std::visit([this](auto& wish) { return obey(wish); }, command->value) : rest();
            tell_news();
            TRY(std::move(done));
        }
        return {};
    }

    CoreResult<> rest()
    {
        if (heartbeat_.take_turn(clock_.now()))
            recorder_.heartbeat();
        auto const roster_due = emitters_.roster_pause.due(chat_.state().channels.roster_revision());
        auto pumped = chat_.pump(std::min(heartbeat_.due, roster_due), client_.waker());
        if (pumped || !pumped.error().is_timeout())
            return pumped;
        emitters_.roster_pause.end();
        return {};
    }

    void tell_news()
    {
        emitters_.emit_wc3_chat_activity(chat_.take_pending_events());
        emitters_.emit_wc3_channel_members(chat_.state().channels, clock_.now());
        emitters_.emit_wc3_friends_snapshot(chat_.state().friends);
        emitters_.emit_wc3_clan_snapshot(chat_.state().clan);
        complain_if_failed(keep_cookie(worker_, chat_));
    }

    // Commands that end the session

    CoreResult<> obey(Command::Disconnect)
    {
        running_ = false;
        return {};
    }

    CoreResult<> obey(Command::SignOut)
    {
        running_ = false;
        auto const credential_removed = worker_.credentials->remove();
        auto const cookie_removed = wc3::OfflineCookieStore(worker_.setting.environment).remove();
        return credential_removed ? cookie_removed : credential_removed;
    }

    CoreResult<> obey(Command::Shutdown)
    {
        running_ = reports_offline_ = false;
        return {};
    }

    // All other commands. A lost connection ends the session at once if the command was a user's line, otherwise at the
    // next read.

    CoreResult<> obey(Command::InstallCredential const& wish) { return worker_.credentials->store(wish.credential); }

    CoreResult<> obey(Command::Wc3Join const& wish)
    {
        return client_.settle(wish, chat_.join_public_channel_named(wish.channel));
    }

    CoreResult<> obey(Command::Leave wish)
    {
        if (wish.audience.key != audience_key(wish.slot))
            return {};
        auto const left = chat_.leave_channel(wish.slot);
        // After a refused leave, the client opens the channel's tab again. The error must come later, to appear in it.
        tell_news();
        return survive(left);
    }

    CoreResult<> obey(Command::SendChat const& wish)
    {
        if (!client_.reaches(wish.audience, audience_key(wish.slot), wish))
            return {};
        return client_.settle(wish, chat_.send_chat(wish.slot, wish.text));
    }

    std::string audience_key(std::uint8_t slot) const
    {
        auto const* const channel = chat_.state().channels.in_slot(slot);
        return channel ? channel->roster.name : "";
    }

    CoreResult<> obey(Command::Whisper const& wish) { return client_.settle(wish, whisper(wish)); }

    CoreResult<> whisper(Command::Whisper const& wish)
    {
        auto const* const account = wish.target.get_if<WhisperTarget::Wc3Account>();
        if (!account)
            return fail("WC3 whisper target has no AuroraFriends account identity");
        auto sent = chat_.send_whisper(account->id, wish.text);
        if (!sent && sent.error().is(CoreError::Server))
            return fail(fmt::format("Could not whisper {}: Battle.net did not deliver it.", wish.peer));
        return sent;
    }

    /// Ignores a second `Connect`, and the commands of other games.
    CoreResult<> obey(auto const&) { return {}; }

    CoreResult<> survive(CoreResult<> const& result)
    {
        complain_if_failed(result);
        return {};
    }

    void complain_if_failed(CoreResult<> const& result)
    {
        if (!result)
            client_.report(ClientEvent::StatusLine{result.error().to_string()});
    }

    Worker& worker_;
    ClientLine& client_;
    Clock const& clock_;
    wc3::Wc3ClassicSession chat_;
    LiveFeedRecorder& recorder_;

    Wc3Emitters emitters_{client_, recorder_};
    Chore heartbeat_{heartbeat_interval, clock_.now() + heartbeat_interval};
    bool running_ = true;
    bool reports_offline_ = true;
};

} // namespace

CoreResult<> keep_cookie(Worker& worker, wc3::Wc3ClassicSession& chat)
{
    auto const cookie = chat.take_pending_cookie();
    if (!cookie)
        return {};
    wc3::OfflineCookieStore const cookies(worker.setting.environment);
    return worker.credentials->keep([&] { return cookies.replace(cookie->view()); });
}

CoreResult<> run_wc3_session(Worker& worker, wc3::Wc3ClassicSession chat, LiveFeedRecorder& recorder)
{
    return Wc3Loop(worker, std::move(chat), recorder).run();
}

} // namespace session
