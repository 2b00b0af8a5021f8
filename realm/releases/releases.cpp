#include "realm/releases/releases.h"

#include "system/crypto.h"
#include "system/ed25519.h"
#include "system/files.h"
#include "system/http/server.h"

#include <fmt/core.h>

namespace realm {
namespace {

constexpr auto host = "releases.localhost";
constexpr std::string_view feed_target = "/appcast.xml";

/// Served while the folder has no feed. It needs an item, because the client treats a feed without an archive for its
/// platform as an error.
constexpr std::string_view feed_with_nothing_newer = R"(<?xml version="1.0" encoding="utf-8"?>
<rss version="2.0" xmlns:sparkle="urn:ombrivantel:appcast">
  <channel>
    <title>Ombrivantel</title>
    <item>
      <title>0.0.0</title>
      <sparkle:version>0</sparkle:version>
      <enclosure os="linux" url="https://releases.localhost/" length="0" sparkle:edSignature=""/>
    </item>
  </channel>
</rss>
)";

Result<Bytes> open_public_key(Path const& key_file)
{
    using crypto::ed25519::PrivateKey;
    if (!files::exists(key_file))
        TRY(files::create_once(key_file, as_bytes(PrivateKey::generate().pem), files::Access::OwnerOnly));
    return PrivateKey{TRY(files::read_text(key_file))}.public_key();
}

http::Response answer(Path const& folder, http::Incoming const& request)
{
    // Serves only files directly in the folder: its parent folder has the realm's private keys.
    bool const names_one_file = request.target.rfind('/') == 0;
    if (auto content = names_one_file ? files::read(folder / request.target.substr(1)) : fail("no such release"))
        return {.body = *std::move(content)};
    if (request.target == feed_target)
        return {.body = to_bytes(feed_with_nothing_newer)};
    return {.status = 404};
}

} // namespace

Result<net::Server> serve_releases(Premises& premises)
{
    auto const public_key = TRY(open_public_key(premises.folder() / release_key_file));
    auto const identity = TRY(premises.identity_for({host}));
    auto server = TRY(premises.reopen("releases", [&](std::uint16_t port) {
        return http::serve(port, identity, std::bind_front(answer, premises.folder() / releases_folder));
    }));
    premises.profile().set(service_field::update_feed_url,
                           fmt::format("https://{}:{}{}", host, server.port(), feed_target));
    premises.profile().set(service_field::update_public_key, crypto::base64_encode(public_key));
    return server;
}

} // namespace realm
