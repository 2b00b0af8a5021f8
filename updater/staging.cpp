#include "updater/staging.h"

#include "updater/contents.h"
#include "updater/unpack.h"
#include "updater/verification.h"
#include "updater/working_folders.h"

namespace updater {
namespace {

/// Removes the staging folders that no running client has locked. Update agents don't need these folders, since they
/// unpack the archive again.
void remove_abandoned_folders(Path const& staging)
{
    std::error_code error;
    for (std::filesystem::directory_iterator entry(staging, error); !error && entry != end(entry);
         entry.increment(error))
        if (FileLock::take_if_free(entry->path()).value_or(std::nullopt))
            remove_staging_folder(entry->path(), staging);
}

UpdateResult<FileLock> make_locked_folder(Path const& folder)
{
    auto const staging = folder.parent_path();
    TRY(make_folder(staging));
    // Until the new folder is locked, another client would take it for an abandoned one.
    auto const staging_lock = TRY(at(staging, FileLock::wait_for(staging)));
    remove_abandoned_folders(staging);
    TRY(make_folder(folder));
    return at(folder, FileLock::wait_for(folder));
}

UpdateResult<Path> unpack_application(ByteView archive, Path const& folder, UpdatePlatform platform,
                                      EventSender const& events, std::stop_token cancel)
{
    ProgressReporter<UpdateEvent::Extracting> report(events);
    TRY(unpack_archive(archive, folder, platform, std::move(cancel), std::ref(report)));
    report.finish();
    return find_application_dir(folder, platform);
}

} // namespace

UpdateResult<StagedUpdate> stage_update(UpdaterConfig const& config, AppcastItem const& item, Path const& archive,
                                        EventSender const& events, std::stop_token cancel)
{
    if (cancel.stop_requested())
        return refuse(UpdateError::Cancelled);
    auto const build = TRY(file_name_for(item.version));
    auto const content = TRY(verify_update_signature(archive, item.artifact, config.public_key));
    auto const folder = config.cache_directory / staging_folder / (build + "-" + random_hex_id());
    auto folder_lock = TRY(make_locked_folder(folder));
    auto const application = unpack_application(content.bytes(), folder, config.platform, events, std::move(cancel));
    if (!application) {
        remove_staging_folder(folder, config.cache_directory);
        return fail(application.error());
    }
    TRY(check_update_contents(*application, config.platform, config.public_key));
    events.send({UpdateEvent::Ready{}});
    return StagedUpdate{item, archive, folder, *application, std::move(folder_lock)};
}

} // namespace updater
