/*
 * Connects a real chat session to the simulated world through two local servers, one for the chat
 * protocol and one for the depot's HTTPS downloads. Each chat request is recorded and offered to
 * the test's scripts before the world handles it. Events from the sign-in and from later pumping
 * take the same path: `NoChange` is dropped, the rest is stored in `events` and returned as text.
 * The constructor starts both servers, so tests can call `sign_in` right away, but the pumping
 * helpers need a successful sign-in first.
 */
#include "core/games/sc2/chat/testing/chat_fixture.h"

#include "core/games/sc2/chat/testing/event_text.h"
#include "core/games/sc2/native/stream.h"
#include "system/files.h"
#include "system/folders.h"

namespace sc2::chat {
namespace {

// Longer than the 60 seconds allowed for a sign-in, so that the sign-in's own limit is reached
// first.
constexpr auto patience = 120s;

} // namespace

ChatFixture::ChatFixture(realm::Residents residents) : world(residents)
{
    world.intercept([this](realm::Visitor&, realm::ChatRequest const& request) {
        // Recorded before the scripts run, so `requests` also returns the swallowed ones.
        requests_.push_back(request);
        // Scripts run in the order of registration until one swallows the request.
        for (auto const& script : scripts_) {
            if (script(request) == Handling::Swallowed)
                return Handling::Swallowed;
        }
        return Handling::AsUsual;
    });
    start_depot();
    // Port 0 lets the system choose a free port, which `sign_in` reads back. The server is the
    // last member and so is destroyed before the world and the scripts that its callback uses.
    chat_server_ = must(net::Server::start(0, [this](net::TcpStream stream) {
        realm::NativeLink link(std::make_unique<net::TcpStream>(std::move(stream)));
        world.serve(realm::account_named("Mira"), link);
    }));
}

void ChatFixture::start_depot()
{
    auto const authority = net::make_authority("Chat tests");
    must(files::replace(folder_ / "roots.pem", as_bytes(authority.certificate_pem)));
    profile.set(service_field::trusted_roots, folder_ / "roots.pem");

    // The certificate is issued for the depot's host names by the authority whose root was just
    // put into the profile, so the client's TLS checks can succeed.
    auto const identity = must(net::issue_identity(authority, realm::Depot::host_names()));
    depot_server_ = must(http::serve(0, identity, [this](http::Incoming const& request) {
        // Held while the script and the depot run, so a test can't change the world in the middle
        // of an answer.
        auto const held = stage();
        auto const scripted = before_depot ? before_depot(request) : std::nullopt;
        return scripted ? *scripted : world.depot().answer(request);
    }));
    realm::Depot::describe(profile, depot_server_->port());
}

CoreResult<Texts> ChatFixture::sign_in(ConversationKey first)
{
    // A failed connection is a broken test setup and goes through `must`, whereas a failed sign-in
    // is returned for the test to examine.
    auto stream = must(net::TcpStream::connect(net::Address::loopback(chat_server_->port()), patience));
    NativeClient client(NativeProtocol::builtin(), std::make_unique<net::TcpStream>(std::move(stream)), patience);
    Surroundings const surroundings{clock, random_, Environment(switches), profile, folders::resources()};
    auto signed_in = TRY(join_public_channel(std::move(client), std::move(first), surroundings));

    // Reached only on success, so a failed sign-in leaves the earlier session in place.
    session.emplace(std::move(signed_in.session));
    Texts texts;
    for (auto& event : signed_in.events)
        keep(std::move(event), texts);
    return texts;
}

void ChatFixture::settle_in(ConversationKey first)
{
    must(sign_in(std::move(first)));
    settle();
}

/// The simulated service answers in order, so the receipt for a ping comes after everything that was due before. The
/// pump may send a request of its own after that ping, so two rounds without events are needed.
Texts ChatFixture::settle()
{
    Texts texts;
    for (int silent_rounds = 0; silent_rounds < 2;) {
        must(session->send_time_data());
        // A round with events resets the count. Rounds with events, silent, events, silent, silent
        // therefore end after the fifth.
        silent_rounds = pump_until_receipt(texts) ? 0 : silent_rounds + 1;
    }
    return texts;
}

/// Returns whether any event came before the receipt.
bool ChatFixture::pump_until_receipt(Texts& texts)
{
    Sc2ChatEvent const receipt = NoChange{{std::nullopt, request_route::ping.command}};
    for (bool anything = false;; anything = true) {
        auto event = must(session->pump_inbound());
        if (event == receipt)
            return anything;
        // A `NoChange` other than the receipt adds no text but still counts as an event, so
        // `settle` goes on.
        keep(std::move(event), texts);
    }
}

CoreResult<> ChatFixture::answer_invitation(std::uint8_t channel_index, bool accept)
{
    std::uint64_t party = 0;
    for (auto const& event : events) {
        // The last invitation on the index wins, and those on other indexes leave `party` alone.
        // Without a match, 0 is sent.
        if (auto const* const invitation = std::get_if<PartyInvitation>(&event))
            party = invitation->channel_index == channel_index ? invitation->party : party;
    }
    return session->answer_invitation(channel_index, party, accept);
}

CoreError ChatFixture::end_of_session()
{
    for (;;) {
        if (auto event = session->pump_inbound(); !event)
            return event.error();
    }
}

std::optional<realm::Room::Member> ChatFixture::mira_in(realm::Room const& room)
{
    // Keeps the world locked until the member has been copied.
    auto const held = stage();
    auto const member = room.members.find(mira().id);
    return member == room.members.end() ? std::nullopt : std::optional(member->second);
}

void ChatFixture::tell(NativeRecord record)
{
    stage()->visitor_of(mira())->tell(std::move(record));
}

void ChatFixture::keep(Sc2ChatEvent event, Texts& texts)
{
    if (std::holds_alternative<NoChange>(event))
        return;
    texts.push_back(event_text(event));
    events.push_back(std::move(event));
}

} // namespace sc2::chat
