/*
 * Reads, writes and removes files and turns failures into results. Atomic writes share one path:
 * create the folder, write and flush a temporary file in it, publish that file under the target's
 * name by rename or link, then unlink the temporary name. That name contains the process id, by
 * which a later sweep recognises leftovers of dead processes. The one piece of shared state is the
 * counter that keeps names within a process distinct.
 */
#include "system/files.h"

#include "system/descriptor.h"
#include "system/strings.h"

#include <fmt/core.h>

#include <atomic>
#include <cerrno>
#include <csignal>
#include <fcntl.h>
#include <unistd.h>

namespace files {
namespace {

Result<> check(int status)
{
    if (status != 0)
        return fail(os_error(errno));
    return {};
}

Result<Descriptor> open(Path const& path, int flags, Access access = Access::Everyone)
{
    return Descriptor::adopt(::open(path.c_str(), flags | O_CLOEXEC, access == Access::OwnerOnly ? 0600 : 0666));
}

template <class Buffer>
Result<Buffer> read_all(Path const& path)
{
    // The file's size is never asked for; the buffer doubles until a read returns 0. For 5000
    // bytes it grows from 4096 to 8192 and is cut to 5000 at the end. It always has room before a
    // read, so 0 can't mean a full buffer.
    constexpr std::size_t first_guess = 4096;
    auto const file = TRY(open(path, O_RDONLY));
    Buffer content;
    for (std::size_t size = 0;;) {
        if (size == content.size())
            content.resize(std::max(first_guess, 2 * size));
        auto const count =
            TRY(file.read({reinterpret_cast<std::uint8_t*>(content.data()) + size, content.size() - size}));
        size += count;
        if (count == 0) {
            content.resize(size);
            return content;
        }
    }
}

bool is_abandoned_temporary(Path const& file)
{
    if (!file.filename().string().starts_with('.') || file.extension() != ".tmp")
        return false;
    // For ".key.4242-0.tmp" the stem is ".key.4242-0" and its extension ".4242-0". The dash is at
    // index 5, so the four characters from index 1 give 4242.
    auto const mark = file.stem().extension().string();
    auto const dash = mark.find('-');
    auto const writer = dash == mark.npos ? std::nullopt : strings::parse_integer<pid_t>(mark.substr(1, dash - 1));
    // An absent number compares as less than 0. Zero and negative ids must not reach `kill`, where
    // they address groups of processes. Signal 0 merely probes, and an error other than `ESRCH`
    // means that the process exists, so its file stays.
    return writer > 0 && kill(*writer, 0) != 0 && errno == ESRCH;
}

using Publish = int (*)(char const* from, char const* to);

Result<void, WriteFailure> write_flushed(Path const& path, ByteView bytes, Access access)
{
    ::unlink(path.c_str()); // May be left by a crashed process that had the same id.
    // Exclusive creation guarantees a new file, so `access` takes effect; an existing file would
    // keep its own permissions.
    auto const file = open(path, O_WRONLY | O_CREAT | O_EXCL, access);
    if (!file)
        return fail(WriteFailure{file.error(), WriteStep::Create});
    // The flush must precede publishing, or a crash could leave the target's name on incomplete
    // content.
    if (auto const written = file->write_all(bytes).and_then([&] { return check(fsync(file->number())); }); !written)
        return fail(WriteFailure{written.error(), WriteStep::Write});
    return {};
}

/// Writes a temporary file beside the target, which `publish` then renames or links to the target's name.
Result<void, WriteFailure> write_beside(Path const& target, ByteView bytes, Access access, Publish publish)
{
    TRY(make_folder_for(target));
    auto const temporary = temporary_beside(target);
    auto result = write_flushed(temporary, bytes, access);
    // The unlink below follows success and failure alike. After a rename the temporary name is
    // already gone; after a link it is a second name for the published file.
    if (result && publish(temporary.c_str(), target.c_str()) != 0)
        result = fail(WriteFailure{os_error(errno), WriteStep::Replace});
    ::unlink(temporary.c_str());
    return result;
}

} // namespace

Path temporary_beside(Path const& target)
{
    static std::atomic<unsigned> next_number;
    // For "a/key" in process 4242 the first name is "a/.key.4242-0.tmp". The process id separates
    // processes, the counter threads.
    return target.parent_path() / fmt::format(".{}.{}-{}.tmp", target.filename().string(), getpid(), next_number++);
}

Result<Bytes> read(Path const& path)
{
    return read_all<Bytes>(path);
}

Result<std::string> read_text(Path const& path)
{
    return read_all<std::string>(path);
}

Result<SecretBuffer> read_secret(Path const& path)
{
    return read_all<SecretBuffer>(path);
}

Result<void, WriteFailure> make_folder_for(Path const& file)
{
    std::error_code error;
    // `create_directories` returns false for a folder that already exists, so its result is
    // dropped and `error` decides. A bare file name has no folder to create.
    if (file.has_parent_path() && (std::filesystem::create_directories(file.parent_path(), error), error))
        return fail(WriteFailure{os_error(error.value()), WriteStep::MakeFolder});
    return {};
}

Result<void, WriteFailure> replace_in_steps(Path const& path, ByteView bytes, Access access)
{
    return write_beside(path, bytes, access, ::rename);
}

Result<> replace(Path const& path, ByteView bytes, Access access)
{
    TRY(replace_in_steps(path, bytes, access));
    return {};
}

Result<> create_once(Path const& path, ByteView bytes, Access access)
{
    auto const link_if_new = [](char const* from, char const* to) {
        // Unlike a rename, `link` never overwrites. Whoever loses the race gets `EEXIST`, which
        // counts as success and keeps the winner's content.
        return ::link(from, to) == 0 || errno == EEXIST ? 0 : -1;
    };
    TRY(write_beside(path, bytes, access, link_if_new));
    return {};
}

Result<> append(Path const& path, ByteView bytes)
{
    // With `O_APPEND` the kernel moves to the end at each write, so several writers don't
    // overwrite each other's data.
    auto const file = TRY(open(path, O_WRONLY | O_CREAT | O_APPEND));
    return file.write_all(bytes);
}

Result<> remove(Path const& path)
{
    return check(::unlink(path.c_str()) == 0 || errno == ENOENT ? 0 : -1);
}

Result<> remove_folder(Path const& folder)
{
    std::error_code error;
    std::filesystem::remove_all(folder, error);
    if (error)
        return fail(os_error(error.value()));
    return {};
}

void sweep_temporaries(Path const& folder)
{
    using Walk = std::filesystem::recursive_directory_iterator;
    std::error_code error;
    for (Walk walk(folder, std::filesystem::directory_options::skip_permission_denied, error); !error && walk != Walk();
         walk.increment(error)) {
        // Direct entries have depth 0 and may be entered. Entries at depth 1 are examined but not
        // entered.
        if (walk.depth() > 0)
            walk.disable_recursion_pending();
        if (is_abandoned_temporary(walk->path()))
            ::unlink(walk->path().c_str());
    }
}

Result<> rename(Path const& from, Path const& to)
{
    return check(::rename(from.c_str(), to.c_str()));
}

bool exists(Path const& path)
{
    return access(path.c_str(), F_OK) == 0;
}

} // namespace files
