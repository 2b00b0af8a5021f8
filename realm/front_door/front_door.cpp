#include "realm/front_door/front_door.h"

#include "core/trace.h"
#include "realm/front_door/json_visit.h"
#include "realm/front_door/server_socket.h"
#include "realm/front_door/sign_in_site.h"
#include "system/net/tls.h"

namespace realm {
namespace {

constexpr auto handshake_timeout = 30s;

/// The `Sec-WebSocket-Protocol` header selects binary RPC or one of two versions of JSON-RPC.
CoreError receive(net::Stream& stream, VisitSetting const& setting)
{
    auto const upgrade = ServerSocket::read_upgrade(stream);
    if (!upgrade)
        return upgrade.error();
    auto const asked = http::find_header(upgrade->headers, "Sec-WebSocket-Protocol");
    if (asked == aurora_sub_protocol || asked == json_rpc_sub_protocol)
        return serve_json_visit(stream, *upgrade, *asked, setting);
    return serve_visit(stream, *upgrade, setting);
}

} // namespace

Result<std::unique_ptr<FrontDoor>> FrontDoor::open(Premises& premises, Path const& resources, HandOff hand_off)
{
    auto const notary = TRY(Notary::open(premises.folder()));
    auto const identity = TRY(premises.identity_for({host::front_door, host::sign_in}));
    auto site = TRY(premises.reopen("sign_in_site", [&](std::uint16_t port) {
        return http::serve(port, identity, [=](http::Incoming const& request) {
            return answer_at_sign_in_site(request, notary, resources);
        });
    }));
    auto const sign_in_url = fmt::format("https://{}:{}/", host::sign_in, site.port());

    std::unique_ptr<FrontDoor> door(new FrontDoor({notary, sign_in_url, std::move(hand_off)}, identity));
    door->site_ = std::move(site);
    door->rpc_ = TRY(premises.reopen("front_door", [&](std::uint16_t port) {
        return net::Server::start(port, std::bind_front(&FrontDoor::serve, door.get()));
    }));

    auto& profile = premises.profile();
    profile.set(service_field::front_door_host, host::front_door);
    profile.set(service_field::front_door_port, std::to_string(door->rpc_->port()));
    profile.set(service_field::rpc_sub_protocol, std::string(rpc_sub_protocol));
    profile.set(service_field::aurora_sub_protocol, std::string(aurora_sub_protocol));
    profile.set(service_field::json_rpc_sub_protocol, std::string(json_rpc_sub_protocol));
    profile.set(service_field::warcraft3_host, host::front_door);
    profile.set(service_field::account_domain, host::domain);
    return door;
}

void FrontDoor::follow(FrontDoorScript script)
{
    std::scoped_lock const lock(mutex_);
    setting_.script = std::move(script);
}

void FrontDoor::serve(net::TcpStream tcp)
{
    std::unique_lock lock(mutex_);
    auto const setting = setting_;
    lock.unlock();

    auto tls = net::TlsStream::accept(std::move(tcp), identity_, handshake_timeout);
    auto const end = tls ? receive(*tls, setting) : tls.error();
    trace::line_fmt("[realm] a visit to the front door ended: {}", end.to_string());
}

} // namespace realm
