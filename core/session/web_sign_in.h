#pragma once
#include "core/error.h"
#include "product/product.h"
#include "system/channel.h"
#include "system/secret.h"
#include "system/url.h"

namespace session {

/// The ticket from the sign-in page, or why there is none.
using WebSignInReply = CoreResult<SecretBytes>;

/// Asks the client to let the user sign in on a web page. The network thread waits until the client answers or drops
/// the request.
struct WebSignInRequest {
    Reply<WebSignInReply> reply;
    Url start_url;
    /// Delete the cookies of earlier sign-ins first.
    bool fresh_sign_in = false;
    ProductKind product = ProductKind::StarCraft2;
};

} // namespace session
