#include "core/games/sc2/native/records/reading/reading.h"

#include <algorithm>

namespace sc2::layout {

CoreResult<void> Reading::text(std::string& text, TextForm const& form)
{
    auto const length = form.min_bytes + TRY(reader_.read_bits(form.length_bits));
    TRY(form.check_length(length));
    auto const received = as_text(TRY(reader_.view_byte_aligned(length)));
    TRY(form.check_content(received));
    text = received;
    return {};
}

CoreResult<void> Reading::bytes(std::span<std::uint8_t> bytes)
{
    std::ranges::copy(TRY(reader_.view_byte_aligned(bytes.size())), bytes.begin());
    return {};
}

CoreResult<void> Reading::club_list(NativeProtocol const& protocol, TypeId type, std::vector<ClubSummary>& clubs,
                                    ClubListEnd end, NoTrace)
{
    clubs = TRY(read_club_list(protocol, type, reader_, end)).clubs;
    return {};
}

CoreResult<void> Reading::club_list(NativeProtocol const& protocol, TypeId type, std::vector<ClubSummary>& clubs,
                                    ClubListEnd end, TraceSink& sink)
{
    auto scan = TRY(read_club_list(protocol, type, reader_, end));
    trace_club_list(scan, {sink.start(), position()}, sink);
    clubs = std::move(scan.clubs);
    return {};
}

bool Reading::read_plainly(NativeProtocol const& protocol, TypeId id, Unused&)
{
    auto const type = protocol.metadata().resolved_type(id);
    return type && (*type)->kind == NativeTypeKind::Struct && (*type)->members.empty() && !(*type)->members_unknown;
}

std::optional<std::uint64_t> Reading::read_unsigned(NativeProtocol const& protocol, TypeId id, std::uint64_t largest)
{
    auto const type = protocol.metadata().resolved_type(id);
    if (!type || (*type)->kind != NativeTypeKind::Integer || !(*type)->range)
        return std::nullopt;

    auto ahead = reader_;
    auto const number = bsn::read_ranged_integer(ahead, *(*type)->range);
    if (!number || *number < 0 || *number > largest)
        return std::nullopt;
    reader_ = ahead;
    return static_cast<std::uint64_t>(*number);
}

} // namespace sc2::layout
