#pragma once
#include "core/bgs/client.h"
#include "core/bgs/logon_messages.h"
#include "core/bgs/logon_session.h"
#include "system/url.h"

namespace bgs {

/// Callbacks of a sign-in, for a server that sends the user to a web page.
class SignInPort {
public:
    virtual ~SignInPort() = default;

    /// Called when the server has not accepted the cached credential.
    virtual CoreResult<> delete_credential() = 0;
    /// Shows the page and returns the ticket with which it ends. Waits for the user without a timeout.
    virtual CoreResult<SecretBytes> request_web_sign_in(Url) = 0;
    /// Called before and after `request_web_sign_in`. A call with `false` always restarts the timeout in full.
    virtual void pause_watchdog(bool paused) = 0;
};

struct SignInContext {
    SignInPort& port;
    /// Web pages are shown only from hosts below this domain.
    std::string account_domain;
    std::optional<SecretBytes> offered_credential;

    // Results of the sign-in, valid even if it fails.
    bool web_sign_in_used = false;
    bool cached_credential_discarded = false;
    /// Whether the server rejected the logon.
    bool refused = false;

    /// Whether another attempt, without the credential, might lead to the web page.
    bool credential_may_be_to_blame() const { return refused && offered_credential && !web_sign_in_used; }
};

CoreResult<LogonSession> bgs_sign_in(BgsClient&, SignInContext&);

/// Deletes the cached credential, since the server did not accept it, and returns the ticket from the web page.
CoreResult<SecretBytes> answer_web_challenge(SignInContext&, Url page);

LogonRequest bgs_logon_request(ProductKind, std::optional<SecretBytes> const& cached_credential);

/// Returns the URL of the challenge's page. Fails unless it is an HTTPS page below the account domain.
CoreResult<Url> read_web_challenge_url(ChallengeExternalRequest const&, std::string_view account_domain);

} // namespace bgs
