#include "realm/front_door/visit.h"

#include "core/bgs/account.h"
#include "core/bgs/attributes.h"
#include "core/bgs/logon_messages.h"
#include "core/bgs/status.h"
#include "realm/front_door/server_socket.h"
#include "system/random.h"

#include <algorithm>

namespace realm {
namespace {

using namespace bgs;

constexpr std::uint64_t account_entity = 1;
constexpr std::uint64_t game_account_entity = 2;

AccountState state_of(Account const& account, std::vector<ProductKind> const& games)
{
    AccountState state{.account_level_info = AccountLevelInfo{.battle_tag = account.battle_tag}};
    auto& accounts = state.game_accounts.emplace_back(GameAccountList{.region = account.region});
    for (auto const game : games) {
        state.game_level_info.push_back({.name = std::string(display_name(game)), .program = program_number(game)});
        accounts.handle.push_back({account.id, program_number(game), account.region});
    }
    return state;
}

ClientResponse response_of(NativeHandoff const& handoff)
{
    return {{
        {"address", {.string_value = handoff.address}},
        {"session_key", {.blob_value = secret_copy(handoff.session_key.view())}},
        {"account_region", {.uint_value = handoff.account_region}},
        {"game_account_name", {.string_value = handoff.game_account_name}},
        {"account_mail", {.string_value = handoff.account_mail}},
        {"logon_response", {.blob_value = secret_copy(handoff.logon_response.view())}},
    }};
}

class Visit {
public:
    Visit(ServerSocket socket, VisitSetting const& setting)
        : socket_(std::move(socket)), setting_(setting), script_(setting.script)
    {}

    CoreResult<> serve_next()
    {
        auto const received = socket_.read(connected_ ? script_.echo_interval : net::forever);
        if (!received && received.error().is_timeout()) {
            TRY(notify(method::echo, EchoRequest{.payload = to_bytes("still there?")}));
        } else {
            auto const message = TRY(received.and_then(split_message));
            if (!message.header.answers_a_request())
                TRY(dispatch(message));
        }
        return socket_.flush();
    }

private:
    enum class Needs { Nothing, Connection, Account };

    struct Procedure {
        Method method;
        Needs needs;
        CoreResult<> (Visit::*serve)(ByteView body);
    };

    CoreResult<> dispatch(BgsMessage const& request)
    {
        static constexpr Procedure procedures[] = {
            {method::connect, Needs::Nothing, &Visit::connect},
            {method::logon, Needs::Connection, &Visit::logon},
            {method::verify_web_credentials, Needs::Connection, &Visit::verify_web_credentials},
            {method::generate_web_credentials, Needs::Account, &Visit::generate_web_credentials},
            {method::get_account_state, Needs::Account, &Visit::get_account_state},
            {method::process_client_request, Needs::Account, &Visit::hand_off},
        };
        request_token_ = request.header.token;
        auto const* const procedure =
            std::ranges::find(procedures, request.header.method().value_or(Method{}), &Procedure::method);
        if (procedure == std::end(procedures))
            return refuse(RpcStatus::InvalidMethod);
        if (procedure->method == script_.ignored)
            return {};
        if (procedure->method == script_.denied || (procedure->needs != Needs::Nothing && !connected_))
            return refuse(RpcStatus::Denied);
        if (procedure->needs == Needs::Account && !account_)
            return refuse(RpcStatus::NoAuth);
        return (this->*procedure->serve)(request.body);
    }

    CoreResult<> connect(ByteView)
    {
        connected_ = true;
        return respond(proto::encode(ConnectResponse{.use_bindless_rpc = true}));
    }

    CoreResult<> logon(ByteView body)
    {
        auto const request = TRY(proto::decode<LogonRequest>(body));
        if (request.program && request.cached_web_credentials) {
            auto const account = setting_.notary.holder_of(*request.program, *request.cached_web_credentials);
            if (account && script_.on_credential == OnCredential::RefuseByStatus)
                return refuse(RpcStatus::Denied);
            if (account)
                return conclude_sign_in(script_.on_credential == OnCredential::Welcome ? account : std::nullopt);
        }

        TRY(respond({}));
        return notify(method::on_external_challenge,
                      ChallengeExternalRequest{.payload_type = std::string(ChallengeExternalRequest::web_payload_type),
                                               .payload = to_bytes(setting_.sign_in_url)});
    }

    CoreResult<> verify_web_credentials(ByteView body)
    {
        auto const request = TRY(proto::decode<VerifyWebCredentialsRequest>(body));
        return conclude_sign_in(
            setting_.notary.holder_of(Notary::web_ticket, request.web_credentials.value_or(SecretBuffer())));
    }

    CoreResult<> conclude_sign_in(std::optional<Account> account)
    {
        if (!script_.result_first)
            TRY(respond({}));
        TRY(notify(method::on_logon_update, LogonUpdateRequest{}));
        if (auto const error = account ? script_.logon_error : bad_ticket_error)
            TRY(notify(method::on_logon_complete, LogonResult{.error_code = error}));
        else
            TRY(welcome(*account));
        return script_.result_first ? respond({}) : CoreResult<>();
    }

    CoreResult<> welcome(Account const& account)
    {
        account_ = account;
        EntityId const game_account{game_account_entity, account.id};
        TRY(notify(method::on_game_account_selected, GameAccountSelectedRequest{.game_account_id = game_account}));
        LogonResult const result{
            .account_id = EntityId{account_entity, account.id},
            .game_account_id = {game_account},
            .email = account.mail,
            .available_region = {account.region},
            .connected_region = account.region,
            .battle_tag = account.battle_tag,
            .session_key = session_key_,
        };
        return notify(method::on_logon_complete, result);
    }

    CoreResult<> generate_web_credentials(ByteView body)
    {
        auto const request = TRY(proto::decode<GenerateWebCredentialsRequest>(body));
        auto const game = std::ranges::find(all_products, request.program, program_number);
        if (game == all_products.end())
            return refuse(RpcStatus::InvalidArgs);
        auto const credential = setting_.notary.issue(program_code(*game), *account_);
        return respond(proto::encode(GenerateWebCredentialsResponse{secret_copy(as_bytes(credential))}));
    }

    CoreResult<> get_account_state(ByteView)
    {
        return respond(proto::encode(GetAccountStateResponse{.state = state_of(*account_, script_.games)}));
    }

    CoreResult<> hand_off(ByteView body)
    {
        auto const request = TRY(proto::decode<ClientRequest>(body));
        auto const key = std::ranges::find(request.attribute, "session_key", &Attribute::name);
        if (key == request.attribute.end() || key->value.blob_value != session_key_)
            return refuse(RpcStatus::Denied);
        return respond(proto::encode(response_of(setting_.hand_off.native(*account_))));
    }

    CoreResult<> respond(ByteView body) { return send(Header::response(request_token_), body); }

    CoreResult<> refuse(RpcStatus status)
    {
        auto header = Header::response(request_token_);
        header.status = static_cast<std::uint32_t>(status);
        return send(header, {});
    }

    CoreResult<> notify(Method method, proto::Message auto const& message)
    {
        return send(Header::request(method, next_token_++), proto::encode(message));
    }

    CoreResult<> send(Header header, ByteView body)
    {
        header.size = static_cast<std::uint32_t>(body.size());
        auto const message = TRY(frame_message(header, body));
        return socket_.queue(message);
    }

    ServerSocket socket_;
    VisitSetting const& setting_;
    FrontDoorScript const& script_;
    SecretBuffer const session_key_ = secret_copy(secure_random().bytes<64>());
    bool connected_ = false;
    std::optional<Account> account_;
    std::uint32_t request_token_ = 0;
    std::uint32_t next_token_ = 0;
};

} // namespace

CoreError serve_visit(net::Stream& stream, http::Incoming const& upgrade, VisitSetting const& setting)
{
    auto socket = ServerSocket::accept(stream, upgrade, rpc_sub_protocol, setting.script);
    if (!socket)
        return socket.error();
    Visit visit(*std::move(socket), setting);
    while (true)
        if (auto const served = visit.serve_next(); !served)
            return served.error();
}

} // namespace realm
