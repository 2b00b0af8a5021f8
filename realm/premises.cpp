/*
 * Opens a realm's folder, creates its certificate authority if needed, and remembers the port of
 * each named server. `open` comes first. After it, `reopen` and the profile's users change only
 * memory, and `publish` writes both files, so it belongs after the last server has started.
 */
#include "realm/premises.h"

#include "system/files.h"

namespace realm {
namespace {

constexpr auto authority_file = "authority.pem";
constexpr auto authority_key_file = "authority.key";
constexpr auto ports_file = "ports.conf";

// Asks the system to choose a free port.
constexpr std::uint16_t any_port = 0;

Result<net::Identity> open_authority(Path const& folder)
{
    auto certificate = files::read_text(folder / authority_file);
    auto key = files::read_text(folder / authority_key_file);
    // Half a pair is useless, so if either file can't be read, a new authority replaces both.
    // Clients that trust the old certificate then have to read the new one.
    if (certificate && key)
        return net::Identity{*std::move(certificate), *std::move(key)};

    auto authority = net::make_authority("Ombrivantel local realm");
    TRY(files::replace(folder / authority_key_file, as_bytes(authority.key_pem), files::Access::OwnerOnly));
    TRY(files::replace(folder / authority_file, as_bytes(authority.certificate_pem)));
    return authority;
}

} // namespace

Result<Premises> Premises::open(Path const& given_folder)
{
    // The profile stores this path, and a client may run in another working directory.
    auto const folder = std::filesystem::absolute(given_folder);
    auto authority = TRY(open_authority(folder));
    Premises premises(folder, std::move(authority));
    premises.profile_.set(service_field::trusted_roots, folder / authority_file);
    // A missing or unreadable file counts as no known ports, so a first run isn't an error.
    premises.ports_ = ServiceProfile::read(folder / ports_file).value_or(ServiceProfile());
    return premises;
}

Result<net::Server> Premises::reopen(std::string_view server_name, Listen const& listen)
{
    auto server = listen(ports_.port({server_name}).value_or(any_port));
    if (!server)
        server = listen(any_port);
    // Stores the port that the server really has. If 5000 was taken and the system chose 41000,
    // the next run asks for 41000.
    if (server)
        ports_.set({server_name}, std::to_string(server->port()));
    return server;
}

Result<net::Identity> Premises::identity_for(std::vector<std::string> const& hosts) const
{
    return net::issue_identity(authority_, hosts);
}

Result<> Premises::publish() const
{
    TRY(ports_.write(folder_ / ports_file));
    return profile_.write(profile_file());
}

} // namespace realm
