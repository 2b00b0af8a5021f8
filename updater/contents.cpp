/*
 * Finds the client's program in an unpacked update and checks that the programs beside and below
 * it are present and signed. Both public functions list files with the same walk, which passes
 * over links and stops at the first error instead of returning a partial list. The folder that the
 * search returns is the kind of folder that the check expects.
 */
#include "updater/contents.h"

#include "system/ed25519.h"
#include "system/mapped_file.h"
#include "system/strings.h"
#include "updater/verification.h"

#include <fmt/core.h>

#include <algorithm>

namespace updater {
namespace {

using enum UpdateError::Kind;
namespace fs = std::filesystem;

// A file directly in the unpacked folder has depth 1, so depth 4 means three folders above the
// client.
constexpr int deepest_client = 4;
constexpr int any_depth = std::numeric_limits<int>::max();

/// Lists regular files depth first, without following links. Files directly in `folder` have depth 1.
UpdateResult<std::vector<Path>> plain_files_in(Path const& folder, int greatest_depth)
{
    std::vector<Path> files;
    std::error_code error;
    // Names the place in the error message. It starts with the folder itself, in case that can't
    // be opened.
    auto reached = folder;
    for (fs::recursive_directory_iterator walk(folder, error); !error && walk != end(walk); walk.increment(error)) {
        reached = walk->path();
        // The iterator counts from 0, hence the addition. A folder at the greatest depth is seen
        // but not entered; with any_depth the two are never equal.
        if (walk.depth() + 1 == greatest_depth)
            walk.disable_recursion_pending();
        // Looks at the entry itself and not at the target of a link, so a link to a regular file
        // isn't listed.
        if (is_regular_file(walk->symlink_status(error)))
            files.push_back(reached);
        // Leaves before the loop advances, because a successful increment() would clear the error.
        if (error)
            break;
    }
    if (error)
        return refuse(InvalidArtifact,
                      fmt::format("IO error for operation on {}: {}", reached.string(), os_error(error.value()).text));
    return files;
}

// A missing file is not a regular one, so it gives false rather than an error. The permission that
// counts is the owner's.
bool can_be_run(Path const& file)
{
    std::error_code ignored;
    auto const facts = status(file, ignored);
    return is_regular_file(facts) && (facts.permissions() & fs::perms::owner_exec) != fs::perms::none;
}

Result<> check_detached_signature(Path const& program, ByteView key)
{
    auto const signature = TRY(MappedFile::open(program.string() + ".sig"));
    auto const content = TRY(MappedFile::open(program));
    // A wrong signature gets a system error code too, so the message in verify_code_signature()
    // can show a code for this case as well as for a file that can't be opened.
    if (crypto::ed25519::verify(key, content.bytes(), signature.bytes()) != crypto::ed25519::Verdict::Valid)
        return fail(os_error(EKEYREJECTED));
    return {};
}

UpdateResult<> verify_code_signature(Path const& program, PlatformFacts const& platform, ByteView key)
{
    if (auto const checked = check_detached_signature(program, key); !checked)
        return refuse(InvalidArtifact, fmt::format("{} does not have a valid {} signature (0x{:08x})", program.string(),
                                                   platform.signature_name, checked.error().code));
    return {};
}

} // namespace

UpdateResult<Path> find_application_dir(Path const& unpacked, UpdatePlatform platform)
{
    auto const client = facts_of(platform).file_of(program::client);
    auto const files = TRY(plain_files_in(unpacked, deepest_client));
    // The order of entries within a folder is unspecified, so with several matches any of them may
    // be returned.
    for (auto const& file : files)
        if (strings::equal_ignoring_ascii_case(file.filename().string(), client))
            return file.parent_path();
    return refuse(ApplicationNotFound, unpacked);
}

UpdateResult<> check_update_contents(Path const& application_dir, UpdatePlatform platform, std::string_view public_key)
{
    auto const& facts = facts_of(platform);
    std::vector<Path> programs;
    for (auto const name : {program::client, program::launcher, program::agent})
        programs.push_back(application_dir / facts.file_of(name));
    // Comes before the signatures, so that an incomplete update is reported as such and not as a
    // missing signature file.
    if (!std::ranges::all_of(programs, can_be_run))
        return refuse(InvalidArtifact, fmt::format("{} update is missing its application, launcher, or updater agent",
                                                   facts.system_name));

    // Later versions may contain programs that this version doesn't know.
    auto const files = TRY(plain_files_in(application_dir, any_depth));
    // The walk starts from the same folder as the paths above, so equal files have equal paths,
    // and the required programs aren't verified twice.
    for (auto const& file : files)
        if (can_be_run(file) && std::ranges::count(programs, file) == 0)
            programs.push_back(file);

    // Decoded once for all programs; an unusable key fails here, before any signature is read.
    auto const key = TRY(decode_public_key(public_key));
    for (auto const& program : programs)
        TRY(verify_code_signature(program, facts, key));
    return {};
}

} // namespace updater
