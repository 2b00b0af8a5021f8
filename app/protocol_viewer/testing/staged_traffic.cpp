/*
 * Fills a capture store with made-up HTTP, BGS and native records. A single serial number runs
 * through the responses and the native samples, so their content depends on the calls made before.
 * mixture calls the other functions in a fixed cycle and goes on where its last call stopped.
 */
#include "app/protocol_viewer/testing/staged_traffic.h"

#include "core/bgs/message.h"
#include "core/inspect/inspect.h"
#include "core/wire/protobuf.h"
#include "system/testing/results.h"

#include <fmt/core.h>

namespace app::protocol_viewer {

using namespace inspect;

void StagedTraffic::http_request(std::string target)
{
    store.push(HttpCapture{.method = "GET",
                           .target = std::move(target),
                           .headers = {{"Host", "depot.example"}, {"Accept", "application/json"}},
                           .direction = Direction::Outgoing});
}

void StagedTraffic::http_response()
{
    // The doubled braces are fmt's escape for literal ones; the only placeholder is the revision,
    // which differs in each response.
    auto const body = fmt::format(R"({{"revision":{},"complete":true,"channels":[{{"name":"General","private":false}},)"
                                  R"({{"name":"Arcade","private":false}}]}})",
                                  ++serial_);
    store.push(HttpCapture{.method = "GET",
                           .target = "https://depot.example/catalog?locale=enUS",
                           .headers = {{"Content-Type", "application/json"}, {"Cache-Control", "max-age=600"}},
                           .body = to_bytes(body),
                           .status = 200});
}

void StagedTraffic::bgs_response(std::size_t bytes)
{
    auto header = bgs::Header::response(++serial_);
    SecretBuffer body;
    // Whole entries are added until the size is reached, so the body may exceed `bytes` by part of
    // an entry, and 0 gives an empty body.
    while (body.size() < bytes) {
        SecretBuffer licence;
        proto::put_varint(licence, 1, ++serial_);
        // The product wraps at 32 bits. As the factor is odd, different serials give different
        // values.
        proto::put_fixed32(licence, 2, serial_ * 0x9e3779b1);
        proto::put_bytes(licence, 3, as_bytes(fmt::format("Licence number {}", serial_)));
        proto::put_bytes(body, 1, licence);
    }
    // The size is known only now, and must be set before the header is framed and stored.
    header.size = body.size();
    store.push(BgsCapture{.header = header,
                          .bytes = to_bytes(must(bgs::frame_message(header, body))),
                          .rpc_identity = bgs::method::get_account_state});
}

void StagedTraffic::native_join()
{
    // Built once, on the first call. The serial is shared, so a response pushed between two joins
    // makes the second skip a sample.
    static auto const samples = sample_records();
    store.push(*samples[++serial_ % samples.size()].captured.traffic);
}

void StagedTraffic::unreadable()
{
    store.push(NativeCapture{{0x5b, 0x15}, {5, 27}, 16});
}

void StagedTraffic::mixture(std::size_t records)
{
    for (std::size_t count = 0; count < records; ++count) {
        // Seven records make a cycle: a request, a response, a BGS response and four joins. After
        // mixture(3), the next call begins with the joins.
        switch (mixed_++ % 7) {
        case 0: http_request("https://depot.example/catalog?locale=enUS"); break;
        case 1: http_response(); break;
        case 2: bgs_response(100); break;
        default: native_join();
        }
    }
}

} // namespace app::protocol_viewer
