#include "core/inspect/testing/captured_session.h"

#include "core/capture/capture_store.h"
#include "core/session/credential_cache.h"
#include "core/session/testing/realm_test_bed.h"
#include "realm/sc2/directory.h"

namespace inspect {
namespace {

using Command = session::SessionCommand;
namespace chat = sc2::chat;

void say(session::TestClient& client, std::uint8_t slot, std::string const& text)
{
    client.say(text, slot);
    client.await<chat::Message>([&](auto const& message) { return message.body == text; });
}

void talk(session::TestClient& client, realm::ChatWorld& world)
{
    client.send(Command::Join{sc2::ConversationKey::Private{"den"}});
    auto const den = client.await<chat::ChannelJoined>().channel_slot;

    auto const stage = [&] { return world.stage(); };
    auto& kestrel = stage()->named("Kestrel");
    auto& mira = stage()->named("Mira");
    stage()->whisper(kestrel, mira, "Over here");
    client.await<chat::Whisper>();
    client.send(Command::Whisper{"Kestrel", "Coming", {WhisperTarget::Name{"Kestrel"}}});
    client.await<chat::Whisper>([](auto const& whisper) { return whisper.body == "Coming"; });

    // A line is refused until the channel's members are listed. The whispers above arrived after the list.
    say(client, den, "Anybody here? ✦");
    client.leave(den);

    stage()->invite_to_party(kestrel, mira);
    auto const invitation = client.await<chat::PartyInvitation>();
    client.send(Command::AnswerPartyInvitation{true, invitation.channel_index, invitation.party});
    client.await<chat::ChannelJoined>();

    stage()->invite_to_club(mira, realm::club_id::war_council);
    client.send(Command::AnswerClubInvitation{client.await<chat::ClubInvitation>().club_id, true});
    client.send(Command::SearchClubs{"war"});
    client.await<chat::ClubSearchResults>();
}

} // namespace

CapturedSession capture_a_session()
{
    session::RealmTestBed const bed;
    capture_store().clear();
    {
        session::TestClient client(bed.setup());
        if (auto const story = client.connect(); !story.ends_with("Done"))
            throw std::runtime_error(story);
        auto const general = client.last_joined_slot.value();
        talk(client, bed.realm->world());
        say(client, general, "That is all.");
    }
    auto const credential = must(session::CredentialCache({bed.user_file("web-credentials-S2.bin")}).load());
    return {capture_store().records_since(), std::string(as_text(credential.value().view()))};
}

} // namespace inspect
