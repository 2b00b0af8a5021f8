#pragma once

#include "system/path.h"
#include "system/result.h"

namespace updater {

/// An error of the updater, the update agent or the launcher. Only the text of an error ever leaves the program.
struct UpdateError {
    enum Kind {
        Cancelled,
        InvalidFeed,
        InvalidArtifact,
        InvalidSignature,
        WrongState,
        Network,
        NoArtifact,
        ApplicationNotFound,
        Io,
        Serialization,
        Install,
    };

    Kind kind;
    std::string detail;

    static UpdateError io_at(Path const&, Error const&);
    static UpdateError read_artifact(Error const&);
    static UpdateError zip_entry(std::string_view problem);
    static UpdateError unsafe_path(std::string_view entry_name);

    /// Always valid UTF-8, even if a path or a server put other bytes into `detail`.
    std::string to_string() const;
};

template <class T = void>
using UpdateResult = Result<T, UpdateError>;

inline tl::unexpected<UpdateError> refuse(UpdateError::Kind kind, std::string detail = "")
{
    return fail(UpdateError{kind, std::move(detail)});
}

/// Turns a system error into an `UpdateError` that names the file: `TRY(at(path, files::read(path)))`.
template <class T>
UpdateResult<T> at(Path const& path, Result<T> result)
{
    return std::move(result).map_error([&](Error const& error) { return UpdateError::io_at(path, error); });
}

/// Like the function above, but for an error code from `std::filesystem`.
UpdateResult<> at(Path const&, std::error_code);

} // namespace updater
