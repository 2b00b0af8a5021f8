#include "core/bgs/json/logon.h"

#include "core/bgs/json/envelope.h"
#include "core/classic/handoff.h"
#include "system/strings.h"
#include "system/unicode.h"

#include <map>

namespace bgs::json {
namespace {

using classic::ClassicGame;
using classic::Dialect;

CoreResult<Url> read_challenge(ClassicGame const& game, ExternalChallengeNotification const& challenge,
                               std::string_view account_domain)
{
    if (challenge.payload_type != ChallengeExternalRequest::web_payload_type)
        return fail(CoreError::Authentication, "unsupported {} challenge type", game.name);
    if (!challenge.payload)
        return fail(CoreError::Authentication, "{} challenge has no payload", game.name);
    auto const address = as_text(challenge.payload->view());
    if (!unicode::is_valid(address))
        return fail(CoreError::Authentication, "{} challenge URL is not UTF-8", game.name);
    auto url = Url::parse(address);
    if (!url)
        return fail(CoreError::Authentication, "{} challenge URL is invalid", game.name);
    if (url->scheme != "https" || classic::is_foreign_host(url->host, strings::ascii_lower(account_domain)))
        return fail(CoreError::Authentication, "{} challenge URL is not trusted", game.name);
    return *std::move(url);
}

CoreResult<Logon> finish_logon(ClassicGame const& game, LogonCompleteNotification outcome)
{
    if (outcome.error_code.value_or(0) != 0)
        return fail(CoreError::Authentication, "{} logon failed with error {}", game.name, *outcome.error_code);
    if (!outcome.record)
        return fail(CoreError::Authentication, "logon completed without a record");
    auto& record = *outcome.record;
    if (game.session_key_size && !record.session_key)
        return fail(CoreError::Authentication, "logon record has no session key");
    if (game.session_key_size && record.session_key->size() != *game.session_key_size)
        return fail(CoreError::Authentication, "{} session key is not {} bytes", game.name, *game.session_key_size);
    auto game_accounts = TRY(complete_game_accounts(record.game_account));
    if (game_accounts.empty() && game.dialect == Dialect::Bgs)
        return fail(CoreError::Authentication, "logon record has no game accounts");
    if (!record.account_id)
        return fail(CoreError::Authentication, "logon record has no account id");
    return Logon{*record.account_id, std::move(record.battle_tag), std::move(game_accounts),
                 std::move(record.session_key), record.employee_only_mode.value_or(false)};
}

/// One logon. It ends once the server has sent the outcome and answered every request, in any order.
class Conversation {
public:
    Conversation(JsonRpcConnection& connection, SignInContext& context)
        : connection_(connection), game_(connection.game()), context_(context), wait_(connection.begin_wait())
    {}

    CoreResult<Logon> run()
    {
        TRY(ask(method::logon, [this](Writer& body) { write_logon(body); }));
        while (!logon_ || !unanswered_.empty()) {
            auto envelope = TRY(connection_.read_envelope(wait_));
            TRY(envelope.is_response ? on_response(envelope) : on_notification(envelope));
        }
        return *std::move(logon_);
    }

private:
    void write_logon(Writer& body) const
    {
        body.key("title_id").number(game_.title_id).key("platform").text("Mac").key("locale").text("enUS");
        body.key("application_version").number(game_.application_version);
        if (context_.offered_credential)
            write_logon_options_field(body, LogonOptions{context_.offered_credential->clone()});
    }

    CoreResult<> ask(Procedure const& procedure, JsonRpcConnection::Body const& body)
    {
        auto const token = TRY(connection_.send_request(procedure, body));
        unanswered_.emplace(token, procedure);
        return {};
    }

    CoreResult<> on_response(Envelope const& response)
    {
        if (!response.token)
            return {};
        auto const asked = unanswered_.extract(*response.token);
        if (!asked || !response.failed_status)
            return {};
        context_.refused = true;
        // Only an Authentication or Server error makes the Aurora sign-in retry without the stored credential.
        if (game_.dialect == Dialect::Aurora)
            return fail(CoreError::Authentication, "Battle.net refused the sign-in (status {})",
                        *response.failed_status);
        return fail(failed_status_error(asked.mapped(), *response.failed_status));
    }

    CoreResult<> on_notification(Envelope& notification)
    {
        if (notification.service_hash != service::authentication_listener)
            return {};
        if (!notification.method_id)
            return fail(CoreError::BgsWire, "AuthenticationListener has no method");
        switch (*notification.method_id) {
        case method::on_logon_complete.method_id: return on_logon_complete(std::move(notification.body));
        case method::on_external_challenge.method_id: return on_challenge(std::move(notification.body));
        case method::on_logon_queue_update.method_id:
            TRY(read<LogonQueueUpdateNotification>(std::move(notification.body)));
            [[fallthrough]];
        case method::on_logon_queue_end.method_id: wait_ = connection_.begin_wait(); return {};
        default:
            return fail(CoreError::BgsWire, "unexpected AuthenticationListener method {}", *notification.method_id);
        }
    }

    CoreResult<> on_logon_complete(Json&& body)
    {
        auto outcome = TRY(read<LogonCompleteNotification>(std::move(body)));
        context_.refused |= outcome.error_code.value_or(0) != 0;
        logon_ = TRY(finish_logon(game_, std::move(outcome)));
        return {};
    }

    CoreResult<> on_challenge(Json&& body)
    {
        if (std::exchange(challenged_, true))
            return fail(CoreError::Authentication, "Battle.net issued more than one {} challenge", game_.name);
        auto const challenge = TRY(read<ExternalChallengeNotification>(std::move(body)));
        auto page = TRY(read_challenge(game_, challenge, context_.account_domain));
        auto const ticket = TRY(answer_web_challenge(context_, std::move(page)));
        wait_ = connection_.begin_wait();
        return ask(method::verify_auth_token, [&](Writer& request) { request.key("auth_token").base64(ticket); });
    }

    JsonRpcConnection& connection_;
    ClassicGame const& game_;
    SignInContext& context_;
    wire::Wait wait_;
    std::map<std::uint64_t, Procedure> unanswered_;
    std::optional<Logon> logon_;
    bool challenged_ = false;
};

} // namespace

CoreResult<Logon> log_on(JsonRpcConnection& connection, SignInContext& context)
{
    if (!connection.ciid)
        return fail(CoreError::BgsWire, "Connect must complete before logon");
    auto logon = TRY(Conversation(connection, context).run());
    connection.logged_on = true;
    return logon;
}

} // namespace bgs::json
