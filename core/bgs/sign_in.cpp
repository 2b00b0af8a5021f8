/*
 * Signs in over an established connection. `Conversation` sends the logon request, then handles
 * one message at a time until it has both a session and an answer to each of its requests. A web
 * challenge in between leads through the URL check to the user's page, and the ticket goes back as
 * a second request. Errors end the loop at once, while the flags in `SignInContext` stay behind to
 * tell the caller whether another attempt makes sense.
 */
#include "core/bgs/sign_in.h"

#include "core/bgs/status.h"
#include "core/secret.h"
#include "system/strings.h"
#include "system/unicode.h"

namespace bgs {
namespace {

/// How the client identifies itself for each game.
struct Identification {
    // Sent for every game, even when it is 0.
    std::int32_t application_version;
    // If unset, the request has no version field.
    std::optional<std::string_view> sdk;
};

// In the order of `index_of`: StarCraft II, Remastered, Warcraft III.
constexpr PerProduct<Identification> identifications{{
    {0, R"(Battle.net Game Service SDK v1.48.2 "cf68e241e0"/104 (Jul 14 2026 19:45:54))"},
    {0x10017, std::nullopt},
    {0x20000, std::nullopt},
}};

CoreError never_answered_error()
{
    return {CoreError::Server, "Battle.net accepted the connection but never answered the sign-in"};
}

// The error code is checked first, because a failed result may lack a key and should be reported
// by its code. An empty key fails in `make_secret`.
CoreResult<LogonSession> into_session(LogonResult result)
{
    if (result.error_code != 0)
        return fail(CoreError::Server, "Battle.net authentication failed: {}", result.error_code);
    if (!result.session_key)
        return fail(CoreError::BgsWire, "LogonResult has no session key");
    auto session_key = TRY(make_secret(*result.session_key));
    return LogonSession{
        .account_id = result.account_id,
        .game_account_id = std::move(result.game_account_id),
        .available_region = std::move(result.available_region),
        .session_key = std::move(session_key),
        .battle_tag = std::move(result.battle_tag),
        .connected_region = result.connected_region,
        .restricted_mode = result.restricted_mode.value_or(false),
    };
}

/// One sign-in. It ends once the server has sent the result and answered every request, in any order.
class Conversation {
public:
    Conversation(BgsClient& client, SignInContext& context) : client_(client), context_(context) {}

    CoreResult<LogonSession> run()
    {
        TRY(ask(method::logon, proto::encode(bgs_logon_request(client_.product, context_.offered_credential))));
        // The result may come before the response to the logon request, and a challenge adds a
        // second request, so neither condition is enough alone.
        while (!session_ || !unanswered_.empty()) {
            // Each message handled here gets a fresh deadline. Echoes are answered inside the wait
            // and don't extend it, so a server that sends nothing else still times out.
            auto const deadline = client_.stream().clock().now() + client_.response_timeout;
            auto const message = TRY(client_.answer_echo_while_waiting({deadline, never_answered_error}));
            TRY(message.header.answers_a_request() ? on_response(message.header) : on_callback(message));
        }
        return *std::move(session_);
    }

private:
    CoreResult<> ask(Method method, ByteView body)
    {
        // Keeps the request's token, by which `on_response` recognizes the answer.
        unanswered_.push_back(TRY(client_.send_request(method, body)));
        return {};
    }

    CoreResult<> on_response(Header const& header)
    {
        // Recorded before the check below can return, since the caller reads the flag after a
        // failure. A missing status counts as success.
        context_.refused |= header.status.value_or(0) != 0;
        TRY(rpc_status_check(header, "authentication RPC"));
        // A token that was never issued matches nothing, so a stray response is ignored.
        std::erase(unanswered_, header.token);
        return {};
    }

    CoreResult<> on_callback(BgsMessage const& message)
    {
        using Handler = CoreResult<> (Conversation::*)(ByteView);
        static constexpr std::pair<Method, Handler> callbacks[] = {
            {method::on_external_challenge, &Conversation::on_challenge},
            {method::on_external_challenge_result, &Conversation::on_challenge_result},
            {method::on_logon_complete, &Conversation::on_logon_complete},
            {method::on_logon_update, &Conversation::on_logon_update},
            {method::on_version_info_updated, &Conversation::ignore},
            {method::on_logon_queue_update, &Conversation::on_queue_report},
            {method::on_logon_queue_end, &Conversation::on_queue_report},
            {method::on_game_account_selected, &Conversation::on_game_account_selected},
        };
        // A callback outside the table ends the sign-in with an error that names it.
        for (auto const& [method, handler] : callbacks)
            if (message.header.method() == method)
                return (this->*handler)(message.body);
        return fail(CoreError::Server, "unexpected authentication callback {}", describe_callee(message.header));
    }

    CoreResult<> on_challenge(ByteView body)
    {
        // A second challenge is refused before it is decoded, so the user sees at most one page
        // per sign-in.
        if (std::exchange(challenged_, true))
            return fail(CoreError::Server, "Battle.net issued more than one web challenge");
        auto const challenge = TRY(proto::decode<ChallengeExternalRequest>(body));
        // The URL is checked before `answer_web_challenge` deletes the cached credential or shows
        // anything.
        auto url = TRY(read_web_challenge_url(challenge, context_.account_domain));
        auto const ticket = TRY(answer_web_challenge(context_, std::move(url)));
        // The ticket goes through `ask`, so `run` also waits for its response, even if the logon
        // result is already there.
        return ask(method::verify_web_credentials,
                   proto::encode(VerifyWebCredentialsRequest{secret_copy(ticket.view())}));
    }

    CoreResult<> on_challenge_result(ByteView body)
    {
        // An unset `passed` doesn't equal `false`, so an empty message is accepted.
        if (TRY(proto::decode<ChallengeExternalResult>(body)).passed == false)
            return fail(CoreError::Server, "Battle.net rejected the external challenge");
        return {};
    }

    CoreResult<> on_logon_complete(ByteView body)
    {
        auto result = TRY(proto::decode<LogonResult>(body));
        context_.refused |= result.error_code != 0;
        // A later result replaces an earlier one for as long as the loop runs.
        session_ = TRY(into_session(std::move(result)));
        return {};
    }

    CoreResult<> on_logon_update(ByteView body)
    {
        auto const update = TRY(proto::decode<LogonUpdateRequest>(body));
        context_.refused |= update.error_code != 0;
        if (update.error_code != 0)
            return fail(CoreError::Server, "Battle.net logon update failed: {}", update.error_code);
        return {};
    }

    CoreResult<> on_game_account_selected(ByteView body)
    {
        auto const selection = TRY(proto::decode<GameAccountSelectedRequest>(body));
        // Unlike a failed logon, this doesn't set `refused`, so it never puts the blame on the
        // cached credential.
        if (selection.result != 0)
            return fail(CoreError::Server, "Battle.net game-account selection failed: {}", selection.result);
        client_.selected_game_account = selection.game_account_id;
        return {};
    }

    /// The user may have to queue for minutes, so each report restarts the watchdog's timeout.
    CoreResult<> on_queue_report(ByteView)
    {
        // The body is not decoded, so even an unreadable report counts as a sign of life.
        context_.port.pause_watchdog(false);
        return {};
    }

    CoreResult<> ignore(ByteView) { return {}; }

    BgsClient& client_;
    SignInContext& context_;
    // Tokens of the requests that still lack a response.
    std::vector<std::uint32_t> unanswered_;
    std::optional<LogonSession> session_;
    bool challenged_ = false;
};

} // namespace

CoreResult<LogonSession> bgs_sign_in(BgsClient& client, SignInContext& context)
{
    TRY(client.require_established("authenticate"));
    return Conversation(client, context).run();
}

CoreResult<SecretBytes> answer_web_challenge(SignInContext& context, Url page)
{
    // Set before anything can fail. From here on, `credential_may_be_to_blame` is false, because
    // the web page was already reached.
    context.web_sign_in_used = true;
    // The flag is set only after the deletion succeeds, so a failed one isn't reported as done and
    // a later call tries again.
    if (context.offered_credential && !context.cached_credential_discarded) {
        TRY(context.port.delete_credential());
        context.cached_credential_discarded = true;
    }
    context.port.pause_watchdog(true);
    // The result is kept and not unwrapped with `TRY`, which would return early on failure and
    // leave the watchdog paused.
    auto ticket = context.port.request_web_sign_in(std::move(page));
    context.port.pause_watchdog(false);
    return ticket;
}

LogonRequest bgs_logon_request(ProductKind product, std::optional<SecretBytes> const& cached_credential)
{
    auto const& identification = identifications[index_of(product)];
    LogonRequest request{
        .program = std::string(program_code(product)),
        .platform = "Mc64",
        .locale = "enUS",
        .version = std::optional<std::string>(identification.sdk),
        .application_version = identification.application_version,
        .allow_logon_queue_notifications = true,
    };
    if (cached_credential)
        request.cached_web_credentials = secret_copy(cached_credential->view());
    return request;
}

CoreResult<Url> read_web_challenge_url(ChallengeExternalRequest const& challenge, std::string_view account_domain)
{
    // An unset type is unequal to any text, so it is refused here too and reported as "None".
    if (auto const& type = challenge.payload_type; type != ChallengeExternalRequest::web_payload_type)
        return fail(CoreError::Authentication, "unsupported external challenge {}",
                    type ? "Some(" + strings::quoted(*type) + ")" : "None");
    if (!challenge.payload)
        return fail(CoreError::BgsWire, "external challenge has no payload");
    if (!unicode::is_valid(as_text(*challenge.payload)))
        return fail(CoreError::BgsWire, "web authentication URL is not UTF-8");

    auto url = Url::parse(as_text(*challenge.payload));
    if (!url)
        return fail(CoreError::Url, url.error().text);
    // The added dot demands a real subdomain: "eu.account.example" passes for "account.example",
    // but "xaccount.example" and the bare domain don't. The domain is lowercased to match the
    // host, which the parser has already normalized.
    if (url->scheme != "https" || !url->host.ends_with("." + strings::ascii_lower(account_domain)))
        return fail(CoreError::Authentication, "Battle.net returned an unexpected authentication URL");
    return *std::move(url);
}

} // namespace bgs
