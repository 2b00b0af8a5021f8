/*
 * Builds update errors from system errors and archive problems, and turns them into the text shown
 * to others. An error carries a kind and a detail; the text is the opening for that kind followed
 * by the detail.
 */
#include "updater/error.h"

#include "system/unicode.h"

namespace updater {
namespace {

/// Indexed by `UpdateError::Kind`.
constexpr char const* openings[] = {
    "the update operation was cancelled",
    "the update feed is invalid: ",
    "the update artifact is invalid: ",
    "the update signature is invalid: ",
    "the updater is in the wrong state: ",
    "network request failed: ",
    "no update artifact is available for ",
    "failed to find the application inside ",
    "I/O error at ",
    "serialization failed: ",
    "installation failed: ",
};
// `Install` is the last kind, so its value 10 requires 11 openings. A new kind without a text
// fails to compile, but two swapped texts wouldn't be noticed.
static_assert(std::size(openings) == UpdateError::Install + 1);

} // namespace

UpdateError UpdateError::io_at(Path const& path, Error const& source)
{
    return {Io, path.string() + ": " + source.text};
}

UpdateError UpdateError::read_artifact(Error const& source)
{
    return {Network, "read update artifact: " + source.text};
}

UpdateError UpdateError::zip_entry(std::string_view problem)
{
    return {InvalidArtifact, "read ZIP entry: " + std::string(problem)};
}

UpdateError UpdateError::unsafe_path(std::string_view entry_name)
{
    return {InvalidArtifact, "archive contains unsafe path " + std::string(entry_name)};
}

std::string UpdateError::to_string() const
{
    // The repair happens here, at the last moment, so `detail` may hold raw bytes from a path or a
    // server until then.
    return openings[kind] + unicode::repaired(detail);
}

UpdateResult<> at(Path const& path, std::error_code error)
{
    // `std::filesystem` reports success as a code of zero, which becomes an empty success.
    if (error)
        return fail(UpdateError::io_at(path, os_error(error.value())));
    return {};
}

} // namespace updater
