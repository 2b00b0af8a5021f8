#include "core/capture/bgs_secrets.h"

#include <algorithm>
#include <array>

namespace inspect {
namespace {

/// Field numbers from the body inwards, ended by 0.
using FieldPath = std::array<std::uint32_t, 4>;

/// Stands for every field of a message.
constexpr std::uint32_t any_field = ~0u;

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

void blank_along(std::span<std::uint32_t const> path, std::span<std::uint8_t> message)
{
    if (path.front() == 0) {
        std::ranges::fill(message, secret_filler);
        return;
    }
    proto::FieldReader reader(message);
    while (true) {
        auto const start = reader.offset();
        auto const next = reader.next_field();
        if (!next) {
            // The secret may lie anywhere in what can't be taken apart.
            std::ranges::fill(message.subspan(start), secret_filler);
            return;
        }
        if (!*next)
            return;
        auto const& field = **next;
        if (path.front() == any_field || path.front() == field.number)
            blank_along(path.subspan(1), message.first(reader.offset()).last(field.bytes.size()));
    }
}

} // namespace

void blank_bgs_secrets(std::optional<RpcIdentity> procedure, Direction direction, std::span<std::uint8_t> body)
{
    if (!procedure)
        blank_along(FieldPath{any_field}, body);
    for (auto const& secret : secrets)
        if (secret.procedure == procedure && secret.direction == direction)
            blank_along(secret.path, body);
}

} // namespace inspect
