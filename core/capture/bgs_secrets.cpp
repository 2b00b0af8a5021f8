#include "core/capture/bgs_secrets.h"

#include <algorithm>
#include <array>

namespace inspect {
namespace {

/// Field numbers from the body inwards, ended by 0.
using FieldPath = std::array<std::uint32_t, 4>;

/// Stands for every field of a message.
constexpr std::uint32_t any_field = ~0u;

/// If a message has more secrets, everything after these is blanked as one range.
constexpr std::size_t most_ranges = 100'000;

struct Secret {
    RpcIdentity procedure;
    Direction direction;
    FieldPath path;
};

constexpr Secret secrets[] = {
    {bgs::method::logon, Direction::Outgoing, {12}},                               // the cached credential
    {bgs::method::verify_web_credentials, Direction::Outgoing, {1}},               // the web page's ticket
    {bgs::method::on_logon_complete, Direction::Incoming, {9}},                    // the session key
    {bgs::method::generate_web_credentials, Direction::Incoming, {1}},             // a minted credential
    {bgs::method::process_client_request, Direction::Outgoing, {1, 2, 6}},         // the session key again
    {bgs::method::process_client_request, Direction::Incoming, {1, 2, any_field}}, // the hand-off's values
};

void blank_along(std::span<std::uint32_t const> path, BgsCapture& capture, ByteRange message)
{
    if (path.front() == 0)
        return blank(capture, message);

    proto::FieldReader reader(ByteView(capture.bytes).first(message.end).subspan(message.start));
    while (true) {
        auto const start = message.start + reader.offset();
        auto const next = reader.next_field();
        // A secret may be anywhere in bytes that can't be parsed.
        if (!next || capture.blanked.size() == most_ranges)
            return blank(capture, {start, message.end});
        if (!*next)
            return;
        auto const& field = **next;
        auto const end = message.start + reader.offset();
        if (path.front() == any_field || path.front() == field.number)
            blank_along(path.subspan(1), capture, {end - field.bytes.size(), end});
    }
}

} // namespace

void blank_bgs_secrets(BgsCapture& capture, std::size_t body_length)
{
    ByteRange const body{capture.bytes.size() - body_length, capture.bytes.size()};
    if (!capture.rpc_identity)
        blank_along(FieldPath{any_field}, capture, body);
    for (auto const& secret : secrets)
        if (secret.procedure == capture.rpc_identity && secret.direction == capture.direction)
            blank_along(secret.path, capture, body);
}

void blank(BgsCapture& capture, ByteRange range)
{
    if (range.start == range.end)
        return;
    std::ranges::fill(std::span(capture.bytes).first(range.end).subspan(range.start), secret_filler);
    capture.blanked.push_back(range);
}

} // namespace inspect
