/*
 * Makes a uniquely named folder under the system's temporary directory and deletes the whole tree
 * on destruction.
 */
#include "system/testing/temporary_folder.h"

#include "system/result.h"

#include <cstdlib>

TemporaryFolder::TemporaryFolder()
{
    auto pattern = (std::filesystem::temp_directory_path() / "ombrivantel-XXXXXX").string();
    // `mkdtemp` replaces the X characters in the buffer itself, so `pattern` holds the real name
    // afterwards.
    if (!mkdtemp(pattern.data()))
        panic("a temporary folder must be available");
    path_ = pattern;
}

TemporaryFolder::~TemporaryFolder()
{
    std::error_code ignored;
    // With an error code, a failed removal doesn't throw from the destructor.
    std::filesystem::remove_all(path_, ignored);
}
