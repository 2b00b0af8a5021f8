#include "picture_decoder/decode_apart.h"

#include "system/folders.h"
#include "system/process.h"
#include "system/unicode.h"

#include <fmt/core.h>

namespace picture_decoder {
namespace {

/// A timeout for a decoder that hangs without using processor time. The decoder itself limits its processor time.
constexpr auto longest_wait = 15s;

constexpr int refused = 1;
constexpr std::size_t longest_reason = 200;

} // namespace

Result<Reel> decode_apart(ByteView file, Extent extent, std::stop_token stop)
{
    auto program = TRY(Process::start({
        .program = folders::executable().replace_filename("ombrivantel-picture"),
        .arguments = {std::to_string(extent.width), std::to_string(extent.height), std::to_string(extent.frames)},
        .output = Command::Output::Piped,
        .errors = Command::Output::Discarded,
        .input_file = file,
    }));
    std::stop_callback const on_stop(std::move(stop), [&] { program.kill(); });

    auto const output = program.read_to_end(longest_written_reel(), longest_wait);
    if (!output)
        program.kill();
    auto const status = TRY(program.wait(longest_wait));
    if (output && status == refused)
        return fail(unicode::repaired(as_text(*output).substr(0, longest_reason)));
    if (!output || status != 0)
        return fail(fmt::format("the picture was too much for its decoder (status {})", status));
    return read_reel(*output, extent);
}

} // namespace picture_decoder
