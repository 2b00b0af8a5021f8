#include "realm/front_door/json_visit.h"

#include "core/bgs/account.h"
#include "core/bgs/json/envelope.h"
#include "core/bgs/json/methods.h"
#include "core/bgs/logon_messages.h"
#include "core/bgs/status.h"
#include "realm/front_door/server_socket.h"
#include "system/crypto.h"
#include "system/random.h"

#include <algorithm>

namespace realm {
namespace {

using bgs::RpcStatus;
using bgs::json::Json;
namespace method = bgs::json::method;

constexpr std::uint32_t title_id_field = 2;
constexpr std::uint32_t account_id_field = 5;

/// Returns a JSON null if the key is missing.
Json const& member(Json const& object, char const* key)
{
    static Json const none;
    return object.contains(key) ? object.at(key) : none;
}

SecretBuffer bytes_of(std::optional<std::string_view> base64)
{
    return crypto::base64_decode(base64.value_or("")).value_or(SecretBuffer());
}

SecretBuffer auth_token_in(Json const& object)
{
    auto const& token = member(object, "auth_token");
    return token.is_string() ? bytes_of(token.get_ref<std::string const&>()) : SecretBuffer();
}

std::optional<ProductKind> game_of(Json const& request)
{
    for (auto const game : all_products) {
        if (member(request, "title_id") == bgs::program_number(game))
            return game;
    }
    return std::nullopt;
}

Json attribute(std::string_view name, std::string_view kind, std::string_view text)
{
    return {{"name", name}, {"value", Json::object({{kind, text}})}};
}

class JsonVisit {
public:
    JsonVisit(ServerSocket socket, VisitSetting const& setting)
        : socket_(std::move(socket)), setting_(setting), script_(setting.script)
    {}

    CoreResult<> serve_next()
    {
        auto const text = TRY(socket_.read(net::forever));
        auto const request = TRY(bgs::json::Envelope::parse(as_text(text)));
        TRY(dispatch(request));
        return socket_.flush();
    }

private:
    enum class Needs { Nothing, Connection, Logon, Account };

    struct Procedure {
        bgs::Method method;
        Needs needs;
        CoreResult<> (JsonVisit::*serve)(Json const& body);
    };

    CoreResult<> dispatch(bgs::json::Envelope const& request)
    {
        static constexpr Procedure procedures[] = {
            {method::connect, Needs::Nothing, &JsonVisit::connect},
            {method::logon, Needs::Connection, &JsonVisit::logon},
            {method::verify_auth_token, Needs::Logon, &JsonVisit::verify_auth_token},
            {method::generate_auth_token, Needs::Account, &JsonVisit::generate_auth_token},
            {method::process_task, Needs::Account, &JsonVisit::hand_off},
        };
        request_token_ = request.token.value_or(0);
        bgs::Method const called{request.service_hash.value_or(0), request.method_id.value_or(0)};
        auto const* const procedure = std::ranges::find(procedures, called, &Procedure::method);
        if (procedure == std::end(procedures))
            return refuse(RpcStatus::InvalidMethod);
        if (called == script_.ignored)
            return {};
        if (called == script_.denied || procedure->needs > reached_)
            return refuse(RpcStatus::Denied);
        return (this->*procedure->serve)(request.body);
    }

    CoreResult<> connect(Json const&)
    {
        reached_ = Needs::Connection;
        return respond({{"ciid", ciid_}, {"connected_region", Account().region}});
    }

    CoreResult<> logon(Json const& body)
    {
        auto const game = game_of(body);
        if (!game)
            return refuse(RpcStatus::InvalidArgs);
        game_ = *game;
        reached_ = Needs::Logon;

        // Remastered stores the sign-in page's ticket and offers it as its credential.
        auto const offered = auth_token_in(member(body, "logon_options"));
        for (auto const purpose : {program_code(game_), Notary::web_ticket}) {
            auto const account = setting_.notary.holder_of(purpose, offered);
            if (account && script_.on_credential == OnCredential::RefuseByStatus)
                return refuse(RpcStatus::Denied);
            if (account)
                return conclude_sign_in(script_.on_credential == OnCredential::Welcome ? account : std::nullopt);
        }
        TRY(respond(Json::object()));
        return notify(method::on_external_challenge,
                      {{"payload_type", bgs::ChallengeExternalRequest::web_payload_type},
                       {"payload", crypto::base64_encode(as_bytes(setting_.sign_in_url))}});
    }

    CoreResult<> verify_auth_token(Json const& body)
    {
        return conclude_sign_in(setting_.notary.holder_of(Notary::web_ticket, auth_token_in(body)));
    }

    CoreResult<> conclude_sign_in(std::optional<Account> const& account)
    {
        if (!script_.result_first)
            TRY(respond(Json::object()));
        if (auto const error = account ? script_.logon_error : bad_ticket_error)
            TRY(notify(method::on_logon_complete, {{"error_code", error}}));
        else
            TRY(welcome(*account));
        return script_.result_first ? respond(Json::object()) : CoreResult<>();
    }

    CoreResult<> welcome(Account const& account)
    {
        account_ = account;
        reached_ = Needs::Account;
        auto game_accounts = Json::array();
        for (auto const game : script_.games)
            game_accounts.push_back(
                {{"id", account.id}, {"title_id", bgs::program_number(game)}, {"region", account.region}});
        Json const record{{"account_id", std::to_string(account.id)},
                          {"game_account", game_accounts},
                          {"battle_tag", account.battle_tag},
                          {"session_key", crypto::base64_encode(session_key_.view())}};
        return notify(method::on_logon_complete, {{"error_code", 0}, {"record", record}});
    }

    CoreResult<> generate_auth_token(Json const& body)
    {
        auto const game = game_of(body);
        if (!game)
            return refuse(RpcStatus::InvalidArgs);
        auto const credential = setting_.notary.issue(program_code(*game), account_);
        return respond({{"auth_token", crypto::base64_encode(as_bytes(credential))}});
    }

    CoreResult<> hand_off(Json const& body)
    {
        auto const& task = member(body, "attribute");
        auto const request = bytes_of(bgs::json::find_attribute_value(task, "protobuf"));
        if (bgs::json::find_attribute_value(task, "client_request") != bgs::json::connect_request_type ||
            proto::find_varint_field(request, title_id_field) != bgs::program_number(game_) ||
            proto::find_varint_field(request, account_id_field) != account_.id)
            return refuse(RpcStatus::InvalidArgs);

        auto const [address, ticket] = setting_.hand_off.classic(game_, {account_, session_key_.clone(), ciid_});
        SecretBuffer answer;
        proto::put_bytes(answer, 1, as_bytes(address));
        proto::put_bytes(answer, 2, ticket.view());
        return respond(
            {{"result", Json::array({attribute("client_response", "string_value", bgs::json::connect_response_type),
                                     attribute("protobuf", "blob_value", crypto::base64_encode(answer))})}});
    }

    CoreResult<> respond(Json const& body) { return send({{"is_response", true}, {"token", request_token_}}, body); }

    CoreResult<> refuse(RpcStatus status)
    {
        return send({{"is_response", true}, {"token", request_token_}, {"status", status}}, Json::object());
    }

    CoreResult<> notify(bgs::Method method, Json const& body)
    {
        return send({{"method_id", method.method_id}, {"service_hash", method.service_hash}, {"token", next_token_++}},
                    body);
    }

    CoreResult<> send(Json const& header, Json const& body)
    {
        return socket_.queue(
            as_bytes(Json::array({header, body}).dump(-1, ' ', false, Json::error_handler_t::replace)));
    }

    ServerSocket socket_;
    VisitSetting const& setting_;
    FrontDoorScript const& script_;
    std::string const ciid_ = to_hex(secure_random().bytes<16>());
    SecretBytes const session_key_ = *SecretBytes::copy_of(secure_random().bytes<64>());
    Needs reached_ = Needs::Nothing;
    ProductKind game_ = ProductKind::Remastered;
    Account account_;
    std::uint64_t request_token_ = 0;
    std::uint64_t next_token_ = 0;
};

} // namespace

CoreError serve_json_visit(net::Stream& stream, http::Incoming const& upgrade, std::string_view sub_protocol,
                           VisitSetting const& setting)
{
    auto socket = ServerSocket::accept(stream, upgrade, sub_protocol, setting.script, ServerSocket::Opcode::Text);
    if (!socket)
        return socket.error();
    JsonVisit visit(*std::move(socket), setting);
    while (true)
        if (auto const served = visit.serve_next(); !served)
            return served.error();
}

} // namespace realm
