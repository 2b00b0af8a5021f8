#include "updater/manifest.h"

#include "system/files.h"
#include "system/strings.h"
#include "updater/platform.h"
#include "updater/records.h"
#include "updater/relative_path.h"

#include <algorithm>

namespace updater {
namespace {

strict_json::Record layout_of(CurrentVersion& manifest)
{
    return {"CurrentVersion",
            {{"schema", &manifest.schema},
             {"executable", &manifest.executable, path_string},
             {"previous_executable", &manifest.previous_executable, path_string}},
            strict_json::Record::Form::ObjectOrArray};
}

bool is_program_name(std::string_view name)
{
    return name == program::client || Path(name).extension() == ".exe";
}

bool is_safe(std::string_view path, std::vector<std::string_view> const& components)
{
    bool const starts_with_dot = path.substr(0, path.find_first_of("/\\")) == ".";
    return !starts_with_dot && std::ranges::count(components, "..") == 0 && !components.empty() &&
           is_program_name(components.back());
}

} // namespace

UpdateResult<CurrentVersion> read_manifest(Path const& root)
{
    CurrentVersion manifest;
    TRY(read_record(root / manifest_file, layout_of(manifest)));
    if (manifest.schema != CurrentVersion::known_schema)
        return refuse(UpdateError::Install, "the active-version manifest schema is unsupported");
    return manifest;
}

UpdateResult<> write_manifest(CurrentVersion manifest, Path const& root)
{
    auto const json = TRY(record_to_json(layout_of(manifest)));
    return at(root / manifest_file, files::replace(root / manifest_file, as_bytes(json)));
}

UpdateResult<Path> validate_executable_path(std::string_view path, Path const& launcher)
{
    if (auto const components = relative_components(path); components && is_safe(path, *components)) {
        auto const file = launcher.parent_path() / strings::join(*components, "/");
        // A launcher that started itself would keep doing so forever.
        if (std::error_code missing; !equivalent(file, launcher, missing))
            return file;
    }
    return refuse(UpdateError::Install, "the active executable path is unsafe");
}

} // namespace updater
