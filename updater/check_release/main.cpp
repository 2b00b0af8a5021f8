// ombrivantel-check-release FEED ARCHIVE PUBLIC_KEY: checks a release as a client would, and prints the error if the
// release is invalid.
#include "system/files.h"
#include "system/service_profile.h"
#include "system/unicode.h"
#include "updater/download.h"
#include "updater/staging.h"

#include <fmt/core.h>

#include <cstdio>

namespace {

using namespace updater;

// Reads the feed from a file, so the limits that download_feed() sets for size and encoding are
// applied here again. Only the first of the parsed items is checked.
UpdateResult<AppcastItem> read_offer(Path const& feed)
{
    auto const text = TRY(at(feed, files::read_text(feed)));
    // A feed of exactly the largest size is still accepted.
    if (text.size() > largest_feed)
        return refuse(UpdateError::InvalidFeed, fmt::format("it is larger than {} bytes", largest_feed));
    if (!unicode::is_valid(text))
        return refuse(UpdateError::InvalidFeed, "it is not UTF-8");
    auto const items = TRY(parse_appcast(text, running_platform));
    // An address with another scheme, such as ftp, is a well-formed URL and gets this far, so the
    // scheme needs its own test.
    if (!items.front().artifact.url.is_web())
        return refuse(UpdateError::InvalidFeed, "only http and https addresses can be fetched");
    return items.front();
}

/// Unpacks the archive below the folder that holds it.
UpdateResult<> check_release(Path const& feed, Path const& archive, std::string const& public_key)
{
    auto const offer = TRY(read_offer(feed));
    // Staging gets just the key and the folder to work in; all other settings keep their defaults.
    UpdaterConfig const client{.public_key = public_key, .cache_directory = archive.parent_path()};
    auto const events = Channel<UpdateEvent>::unbounded();
    auto const staged = TRY(stage_update(client, offer, archive, events.sender, {}));
    // The profile is part of the update, so it can only be read once staging has unpacked it.
    auto const profile = ServiceProfile::read(staged.install_source / "resources" / ServiceProfile::file_name);
    if (!profile)
        return refuse(UpdateError::InvalidArtifact, profile.error().text);
    return {};
}

} // namespace

int main(int argument_count, char** arguments)
{
    // The count includes the program's name. Status 2 tells wrong usage from an invalid release,
    // which ends with EXIT_FAILURE.
    if (argument_count != 4)
        return 2;
    auto const checked = check_release(arguments[1], arguments[2], arguments[3]);
    if (!checked)
        fmt::print(stderr, "{}\n", checked.error().to_string());
    return checked ? EXIT_SUCCESS : EXIT_FAILURE;
}
