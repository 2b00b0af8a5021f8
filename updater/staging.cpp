#include "updater/staging.h"

#include "updater/contents.h"
#include "updater/unpack.h"
#include "updater/verification.h"
#include "updater/working_folders.h"

namespace updater {
namespace {

UpdateResult<Path> unpack_application(ByteView archive, Path const& folder, UpdatePlatform platform,
                                      EventSender const& events, std::stop_token cancel)
{
    ProgressReporter<UpdateEvent::Extracting> report(events);
    TRY(make_folder(folder));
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
    auto const application = unpack_application(content.bytes(), folder, config.platform, events, std::move(cancel));
    if (!application) {
        remove_staging_folder(folder, config.cache_directory);
        return fail(application.error());
    }
    TRY(check_update_contents(*application, config.platform, config.public_key));
    events.send({UpdateEvent::Ready{}});
    return StagedUpdate{item, archive, folder, *application};
}

} // namespace updater
