/*
 * Maps whole files for reading. `open` maps the file itself, while `open_copy` writes the mapped
 * bytes to a nameless file in the same folder and maps that one. No descriptor is kept, since a
 * mapping stays valid after its file is closed.
 */
#include "system/mapped_file.h"

#include "system/descriptor.h"
#include "system/files.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

namespace {

Result<ByteView> map(Descriptor const& file)
{
    struct stat facts {};
    if (fstat(file.number(), &facts) != 0)
        return fail(os_error(errno));
    // Folders, pipes and devices are refused, since `st_size` tells the length of the content only
    // for regular files.
    if (!S_ISREG(facts.st_mode))
        return fail(os_error(EINVAL));

    auto const size = static_cast<std::size_t>(facts.st_size);
    // `mmap` rejects a length of 0, so an empty file becomes an empty view, which the destructor
    // skips.
    if (size == 0)
        return ByteView();
    auto const* const start = mmap(nullptr, size, PROT_READ, MAP_PRIVATE, file.number(), 0);
    if (start == MAP_FAILED)
        return fail(os_error(errno));
    return ByteView(static_cast<std::uint8_t const*>(start), size);
}

/// Creates a file in the folder of `sibling` and removes its name, so that no other process can write to it.
Result<Descriptor> create_nameless(Path const& sibling)
{
    auto const name = files::temporary_beside(sibling);
    auto file = Descriptor::adopt(open(name.c_str(), O_RDWR | O_CREAT | O_EXCL | O_CLOEXEC, 0600));
    // The content remains until the last descriptor and mapping are gone.
    unlink(name.c_str());
    return file;
}

} // namespace

Result<MappedFile> MappedFile::open(Path const& path)
{
    // O_NONBLOCK, since opening a pipe would block.
    auto const file = TRY(Descriptor::adopt(::open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK)));
    return MappedFile(TRY(map(file)));
}

Result<MappedFile> MappedFile::open_copy(Path const& path)
{
    // Calls the member function, not the system call.
    auto const original = TRY(open(path));
    auto const copy = TRY(create_nameless(path));
    TRY(copy.write_all(original.bytes()));
    return MappedFile(TRY(map(copy)));
}

MappedFile::~MappedFile()
{
    // A moved-from object is empty, so each mapping is released only once.
    if (!bytes_.empty())
        munmap(const_cast<std::uint8_t*>(bytes_.data()), bytes_.size());
}
