#include "system/mapped_file.h"

#include "system/descriptor.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>

Result<MappedFile> MappedFile::open(Path const& path)
{
    // Without blocking, in case it is a pipe.
    auto const file = TRY(Descriptor::adopt(::open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK)));
    struct stat facts {};
    if (fstat(file.number(), &facts) != 0)
        return fail(os_error(errno));
    if (!S_ISREG(facts.st_mode))
        return fail(os_error(EINVAL));

    auto const size = static_cast<std::size_t>(facts.st_size);
    if (size == 0)
        return MappedFile(ByteView());
    auto const* const start = mmap(nullptr, size, PROT_READ, MAP_PRIVATE, file.number(), 0);
    if (start == MAP_FAILED)
        return fail(os_error(errno));
    return MappedFile({static_cast<std::uint8_t const*>(start), size});
}

MappedFile::~MappedFile()
{
    if (!bytes_.empty())
        munmap(const_cast<std::uint8_t*>(bytes_.data()), bytes_.size());
}
