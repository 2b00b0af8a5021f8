#pragma once

#include "system/bytes.h"
#include "system/environment.h"
#include "system/net/certificates.h"
#include "system/path.h"
#include "system/result.h"

#include <array>
#include <map>

/// The name of a value in the service profile. `resources/service-profile.conf` explains each value.
struct ServiceField {
    std::string_view name;
};

namespace service_field {

inline constexpr ServiceField trusted_roots{"trusted_roots"};

// Front door
inline constexpr ServiceField front_door_host{"front_door_host"};
inline constexpr ServiceField front_door_port{"front_door_port"};
inline constexpr ServiceField rpc_sub_protocol{"rpc_sub_protocol"};
inline constexpr ServiceField account_domain{"account_domain"};
inline constexpr ServiceField starcraft2_licenses{"starcraft2_licenses"};
inline constexpr ServiceField remastered_licenses{"remastered_licenses"};
inline constexpr ServiceField warcraft3_licenses{"warcraft3_licenses"};

// Classic services
inline constexpr ServiceField aurora_sub_protocol{"aurora_sub_protocol"};
inline constexpr ServiceField json_rpc_sub_protocol{"json_rpc_sub_protocol"};
inline constexpr ServiceField warcraft3_host{"warcraft3_host"};
inline constexpr ServiceField service_domain{"service_domain"};
inline constexpr ServiceField scrambler_salt{"scrambler_salt"};

// Native service
inline constexpr ServiceField native_thumbprint_module_id{"native_thumbprint_module_id"};
inline constexpr ServiceField native_session_module_id{"native_session_module_id"};
inline constexpr ServiceField native_server_proof_key{"native_server_proof_key"};
inline constexpr ServiceField native_thumbprint_label{"native_thumbprint_label"};
inline constexpr ServiceField native_inbound_key_label{"native_inbound_key_label"};
inline constexpr ServiceField native_outbound_key_label{"native_outbound_key_label"};

// Depot
inline constexpr ServiceField depot_host_suffix{"depot_host_suffix"};
inline constexpr ServiceField depot_storage_host_suffix{"depot_storage_host_suffix"};

// Pictures
inline constexpr ServiceField first_picture_host{"first_picture_host"};
inline constexpr ServiceField second_picture_host{"second_picture_host"};

// Live link
inline constexpr ServiceField live_endpoint{"live_endpoint"};

// Updates
inline constexpr ServiceField update_feed_url{"update_feed_url"};
inline constexpr ServiceField update_public_key{"update_public_key"};

} // namespace service_field

/// The addresses, names and keys of the game service, from a file of "name = value" lines and "#" comments.
class ServiceProfile {
public:
    static constexpr std::string_view file_name = "service-profile.conf";

    /// Reads the file that `OMBRIVANTEL_SERVICE_PROFILE` names. Without that variable, reads the file in the user's
    /// data folder, and takes the fields that it lacks from the file in `resources`.
    static Result<ServiceProfile> load(Environment const&, Path const& resources);
    static Result<ServiceProfile> read(Path const& file);

    /// These functions fail if the value is missing or malformed. The error names the field and the file.
    Result<std::string> text(ServiceField) const;
    Result<std::uint16_t> port(ServiceField) const;
    Result<std::uint64_t> number(ServiceField) const; ///< Decimal, or hexadecimal after "0x".
    Result<Bytes> bytes(ServiceField) const;          ///< Written as hexadecimal digits.

    /// For an optional value. Returns an empty text if the value is missing.
    std::string text_or_empty(ServiceField) const;

    /// The certificates in the file that the field `trusted_roots` names; none if the field is empty.
    Result<net::TrustRoots> trust_roots() const;

    void set(ServiceField, std::string value);
    Result<> write(Path const& file) const;

private:
    Error unfit(ServiceField, std::string_view problem) const;

    std::map<std::string, std::string, std::less<>> values_;
    Path file_;
};
