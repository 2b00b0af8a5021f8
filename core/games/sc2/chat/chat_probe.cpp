#include "core/games/sc2/chat/chat_probe.h"

#include "core/games/sc2/chat/diagnostics.h"
#include "core/games/sc2/chat/link.h"
#include "core/games/sc2/native/requests.h"
#include "system/decimal.h"
#include "system/trace.h"
#include "system/unicode.h"

namespace sc2::chat {
namespace {

/// Long enough for the sign-in's traffic to end, so that none of it is mistaken for an answer.
constexpr auto first_probe_delay = 20s;
constexpr auto probe_interval = 4s;

std::string list_text(ByteView commands)
{
    std::vector<std::string> texts;
    for (auto const command : commands)
        texts.push_back(std::to_string(command));
    return "[" + strings::join(texts, ", ") + "]";
}

} // namespace

void ChatProbe::start()
{
    auto const setting = link_.environment.get("OMBRIVANTEL_CHAT_PROBE").value_or("");
    for (auto const piece : strings::split(setting, ',')) {
        if (auto const command = strings::parse_decimal<std::uint8_t>(unicode::trim(piece)))
            candidates_.push_back(*command);
    }
    if (!candidates_.empty())
        trace_to_console(fmt::format("probe candidates {}, {}s apart", list_text(candidates_), probe_interval.count()));
    next_probe_at_ = link_.clock.now() + first_probe_delay;
}

CoreResult<> ChatProbe::send_if_due()
{
    if (sent_count_ == candidates_.size() || link_.clock.now() < next_probe_at_)
        return {};
    auto const command = candidates_[sent_count_++];
    next_probe_at_ = link_.clock.now() + probe_interval;

    auto const request = TRY(native::encode_empty_chat_request(command));
    trace_to_console(fmt::format("probe -> Chat/{} (empty payload, {} bytes)", command, request.size()));
    return link_.send(request);
}

void ChatProbe::note_route(InboundRoute route)
{
    if (seen_routes_.insert(route).second && sent_count_ > 0)
        trace_to_console(fmt::format("probe <- NEW inbound route slot={} command={} after sending Chat/{}",
                                     optional_text(route.service_slot), route.command_id,
                                     list_text(ByteView(candidates_).first(sent_count_))));
}

} // namespace sc2::chat
