#include "system/new_file.h"

#include "system/files.h"

#include <cerrno>
#include <fcntl.h>
#include <unistd.h>

Result<NewFile> NewFile::create(Path const& path, Use use)
{
    auto const mode = use == Use::Program ? 0755 : 0644;
    return NewFile(TRY(Descriptor::adopt(open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, mode))));
}

Result<NewFile> NewFile::create_anew(Path const& path, Use use)
{
    TRY(files::remove(path));
    return create(path, use);
}

Result<> flush_to_disk(Path const& path)
{
    auto const file = TRY(Descriptor::adopt(open(path.c_str(), O_RDONLY | O_CLOEXEC)));
    if (fsync(file.number()) != 0)
        return fail(os_error(errno));
    return {};
}
