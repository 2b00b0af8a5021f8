/*
 * Runs the client with real network threads, yet lets the test decide when anything passes between
 * window and thread. Commands go from the window through a HeldLine to the thread; events gather
 * in waiting_ until pass_events tells the window. To learn that thread and service have finished,
 * ring() sends a numbered bell and collects what arrives before its answer. settle() repeats both
 * directions until a round brings no events. The realm's handlers answer bells, count the other
 * requests, and can refuse a line or run a deed first.
 */
#include "app/testing/paced_client.h"

#include "core/games/wc3/game.h"
#include "realm/sc2/directory.h"
#include "realm/testing/web_user.h"
#include "realm/wc3/messages.h"

#include <fmt/core.h>

namespace app {
namespace {

using enum ProductKind;
using session::ClientEvent;
using session::SessionCommand;

/// A whisper to this account, a command or a search that begins so is a bell: the service answers it, and does no more.
constexpr std::string_view bell = "/bell ";
// The realm swallows every whisper to this account, so no user of a test may have it.
constexpr std::uint64_t bell_account = 999;

std::string bell_text(std::uint32_t number)
{
    return fmt::format("{}{}", bell, number);
}

std::uint32_t bell_number(std::string_view text)
{
    // The text must begin with the bell and go on with digits, or stoul throws: "/bell 7" gives 7.
    return static_cast<std::uint32_t>(std::stoul(std::string(text.substr(bell.size()))));
}

// Each game gets a command whose answer carries the number back: a member count with it as the
// conference, or a message with the same text.
SessionCommand bell_for_service(ProductKind game, std::uint32_t number)
{
    switch (game) {
    case StarCraft2: return SessionCommand::SearchClubs{bell_text(number)};
    case Remastered: return SessionCommand::ScrSetStatus{.status = bell_text(number)};
    case Warcraft3:
        return SessionCommand::Whisper{.text = bell_text(number), .target = {WhisperTarget::Wc3Account{bell_account}}};
    }
    panic("there is no such game");
}

/// What a thread without a session gives back.
SessionCommand bell_for_thread(std::uint32_t number)
{
    return SessionCommand::SendChat{.text = bell_text(number)};
}

// The number must match as well as the kind, so a late answer to bell 6 doesn't pass for that to
// bell 7. A refused line is what a thread without a session answers.
bool is_answer(ClientEvent const& event, std::uint32_t number)
{
    if (auto const* const refused = event.get_if<ClientEvent::LineRefused>())
        return refused->text == bell_text(number);
    if (auto const* const chat = event.get_if<ClientEvent::ScrChat>())
        return chat->message.text == bell_text(number);
    if (auto const* const chat = event.get_if<ClientEvent::Wc3Chat>()) {
        auto const* const whisper = std::get_if<wc3::Wc3Activity::Whisper>(&chat->activity.what);
        return whisper && whisper->text == bell_text(number);
    }
    auto const* const chat = event.get_if<ClientEvent::Sc2Chat>();
    auto const* const counts = chat ? std::get_if<sc2::chat::ConferenceMemberCounts>(&chat->event) : nullptr;
    return counts && counts->entries == std::vector{sc2::ConferenceMemberCount{.conference_id = number}};
}

bool has_words(SessionCommand const& command)
{
    return command.is<SessionCommand::SendChat>() || command.is<SessionCommand::ScrSetStatus>() ||
           command.is<SessionCommand::Whisper>();
}

bool refuse(realm::ClassicLink& link, classic::ClassicFrame const& request)
{
    // An empty body with status 1. The answer true tells the realm that the request has been dealt
    // with.
    link.reply(request.header, {}, 1);
    return true;
}

Environment::Variables on_realm(realm::Realm const& realm)
{
    return {{"OMBRIVANTEL_SERVICE_PROFILE", realm.profile_file()}};
}

} // namespace

// The leading product is always among the games, and named once if it is the one under test. The
// realm is the first base, since the client's environment is made from its profile.
PacedClient::PacedClient(ProductKind product)
    : QuietRealm(product == leading_product ? Games{product} : Games{leading_product, product}),
      TestClient(on_realm(*realm)), product_(product)
{
    // Before start(), so that the threads' first requests already meet the handlers.
    answer_bells();
    start();
    auto const pass_all = [this] {
        // Until the game is connected, everything on every line passes at once. start() must have
        // laid all of them by then.
        for (auto& line : lines_) {
            while (auto command = line.next_command())
                line.give(*std::move(command));
            while (auto event = line.next_event())
                line.tell(*std::move(event));
        }
        return line().connected();
    };
    if (!desktop().wait_until(pass_all, ControllerPump::tick_spacing))
        throw std::runtime_error("the client doesn't get connected");
    settle();
}

PacedClient::~PacedClient()
{
    // The lines hold the threads' real ends, so a window that closes its own doesn't reach them.
    // They have to let go before stop().
    for (auto& line : lines_)
        line.hang_up();
    stop();
}

// The realm's end

void PacedClient::answer_bells()
{
    realm->world().intercept([this](realm::Visitor& visitor, realm::ChatRequest const& request) {
        using enum realm::ChatWorld::Handling;
        auto const* const search = std::get_if<realm::request::SearchClubs>(&request);
        // Bells are answered ahead of on_request and so aren't counted. Otherwise each ring would
        // look like news, and settle_thread() would never end.
        if (search && search->name.starts_with(bell)) {
            visitor.tell(sc2::ConferenceMemberCounts{{{.conference_id = bell_number(search->name)}}});
            return Swallowed;
        }
        // Reported before the realm handles the request, while the channel's index still leads to
        // its room.
        if (auto const* const leave = std::get_if<realm::request::Leave>(&request))
            on_decision(Decision::Leave, visitor.room_at(leave->channel_index));
        if (auto const* const answer = std::get_if<realm::request::AnswerPartyInvitation>(&request))
            on_decision(answer->accept ? Decision::Accept : Decision::Decline, visitor.room_at(answer->channel_index));
        bool const is_line = std::holds_alternative<realm::request::Say>(request);
        if (!on_request(is_line || std::holds_alternative<realm::request::Whisper>(request)))
            return AsUsual;
        auto const route = is_line ? sc2::request_route::chat_message : sc2::request_route::chat_whisper;
        visitor.tell(sc2::CommandResponse{route.command, realm::error_code::not_exists});
        return Swallowed;
    });

    realm->scr_world().intercept([this](realm::ClassicLink& link, classic::ClassicFrame const& request) {
        namespace method = scr::method;
        auto const called = request.header.method;
        auto const line = proto::decode<scr::message::Line>(request.body);
        if (called == method::send_command && line && line->text.starts_with(bell)) {
            link.notify(method::message_received,
                        proto::encode(scr::message::MessageReceived{
                            .kind = static_cast<std::uint64_t>(scr::ScrChatKind::Information), .text = line->text}));
            link.reply(request.header, {});
            return true;
        }
        bool const has_words = called == method::send_command || called == method::send_message ||
                               called == method::send_whisper || called == classic::method::send_whisper;
        // on_request stands first because it has to count each request, with words or without.
        return on_request(has_words) && refuse(link, request);
    });

    realm->wc3_world().intercept([this](realm::ClassicLink& link, classic::ClassicFrame const& request) {
        namespace method = classic::method;
        auto const called = request.header.method;
        // Field 1 holds the account and field 2 the text, which comes back in the echo for
        // is_answer to compare.
        if (called == method::send_whisper && proto::find_varint_field(request.body, 1) == bell_account) {
            auto const text = as_text(proto::find_bytes_field(request.body, 2).value_or(ByteView()));
            link.notify(method::whisper_echo_received,
                        realm::wc3_message::whisper({.account_id = bell_account, .battle_tag = "Bell#1"}, text));
            link.reply(request.header, {});
            return true;
        }
        if (called == wc3::method::leave_channel)
            on_decision(Decision::Leave, realm->wc3_world().stage()->channel_with_id(
                                             as_text(proto::find_bytes_field(request.body, 1).value_or(ByteView()))));
        return on_request(called == method::send_whisper || called == method::send_message) && refuse(link, request);
    });
}

bool PacedClient::on_request(bool has_words)
{
    ++requests_;
    std::function<void()> deed;
    // The deed is swapped out under the lock, so it happens once, but runs after the lock is
    // released: it may then call upon_next_words itself. The refusal is looked up last, so a deed
    // that asks for one hits this very line.
    if (std::scoped_lock const lock(deed_mutex_); has_words)
        deed.swap(deed_);
    if (deed)
        deed();
    return has_words && refuses_words_.exchange(false);
}

void PacedClient::upon_next_words(std::function<void()> deed)
{
    std::scoped_lock const lock(deed_mutex_);
    deed_ = std::move(deed);
}

bool PacedClient::lies_in_wait()
{
    std::scoped_lock const lock(deed_mutex_);
    return deed_ || refuses_words_;
}

// The client's end

session::WorkerHandle PacedClient::start_session(ProductKind product, Recorders recorders)
{
    // The threads live by this clock, which moves when the test advances it and not by itself.
    session::WorkerSetting const setting{.environment = environment(), .clock = network_clock_};
    return lines_[index_of(product)].lay_to(session::start_network_thread(product, std::move(recorders), setting));
}

SignInWindow PacedClient::open_sign_in_window(session::WebSignInRequest request)
{
    (void)std::move(request.reply).send(realm::sign_in_on_the_web(request.start_url, user_name, realm->profile()));
    return {};
}

// The way between

void PacedClient::pass_commands()
{
    while (auto command = line().next_command()) {
        // Two lines and then a departure go like this: both lines at once, settle, the departure,
        // settle.
        bool const hurries = has_words(*command);
        if (!hurries)
            settle_thread();
        line().give(*std::move(command));
        if (!hurries)
            settle_thread();
    }
    settle_thread();
}

bool PacedClient::pass_events()
{
    // Asked before the queue is emptied. The window gets its tick even if nothing waited, so its
    // own timers go on.
    bool const any = !waiting_.empty();
    for (auto& event : std::exchange(waiting_, {}))
        line().tell(std::move(event));
    window().advance(ControllerPump::tick_spacing);
    on_news_shown();
    return any;
}

void PacedClient::settle_thread()
{
    // The window may have to sign in.
    for (; line().connecting(); pass_events())
        waiting_.push_back(line().await_event());
    auto const said = [this] { return std::pair(requests_.load(), waiting_.size()); };
    // Rings at least once, and again as long as a ring brings something: from 4 requests and 0
    // events to 4 and 1 calls for another, and 4 and 1 twice ends it.
    for (auto before = said(); ring(), before != said();)
        before = said();
}

void PacedClient::settle()
{
    // The window may answer an event with new commands, so another round follows whenever events
    // were passed.
    do
        pass_commands();
    while (pass_events());
}

void PacedClient::pass_time(Duration time)
{
    network_clock_.advance(time);
    window().advance(time);
}

void PacedClient::ring()
{
    // Each ring costs the threads 100 ms of their time, so that rosters held back for the pause
    // are reported too.
    network_clock_.advance(session_pause);
    ++bells_rung_;
    bool const in_session = line().connected();
    line().give(in_session ? bell_for_service(product_, bells_rung_) : bell_for_thread(bells_rung_));
    for (auto event = line().await_event(); !is_answer(event, bells_rung_); event = line().await_event()) {
        waiting_.push_back(std::move(event));
        // The session ended while the bell was under way, so its answer may never come, and
        // await_event would throw in the end. A new bell goes to the thread itself; the events
        // heard so far stay in waiting_.
        if (in_session && !line().connected())
            return ring();
    }
}

} // namespace app
