/*
 * Posts a name to the sign-in page and takes the ticket from the "ST" field of the address it
 * redirects to. The redirect itself isn't requested. No response is a transport error; a response
 * without a redirect or without a ticket is an authentication error.
 */
#include "realm/testing/web_user.h"

#include "core/secret.h"
#include "system/http/client.h"

namespace realm {

CoreResult<SecretBytes> sign_in_on_the_web(Url const& page, std::string_view name, ServiceProfile const& profile)
{
    http::NetworkClient const browser(TRY(profile.trust_roots()));
    auto const response = browser.send({
        .method = http::Method::Post,
        .url = page.to_string(),
        .body = to_bytes("name=" + encode_query_component(name)),
    });
    if (!response)
        return fail(CoreError::Transport, response.error().text);

    auto const location = http::find_header(response->headers, "Location");
    if (!location)
        return fail(CoreError::Authentication, "the page answered {}", response->status);
    // A redirect to a page with the query "a=1&ST=xyz" yields the bytes of "xyz".
    auto const redirect = TRY(Url::parse(*location));
    for (auto const& [field, value] : parse_query(redirect.query.value_or("")))
        if (field == "ST")
            return make_secret(as_bytes(value));
    return fail(CoreError::Authentication, "the redirect has no ticket");
}

} // namespace realm
