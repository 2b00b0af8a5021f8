#pragma once

#include "core/games/sc2/native/records/connection.h"
#include "system/http/server.h"

#include <map>
#include <mutex>

class ServiceProfile;

namespace realm {

/// Publishes the catalogs of error texts and public channels. Any thread may use it.
class Depot {
public:
    static constexpr auto error_catalog = sc2::bsn::fourcc("ERRS");
    static constexpr auto channel_catalog = sc2::bsn::fourcc("CONF");

    Depot();

    /// The host names in the certificate of the depot's web server.
    static std::vector<std::string> host_names();
    static void describe(ServiceProfile&, std::uint16_t https_port);

    /// Replaces a catalog.
    void publish(std::uint32_t item, std::string document);

    /// What the native service announces about a catalog; empty if the catalog doesn't exist.
    std::vector<sc2::CacheStreamItem> announce(std::uint32_t item) const;

    /// Returns the catalog whose hash is in the request's path.
    http::Response answer(http::Incoming const&) const;

private:
    mutable std::mutex mutex_;
    std::map<std::uint32_t, std::string> documents_;
};

} // namespace realm
