#pragma once

#include "system/path.h"
#include "system/result.h"

#include <nlohmann/json_fwd.hpp>

#include <optional>
#include <string>

namespace app {

/// A JSON object whose keys keep the order of the file.
using PreferenceMap = nlohmann::ordered_json;

/// "preferences.json". Nothing of it is held in memory, and keys that we don't know are carried through.
class PreferenceFile {
public:
    /// Without a folder there is no file: it reads as empty, and changes are dropped.
    explicit PreferenceFile(std::optional<Path> const& folder);

    /// Empty when the file is missing or unreadable.
    PreferenceMap load_preferences() const;

    /// An unreadable file is first set aside under another name. A failure is traced too.
    Result<> set_preference(std::string const& key, PreferenceMap value) const;

private:
    std::optional<Path> path_;
};

} // namespace app
