#include "core/inspect/inspect.h"

#include "core/games/sc2/native/protocol.h"
#include "core/inspect/bgs_message.h"
#include "core/inspect/http_message.h"
#include "core/inspect/native_record.h"
#include "system/overloaded.h"

namespace inspect {

std::vector<InspectedRecord> inspected_records_since(std::optional<std::uint64_t> sequence, CaptureStore const& store)
{
    std::vector<InspectedRecord> records;
    for (auto& captured : store.records_since(sequence)) {
        if (auto record = inspect_traffic(std::move(captured), sc2::NativeProtocol::builtin()))
            records.push_back(*std::move(record));
    }
    return records;
}

std::optional<InspectedRecord> inspect_traffic(CapturedRecord captured, sc2::NativeProtocol const& protocol)
{
    auto record = std::visit(Overloaded{
                                 [&](NativeCapture& native) { return inspect_native(std::move(native), protocol); },
                                 [](BgsCapture& bgs) { return std::optional(inspect_bgs(std::move(bgs))); },
                                 [](HttpCapture& http) { return std::optional(inspect_http(http)); },
                             },
                             captured.traffic);
    if (record) {
        record->sequence = captured.sequence;
        record->captured_at_ms = captured.captured_at_ms;
    }
    return record;
}

} // namespace inspect
