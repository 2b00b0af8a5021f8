#pragma once

#include "system/path.h"
#include "system/result.h"

#include <nlohmann/json_fwd.hpp>

#include <optional>
#include <string>

namespace app {

/// A JSON object whose keys keep the order of the file.
using PreferenceMap = nlohmann::ordered_json;

/// Reads and writes "preferences.json", without caching it. Unknown keys are preserved.
class PreferenceFile {
public:
    /// Without a folder there is no file: it reads as empty, and changes are dropped.
    explicit PreferenceFile(std::optional<Path> const& folder);

    /// Empty when the file is missing or unreadable.
    PreferenceMap load_preferences() const;

    /// An unreadable file is renamed first, so that it isn't overwritten. A failure is also written to the trace.
    Result<> set_preference(std::string const& key, PreferenceMap value) const;

private:
    std::optional<Path> path_;
};

} // namespace app
