#pragma once

#include "system/descriptor.h"
#include "system/path.h"

/// A new file that is written piece by piece.
class NewFile {
public:
    enum class Use { Data, Program };

    /// Fails if the path exists, so it never writes through a link.
    static Result<NewFile> create(Path const&, Use = Use::Data);
    /// Removes an existing file of that name first.
    static Result<NewFile> create_anew(Path const&, Use = Use::Data);

    Result<> write(ByteView bytes) const { return file_.write_all(bytes); }

private:
    explicit NewFile(Descriptor file) : file_(std::move(file)) {}

    Descriptor file_;
};

/// Returns once a file's content, or a folder's list of names, would survive a power failure.
Result<> flush_to_disk(Path const&);
