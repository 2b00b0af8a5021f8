#pragma once
#include "core/bgs/client.h"
#include "core/bgs/logon_messages.h"
#include "core/bgs/logon_session.h"
#include "system/url.h"

namespace bgs {

/// What the sign-in needs of whoever runs it, should the server want the user to sign in on the web.
class SignInPort {
public:
    virtual ~SignInPort() = default;

    /// The cached credential has been turned down.
    virtual CoreResult<> delete_credential() = 0;
    /// Shows the page and waits, for as long as the user takes, for the ticket with which it ends.
    virtual CoreResult<SecretBytes> request_web_sign_in(Url) = 0;
    /// Raised around that wait.
    virtual void pause_watchdog(bool paused) = 0;
};

struct SignInContext {
    SignInPort& port;
    /// Only a page on a host below this domain is shown.
    std::string account_domain;
    std::optional<SecretBytes> offered_credential;

    // What happened, also when the sign-in failed.
    bool web_sign_in_used = false;
    bool cached_credential_discarded = false;
    /// The server has turned the logon down.
    bool refused = false;

    /// Without the credential, the server might have shown the web page.
    bool credential_may_be_to_blame() const { return refused && offered_credential && !web_sign_in_used; }
};

CoreResult<LogonSession> bgs_sign_in(BgsClient&, SignInContext&);

/// Discards the credential that was offered in vain, and waits for the ticket that the user brings from the page.
CoreResult<SecretBytes> answer_web_challenge(SignInContext&, Url page);

LogonRequest bgs_logon_request(ProductKind, std::optional<SecretBytes> const& cached_credential);

/// The page that a challenge names, if it is a secure one below the account domain.
CoreResult<Url> read_web_challenge_url(ChallengeExternalRequest const&, std::string_view account_domain);

} // namespace bgs
