#pragma once

#include "system/path.h"
#include "system/result.h"

namespace updater {

/// A failure of the updater, its agent or the launcher. Only its text ever leaves the program.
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

    /// Always UTF-8, whatever a path or a peer put into the detail.
    std::string to_string() const;
};

template <class T = void>
using UpdateResult = Result<T, UpdateError>;

inline tl::unexpected<UpdateError> refuse(UpdateError::Kind kind, std::string detail = "")
{
    return fail(UpdateError{kind, std::move(detail)});
}

/// Names the file that a failure of the system was about: `TRY(at(path, files::read(path)))`.
template <class T>
UpdateResult<T> at(Path const& path, Result<T> result)
{
    return std::move(result).map_error([&](Error const& error) { return UpdateError::io_at(path, error); });
}

/// The same for what `std::filesystem` reports.
UpdateResult<> at(Path const&, std::error_code);

} // namespace updater
