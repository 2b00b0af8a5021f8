#include "update_agent/kept_profile.h"

#include "system/files.h"
#include "system/service_profile.h"
#include "system/strings.h"

#include <fmt/core.h>

namespace update_agent {
namespace {

using namespace updater;

/// A copy of the profile as it was shipped, which shows what was edited since.
constexpr auto shipped_profile = "service-profile.shipped";
constexpr auto kept_roots = "kept-roots.pem";

struct Profiles {
    ServiceProfile former;
    ServiceProfile formerly_shipped;
    ServiceProfile released;

    bool keeps(ServiceField field) const
    {
        auto const value = former.text_or_empty(field);
        if (value != formerly_shipped.text_or_empty(field))
            return true;
        // An old value is kept if the new release has none. Every release has a port for the front door, so the port is
        // kept if the release has no host.
        bool const is_port = field.name == service_field::front_door_port.name;
        return !value.empty() && released.text_or_empty(is_port ? service_field::front_door_host : field).empty();
    }
};

/// Returns the old value of the field. Copies a file of trusted roots from the old folder, since that folder may be
/// removed.
UpdateResult<std::string> carry_value(ServiceProfile const& former, ServiceField field, Path const& new_resources)
{
    auto const value = former.text_or_empty(field);
    if (field.name != service_field::trusted_roots.name || value.empty() || Path(value).is_absolute())
        return value;
    auto const roots = former.trust_roots();
    if (!roots)
        return refuse(UpdateError::Install, roots.error().text);
    TRY(at(new_resources / kept_roots, files::replace(new_resources / kept_roots, as_bytes(roots->pem))));
    return kept_roots;
}

/// Edits the file line by line to keep its comments.
UpdateResult<> write_kept_values(Profiles const& profiles, Path const& file)
{
    auto const text = TRY(at(file, files::read_text(file)));
    std::vector<std::string> lines;
    for (auto const line : strings::split(text, '\n')) {
        lines.emplace_back(line);
        if (ServiceField const field{strings::trim_ascii(line.substr(0, line.find('=')))}; profiles.keeps(field)) {
            auto const value = TRY(carry_value(profiles.former, field, file.parent_path()));
            lines.back() = fmt::format("{} = {}", field.name, value);
        }
    }
    return at(file, files::replace(file, as_bytes(strings::join(lines, "\n"))));
}

} // namespace

UpdateResult<> keep_service_profile(Path const& former_resources, Path const& new_resources)
{
    auto const former = ServiceProfile::read(former_resources / ServiceProfile::file_name);
    if (!former)
        return {}; // No client can have used a profile that is unreadable.
    auto const file = new_resources / ServiceProfile::file_name;
    auto const released = ServiceProfile::read(file);
    if (!released)
        return refuse(UpdateError::InvalidArtifact, released.error().text);
    auto const shipped = ServiceProfile::read(former_resources / shipped_profile).value_or(*former);
    return write_kept_values({*former, shipped, *released}, file);
}

} // namespace update_agent
