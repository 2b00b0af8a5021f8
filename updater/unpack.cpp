/*
 * Unpacks a ZIP archive from memory, entry by entry in the archive's order. open_zip wraps the
 * bytes for libzip, then Unpacker makes two passes: the first adds up sizes for the progress
 * report, the second checks the name and mode of an entry before it creates a folder or copies a
 * file. The first failure, or a stop request, ends the second pass. libzip reads from the caller's
 * bytes throughout, and the name check searches them too.
 */
#include "updater/unpack.h"

#include "system/new_file.h"
#include "updater/relative_path.h"
#include "updater/working_folders.h"

#include <fmt/core.h>
#include <zip.h>

#include <memory>

namespace updater {
namespace {

using enum UpdateError::Kind;
using Zip = std::unique_ptr<zip_t, decltype(&zip_discard)>;
using Entry = std::unique_ptr<zip_file_t, decltype(&zip_fclose)>;

// 131072 bytes, the most that copy reads between two checks for cancellation.
constexpr std::size_t piece_size = 128 << 10;
constexpr std::uint32_t link_bits = 0120000;
constexpr std::uint32_t run_bits = 0111;

/// The returned archive refers to `bytes`, which must outlive it.
UpdateResult<Zip> open_zip(ByteView bytes)
{
    zip_error_t error;
    zip_error_init(&error);
    // The 0 tells libzip not to free the buffer, which belongs to the caller.
    auto* const source = zip_source_buffer_create(bytes.data(), bytes.size(), 0, &error);
    Zip zip(source ? zip_open_from_source(source, ZIP_RDONLY, &error) : nullptr, zip_discard);
    // Copied before zip_error_fini, which frees the message.
    std::string const problem = zip_error_strerror(&error);
    zip_error_fini(&error);
    if (zip)
        return zip;
    // A failed zip_open_from_source leaves the source with the caller. Null is allowed here.
    zip_source_free(source);
    return refuse(InvalidArtifact, "open ZIP: " + problem);
}

/// Returns the path to unpack an entry to. Resolves each ".." here, so that the file system never sees one.
UpdateResult<Path> place_of(std::string_view name, Path const& folder)
{
    auto const components = relative_components(name);
    if (!components)
        return fail(UpdateError::unsafe_path(name));
    Path below;
    for (auto const component : *components) {
        // With nothing left to go up from, ".." would leave the folder. "a/../b" becomes "b", but
        // "a/../../b" fails at its second "..".
        if (component == ".." && below.empty())
            return fail(UpdateError::unsafe_path(name));
        below = component == ".." ? below.parent_path() : below / component;
    }
    return folder / below;
}

// Serves a single run, because done_ and total_ are never reset.
class Unpacker {
public:
    Unpacker(ByteView archive, Zip zip, UpdatePlatform platform, std::stop_token cancel, UnpackProgress report)
        : archive_(archive), zip_(std::move(zip)), platform_(platform), cancel_(std::move(cancel)),
          report_(std::move(report))
    {}

    UpdateResult<> unpack_into(Path const& folder)
    {
        auto const count = static_cast<zip_uint64_t>(zip_get_num_entries(zip_.get(), 0));
        for (zip_uint64_t index = 0; index < count; ++index)
            if (zip_stat_t facts; zip_stat_index(zip_.get(), index, 0, &facts) == 0)
                total_ += facts.size;
        // Tells the receiver the total before the first piece. An archive of empty files gets no
        // other report.
        report_(0, total_);
        for (zip_uint64_t index = 0; index < count; ++index)
            TRY(unpack_entry(index, folder));
        return {};
    }

private:
    UpdateResult<> unpack_entry(zip_uint64_t index, Path const& folder)
    {
        // Folder entries never reach the check in copy, so they need this one.
        if (cancel_.stop_requested())
            return refuse(Cancelled);
        Entry const entry(zip_fopen_index(zip_.get(), index, 0), zip_fclose);
        if (!entry)
            return fail(UpdateError::zip_entry(zip_strerror(zip_.get())));
        auto const name = TRY(name_of(index));
        auto const target = TRY(place_of(name, folder));
        auto const mode = mode_of(index);
        // Both bits must match, because a regular file shares one of them: 0100644 & 0120000 is
        // 0100000.
        if ((mode & link_bits) == link_bits)
            return refuse(InvalidArtifact,
                          fmt::format("{} update archive contains a symbolic link", facts_of(platform_).system_name));

        if (name.ends_with('/') || name.ends_with('\\'))
            return make_folder(target);
        // An archive may list a file without an entry for its folder, or before it.
        TRY(make_folder(target.parent_path()));
        // One run bit is enough: 0744 & 0111 is 0100, so Program; 0644 gives 0, so Data.
        return copy(entry, target, mode & run_bits ? NewFile::Use::Program : NewFile::Use::Data);
    }

    UpdateResult<std::string_view> name_of(zip_uint64_t index) const
    {
        auto const* const name = zip_get_name(zip_.get(), index, ZIP_FL_ENC_GUESS);
        // The search below needs the stored bytes, since a name converted to UTF-8 may not occur
        // in the archive.
        auto const* const undecoded = zip_get_name(zip_.get(), index, ZIP_FL_ENC_RAW);
        if (!name || !undecoded)
            return fail(UpdateError::zip_entry(zip_strerror(zip_.get())));
        // libzip returns a NUL in a name as a space. The name with the space then doesn't occur in the archive's bytes.
        if (std::string_view(name).find(' ') != std::string_view::npos &&
            as_text(archive_).rfind(undecoded) == std::string_view::npos)
            return fail(UpdateError::unsafe_path(name));
        // The view points into memory of libzip and is valid only while zip_ is open.
        return name;
    }

    /// The Unix mode of the entry, or 0 if the archive was made on another system.
    std::uint32_t mode_of(zip_uint64_t index) const
    {
        // If the call below fails, this default makes the mode 0: neither a link nor a program.
        zip_uint8_t host = ZIP_OPSYS_DOS;
        zip_uint32_t attributes = 0;
        zip_file_get_external_attributes(zip_.get(), index, 0, &host, &attributes);
        // Unix hosts keep the mode in the upper half: 0x81ED0000 gives 0x81ED, which is 0100755.
        return host == ZIP_OPSYS_UNIX ? attributes >> 16 : 0;
    }

    /// Reads up to the end of the entry, because only the read that finds the end checks the CRC.
    UpdateResult<> copy(Entry const& entry, Path const& target, NewFile::Use use)
    {
        auto const file = TRY(at(target, NewFile::create_anew(target, use)));
        while (!cancel_.stop_requested()) {
            auto const count = zip_fread(entry.get(), piece_.data(), piece_.size());
            if (count < 0)
                return fail(UpdateError::io_at(target, {.text = zip_file_strerror(entry.get())}));
            if (count == 0)
                return {};
            TRY(at(target, file.write(ByteView(piece_).first(count))));
            report_(done_ += count, total_);
        }
        // Also reached when the stop request comes after the last piece but before the read that
        // finds the end.
        return refuse(Cancelled);
    }

    ByteView archive_;
    Zip zip_;
    UpdatePlatform platform_;
    std::stop_token cancel_;
    UnpackProgress report_;
    Bytes piece_ = Bytes(piece_size);
    std::uint64_t done_ = 0;
    std::uint64_t total_ = 0;
};

} // namespace

UpdateResult<> unpack_archive(ByteView archive, Path const& folder, UpdatePlatform platform, std::stop_token cancel,
                              UnpackProgress report)
{
    auto zip = TRY(open_zip(archive));
    return Unpacker(archive, std::move(zip), platform, std::move(cancel), std::move(report)).unpack_into(folder);
}

} // namespace updater
