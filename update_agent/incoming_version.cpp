/*
 * Installs a release in two halves around the end of the running client. `unpack` takes the lock,
 * then verifies, unpacks and checks the files in `versions/incoming~` and carries over the service
 * profile. The object it returns holds the lock until `activate` renames the application to its
 * final folder and writes the manifest. Each half reads the manifest itself, and `incoming~` is
 * removed after a failure as well as at the end.
 */
#include "update_agent/incoming_version.h"

#include "system/files.h"
#include "system/new_file.h"
#include "update_agent/kept_profile.h"
#include "updater/contents.h"
#include "updater/manifest.h"
#include "updater/unpack.h"
#include "updater/verification.h"
#include "updater/working_folders.h"

#include <fmt/core.h>

namespace update_agent {
namespace {

using namespace updater;
using enum UpdateError::Kind;

/// The folder of an unfinished installation. Names of version folders never contain "~".
Path incoming_folder(Path const& root)
{
    // Lies beside the final folders, so that moving the application in is a single rename. The
    // name is the same for each update, so only the holder of the lock may touch it.
    return root / versions_folder / "incoming~";
}

void discard_incoming(Path const& root)
{
    remove_staging_folder(incoming_folder(root), root / versions_folder);
}

// Doesn't wait for another agent: a lock that is taken gives an error at once. A relative path is
// refused too, with the same message as a missing manifest.
UpdateResult<FileLock> claim_installation(Path const& root)
{
    if (!root.is_absolute() || !files::exists(root / manifest_file))
        return refuse(Install, fmt::format("{} is no installation: it has no {}", root.string(), manifest_file));
    auto lock = TRY(at(root, FileLock::take_if_free(root)));
    if (!lock)
        return refuse(Install, "another update is being installed");
    return *std::move(lock);
}

// The address is left empty because the archive is a local file here. The caller unpacks from the
// returned bytes and doesn't open the path again.
UpdateResult<MappedFile> verify_archive(InstallPlan const& plan)
{
    auto const& [url, length, signature, sha256] = plan.artifact;
    return verify_update_signature(plan.archive_path, {{}, length, signature, sha256}, plan.public_key);
}

/// The client to fall back on after the update: the active one or, after a rollback, the previous one, since the active
/// one is broken.
std::string former_client(CurrentVersion const& manifest, Path const& root, Path const& running_client)
{
    auto const launcher = root / facts_of(running_platform).file_of(program::launcher);
    auto const previous = validate_executable_path(manifest.previous_executable.value_or(""), launcher);
    std::error_code missing;
    // If either file can't be examined, `equivalent` reports an error and returns false, and the
    // active client counts as the former one.
    bool const rolled_back = previous && equivalent(*previous, running_client, missing);
    return rolled_back ? *manifest.previous_executable : manifest.executable;
}

/// Fails if `folder` can't be emptied first, so that files of a killed agent never mix with the new ones.
UpdateResult<Path> unpack_application(InstallPlan const& plan, Path const& folder)
{
    auto const archive = TRY(verify_archive(plan));
    std::error_code error;
    remove_all(folder, error);
    TRY(at(folder, error));
    TRY(make_folder(folder));
    TRY(unpack_archive(archive.bytes(), folder, running_platform));
    auto const application = TRY(find_application_dir(folder, running_platform));
    TRY(check_update_contents(application, running_platform, plan.public_key));
    return application;
}

UpdateResult<Path> prepare_application(InstallPlan const& plan, Path const& root, Path const& running_client)
{
    auto const manifest = TRY(read_manifest(root));
    auto const application = TRY(unpack_application(plan, incoming_folder(root)));
    auto const former = root / former_client(manifest, root, running_client);
    // Comes after the checks and writes only into the incoming folder, so a failure here leaves
    // the installed versions as they were.
    TRY(keep_service_profile(former.parent_path() / "resources", application / "resources"));
    return application;
}

// An error of the walk ends the loop and is reported after it. The folder itself is flushed last,
// since the walk yields only what is below it.
UpdateResult<> flush_tree(Path const& folder)
{
    std::error_code error;
    for (std::filesystem::recursive_directory_iterator walk(folder, error); !error && walk != end(walk);
         walk.increment(error))
        TRY(at(walk->path(), flush_to_disk(walk->path())));
    TRY(at(folder, error));
    return at(folder, flush_to_disk(folder));
}

/// Returns a folder name that isn't taken, because an existing folder may hold the only client that works.
std::string free_name(std::string const& wanted, Path const& versions)
{
    auto name = wanted;
    // If `0.1.37` is taken, the result is `0.1.37-2`, then `0.1.37-3`. The lock keeps other agents
    // from taking the name before the rename.
    for (int number = 2; files::exists(versions / name); ++number)
        name = fmt::format("{}-{}", wanted, number);
    return name;
}

UpdateResult<> move_in(Path const& application, std::string const& wanted_name, Path const& root,
                       Path const& running_client)
{
    auto const manifest = TRY(read_manifest(root));
    auto const versions = root / versions_folder;
    auto const name = free_name(wanted_name, versions);
    // The order matters if the power fails: the files must be on disk before the rename, and the
    // renamed folder before the manifest that points to it.
    TRY(flush_tree(application));
    TRY(at(versions / name, files::rename(application, versions / name)));
    TRY(at(versions, flush_to_disk(versions)));

    auto const client = Path(versions_folder) / name / facts_of(running_platform).file_of(program::client);
    return write_manifest({.executable = client, .previous_executable = former_client(manifest, root, running_client)},
                          root);
}

} // namespace

UpdateResult<IncomingVersion> IncomingVersion::unpack(InstallPlan const& plan, Path const& running_client)
{
    if (plan.platform != facts_of(running_platform).key)
        return refuse(Install, "the update is for " + plan.platform);
    Path const root = plan.install_target;
    auto name = TRY(file_name_for(plan.version));
    // An error up to this point returns without `discard_incoming`, since the folder may belong to
    // the agent that holds the lock. From here on it is ours to remove.
    auto lock = TRY(claim_installation(root));

    auto application = prepare_application(plan, root, running_client);
    if (!application) {
        discard_incoming(root);
        return fail(application.error());
    }
    return IncomingVersion(std::move(lock), root, std::move(name), *application);
}

UpdateResult<> IncomingVersion::activate(Path const& running_client) &&
{
    // Taking the lock out of the object releases it when this call returns, whatever the outcome,
    // and not before `incoming~` is removed.
    auto const lock = std::move(lock_);
    auto const moved = move_in(application_, name_, root_, running_client);
    discard_incoming(root_);
    return moved;
}

} // namespace update_agent
