/*
 * Keeps preferences in one JSON file that is read afresh for each load and each change. A change
 * reads the whole map, sets one key and replaces the file, so the other keys are carried over. A
 * load treats an unreadable file as empty and leaves it where it is; only a change moves it aside.
 */
#include "app/preferences/preference_file.h"

#include "system/files.h"
#include "system/json_depth.h"
#include "system/trace.h"

#include <nlohmann/json.hpp>

namespace app {
namespace {

constexpr int indent = 2;

Result<PreferenceMap> read_map(Path const& path)
{
    auto const text = files::read_text(path);
    if (!text)
        return text.error().is_not_found() ? Result<PreferenceMap>(PreferenceMap::object()) : fail(text.error());

    // Checked on the raw text, before a value of that depth is built; dump() would recurse once
    // per level.
    if (is_nested_too_deeply(*text))
        return fail("nested too deeply");
    // With exceptions off, malformed text gives a discarded value. That isn't an object either, so
    // the next check covers both cases.
    auto map = PreferenceMap::parse(*text, nullptr, false);
    if (!map.is_object())
        return fail("not a JSON object");
    return map;
}

/// Moves the file to "preferences.json.unreadable", or "….unreadable-2" and so on, where the user can repair it.
Result<> set_aside(Path const& path)
{
    auto const first_choice = path.string() + ".unreadable";
    auto target = first_choice;
    for (int number = 2; files::exists(target); ++number)
        target = first_choice + "-" + std::to_string(number);
    return files::rename(path, target);
}

Result<> store(Path const& path, std::string const& key, PreferenceMap value)
{
    auto map = read_map(path);
    // A missing file doesn't get here, since read_map() returns an empty object for it. If the
    // rename fails, the function returns before the replace, so the old content stays.
    if (!map) {
        TRY(set_aside(path));
        map = PreferenceMap::object();
    }
    (*map)[key] = std::move(value);
    // Invalid UTF-8 is replaced by U+FFFD; the default handler would throw.
    return files::replace(path, as_bytes(map->dump(indent, ' ', false, PreferenceMap::error_handler_t::replace)));
}

} // namespace

PreferenceFile::PreferenceFile(std::optional<Path> const& folder)
{
    if (folder)
        path_ = *folder / "preferences.json";
}

PreferenceMap PreferenceFile::load_preferences() const
{
    return path_ ? read_map(*path_).value_or(PreferenceMap::object()) : PreferenceMap::object();
}

Result<> PreferenceFile::set_preference(std::string const& key, PreferenceMap value) const
{
    auto const stored = path_ ? store(*path_, key, std::move(value)) : Result<>();
    if (!stored)
        trace_line(stored.error().within("could not store the preference " + key).text);
    return stored;
}

} // namespace app
