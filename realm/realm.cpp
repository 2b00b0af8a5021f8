/*
 * Starts the servers of a realm and connects them. The front door hands a signed-in account over
 * to the native or the classic server with a key or ticket from `admissions_`, and the receiving
 * side is given the same `admissions_` when the client arrives there. Each server takes its port
 * from `premises_`, which is published once all of them run.
 */
#include "realm/realm.h"

#include "core/games/wc3/game.h"
#include "core/trace.h"
#include "system/folders.h"

namespace realm {

Result<std::unique_ptr<Realm>> Realm::start(Path const& folder, Residents residents)
{
    auto premises = TRY(Premises::open(folder));
    auto gate = TRY(NativeGate::open(premises.folder()));
    // The realm is on the heap before any server starts, because the servers' callbacks keep its
    // address. The constructor is private, so `std::make_unique` can't call it.
    std::unique_ptr<Realm> realm(new Realm(std::move(premises), std::move(gate), residents));
    TRY(realm->open_servers());
    return realm;
}

Realm::Realm(Premises premises, NativeGate gate, Residents residents)
    : premises_(std::move(premises)), gate_(std::move(gate)), world_(residents), scr_world_(residents),
      wc3_world_(residents)
{}

// Leaves the live service, the depot and the releases server alone. It needs the servers that
// `open_servers` creates, which `start` guarantees for each realm it returns.
void Realm::cut_connections()
{
    front_door_->cut_connections();
    native_->cut_connections();
    classic_edge_->cut_connections();
}

Result<> Realm::open_servers()
{
    live_ = TRY(LiveService::open(premises_));

    auto const depot_identity = TRY(premises_.identity_for(Depot::host_names()));
    depot_ = TRY(premises_.reopen("depot", [&](std::uint16_t port) {
        return http::serve(port, depot_identity, std::bind_front(&Depot::answer, &world_.depot()));
    }));
    Depot::describe(premises_.profile(), depot_->port());

    native_ = TRY(premises_.reopen("native", [this](std::uint16_t port) {
        return net::Server::start(port, std::bind_front(&Realm::serve_native, this));
    }));
    gate_.describe(premises_.profile());

    releases_ = TRY(serve_releases(premises_));
    classic_edge_ = TRY(ClassicEdge::open(premises_, classic_services()));

    HandOff const hand_off{std::bind_front(&Realm::hand_off_to_native, this),
                           std::bind_front(&Realm::hand_off_to_classic, this)};
    // Opened after the native server and the classic edge, because the hand-offs read the port of
    // one and the address of the other.
    front_door_ = TRY(FrontDoor::open(premises_, folders::resources(), hand_off));

    // Comes last, so that the files hold the ports and profile entries of every server above. An
    // earlier failure leaves them unwritten.
    return premises_.publish();
}

void Realm::serve_native(net::TcpStream tcp)
{
    // `guest` stays in scope in the else branch, where it holds the error. A failed sign-in is
    // only traced, and the server carries on.
    if (auto const guest = gate_.admit(std::move(tcp), admissions_))
        world_.serve(guest->account, *guest->link);
    else
        trace::line_fmt("[realm] a native sign-in failed: {}", guest.error().to_string());
}

std::vector<ClassicService> Realm::classic_services()
{
    return {
        {scr::game, [this](ClassicLink& link) { scr_world_.serve(link, admissions_); }},
        {wc3::game, [this](ClassicLink& link) { wc3_world_.serve(link, admissions_); }},
    };
}

HandOff::ToClassic Realm::hand_off_to_classic(ProductKind game, ClassicAdmission admission)
{
    return {classic_edge_->address(), admissions_.issue_ticket(game, std::move(admission))};
}

// The session key is issued here for the account, and `gate_` gets the same `admissions_` when the
// client connects to the native address.
bgs::NativeHandoff Realm::hand_off_to_native(Account const& account)
{
    return {
        .address = net::Address::loopback(native_->port()).to_string(),
        .session_key = admissions_.issue(account),
        .game_account_name = account.game_account_name,
        .account_mail = account.mail,
        .logon_response = SecretBytes::copy_of(gate_.logon_response(account)).value(),
        .account_region = account.region,
    };
}

} // namespace realm
