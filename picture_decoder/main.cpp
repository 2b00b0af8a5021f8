// Decodes one picture for the client: ombrivantel-picture WIDTH HEIGHT FRAMES < FILE
//
// The program writes the frames to standard output. If decoding fails, it writes the reason and ends with status 1.

#include "picture_decoder/reel.h"
#include "system/descriptor.h"
#include "system/files.h"
#include "system/own_limits.h"
#include "system/strings.h"

#include <unistd.h>

namespace {

using namespace picture_decoder;

/// With the memory that the program needs to start, the total is less than 256 MiB.
constexpr std::size_t most_memory = 224 << 20;
constexpr auto most_time = 5s;

Result<Reel> decode_input(std::span<char*> arguments)
{
    TRY(limit_this_process(most_memory, most_time));
    auto const number = [&](std::size_t index) {
        return index < arguments.size() ? strings::parse_integer<std::uint16_t>(arguments[index]).value_or(0) : 0;
    };
    Extent const extent{number(1), number(2), static_cast<std::size_t>(number(3))};
    if (extent.width == 0 || extent.height == 0 || extent.frames == 0)
        return fail("usage: ombrivantel-picture WIDTH HEIGHT FRAMES < FILE\n");
    auto const file = TRY(files::read("/dev/stdin"));
    TRY(confine_this_process());
    return decode_reel(file, extent);
}

} // namespace

int main(int argument_count, char** arguments)
{
    auto const reel = decode_input(std::span(arguments, argument_count));
    auto const told = Descriptor(STDOUT_FILENO).write_all(reel ? write_reel(*reel) : to_bytes(reel.error().text));
    std::_Exit(reel && told ? 0 : 1);
}
