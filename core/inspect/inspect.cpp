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
        if (auto record = inspect_traffic(std::move(captured), sc2::NativeProtocol::builtin(), Detail::Names))
            records.push_back(*std::move(record));
    }
    return records;
}

std::optional<InspectedRecord> inspect_traffic(CapturedRecord captured, sc2::NativeProtocol const& protocol,
                                               Detail detail)
{
    using Record = std::optional<InspectedRecord>;
    auto record = std::visit(Overloaded{
                                 [&](NativeCapture const& native) { return inspect_native(native, protocol, detail); },
                                 [&](BgsCapture const& bgs) { return Record(inspect_bgs(bgs, detail)); },
                                 [&](HttpCapture const& http) { return Record(inspect_http(http, detail)); },
                             },
                             *captured.traffic);
    if (record)
        record->captured = std::move(captured);
    return record;
}

InspectedRecord opened(InspectedRecord const& record)
{
    return inspect_traffic(record.captured, sc2::NativeProtocol::builtin()).value_or(record);
}

} // namespace inspect
