/*
 * Turns an update feed into a list of offers for one platform, and picks the offer to install.
 * `parse_appcast` looks in each item for the first child that describes a fitting archive, and
 * reads the item's texts and the archive's attributes. An item without such a child is skipped,
 * but a fitting item with a missing or malformed part fails the whole feed. `select_update_item`
 * then compares versions only, and works on the list without changing it.
 */
#include "updater/appcast/appcast.h"

#include "system/find.h"
#include "system/unicode.h"
#include "updater/appcast/feed_document.h"
#include "updater/appcast/versions.h"

#include <algorithm>
#include <charconv>

namespace updater {
namespace {

using enum UpdateError::Kind;
using Space = FeedElement::Space;

// Passed as `space`, it accepts a child of that name in any namespace.
constexpr std::optional<Space> any_space;

FeedElement const* first_child(FeedItem const& item, std::string_view name, std::optional<Space> space)
{
    return first_where(
        item, [&](FeedElement const& child) { return child.name == name && (!space || child.space == space); });
}

/// The trimmed text of the first child with that name. An empty text counts as missing.
std::optional<std::string> text_of(FeedItem const& item, std::string_view name, std::optional<Space> space)
{
    // Only the first match is looked at. If it is blank, the text is missing, even if a second
    // child of that name has one.
    auto const* const child = first_child(item, name, space);
    auto const text = child && child->text ? unicode::trim(*child->text) : "";
    return text.empty() ? std::nullopt : std::optional<std::string>(text);
}

// An `artifact` must name the exact platform key. An `enclosure` may name the key or the family,
// so `windows` fits both Windows platforms, and without `os` it is taken to be for macOS. The
// comparison is case-sensitive.
bool describes_archive_for(FeedElement const& child, UpdatePlatform platform)
{
    auto const& facts = facts_of(platform);
    if (child.name == "artifact")
        return child.space == Space::Update && child.attribute("platform") == facts.key;
    auto const os = child.attribute("os").value_or(std::string(facts_of(UpdatePlatform::MacOs).key));
    return child.name == "enclosure" && (os == facts.key || os == facts.family);
}

// Only an absent attribute is an error here; an empty value passes on to the caller.
UpdateResult<std::string> required(FeedElement const& archive, std::string const& attribute)
{
    if (auto value = archive.attribute(attribute))
        return *std::move(value);
    return refuse(InvalidFeed, "artifact is missing " + attribute);
}

UpdateResult<std::uint64_t> read_length(std::string_view text)
{
    auto const invalid = [](std::string reason) { return refuse(InvalidFeed, "invalid enclosure length: " + reason); };
    if (text.empty())
        return invalid("cannot parse integer from empty string");
    // `from_chars` accepts no plus sign, so `+123` is read as 123. A lone `+` leaves nothing to
    // parse and ends as an invalid digit.
    if (text.starts_with('+'))
        text.remove_prefix(1);

    std::uint64_t length = 0;
    auto const [stop, error] = std::from_chars(text.begin(), text.end(), length);
    if (error == std::errc::result_out_of_range)
        return invalid("number too large to fit in target type");
    // The second condition refuses digits followed by something else, such as `5x`, which
    // `from_chars` would read as 5.
    if (error != std::errc{} || stop != text.end())
        return invalid("invalid digit found in string");
    return length;
}

UpdateResult<AppcastArtifact> read_artifact(FeedElement const& archive)
{
    auto const address = TRY(required(archive, "url"));
    auto const length_text = TRY(required(archive, "length"));
    auto const length = TRY(read_length(length_text));
    auto const signature = TRY(required(archive, "edSignature"));
    // Parsed after all required attributes are found, so a missing one is reported before a bad
    // address.
    auto const url = Url::parse(address);
    if (!url)
        return refuse(InvalidFeed, "invalid enclosure URL: " + url.error().text);
    return AppcastArtifact{*url, length, signature, archive.attribute("sha256")};
}

UpdateResult<AppcastItem> read_item(FeedItem const& item, FeedElement const& archive)
{
    auto const version = text_of(item, "version", Space::Appcast);
    if (!version)
        return refuse(InvalidFeed, "item is missing sparkle:version");
    // Either text stands in for the other, so an item needs just one of them.
    auto const title = text_of(item, "title", any_space);
    auto const short_version = text_of(item, "shortVersionString", Space::Appcast);
    if (!title && !short_version)
        return refuse(InvalidFeed, "item is missing a display version");

    auto const* const found = first_child(item, "description", any_space);
    auto const description = found ? *found : FeedElement{};
    // The default applies if there is no description or it has no text. A text of mere spaces is
    // trimmed to empty notes instead.
    auto const notes = description.text.value_or("Release notes are not available for this update.");
    auto artifact = TRY(read_artifact(archive));
    return AppcastItem{
        .title = title ? *title : *short_version,
        .display_version = short_version ? *short_version : *title,
        .version = *version,
        .minimum_system_version = text_of(item, "minimumSystemVersion", Space::Appcast),
        .notes = std::string(unicode::trim(notes)),
        .notes_format = description.attribute("format").value_or("plain-text"),
        .artifact = std::move(artifact),
    };
}

// An unknown system version or an item without a minimum counts as fitting. The minimum itself is
// enough: 7.0 fits a minimum of 7.
bool fits_system(AppcastItem const& item, std::optional<std::string> const& system_version)
{
    auto const& minimum = item.minimum_system_version;
    return !system_version || !minimum || compare_versions(*system_version, *minimum) >= 0;
}

} // namespace

UpdateResult<std::vector<AppcastItem>> parse_appcast(std::string_view feed, UpdatePlatform platform)
{
    auto const items = read_feed_items(feed);
    if (!items)
        return refuse(InvalidFeed, items.error().text);

    std::vector<AppcastItem> offers;
    for (auto const& item : *items) {
        // The first fitting child wins, in the order of the feed, whether it is an `artifact` or
        // an `enclosure`.
        auto const archive = std::ranges::find_if(
            item, [platform](FeedElement const& child) { return describes_archive_for(child, platform); });
        if (archive != item.end())
            offers.push_back(TRY(read_item(item, *archive)));
    }
    if (offers.empty())
        return refuse(NoArtifact, std::string(facts_of(platform).key));
    return offers;
}

AppcastItem const* select_update_item(std::vector<AppcastItem> const& items, std::string_view current_build,
                                      std::optional<std::string> const& system_version)
{
    AppcastItem const* choice = nullptr;
    for (auto const& item : items) {
        bool const eligible = compare_versions(item.version, current_build) > 0 && fits_system(item, system_version);
        // `>=` lets a later item replace an equal one: of 39 and 39.0, the second is chosen. The
        // result points into `items`, so the caller must keep that list alive and unchanged while
        // using it.
        if (eligible && (!choice || compare_versions(item.version, choice->version) >= 0))
            choice = &item;
    }
    return choice;
}

} // namespace updater
