#include "core/classic/methods.h"

#include <fmt/core.h>

namespace classic {

std::string name_of(Method wanted, std::span<NamedMethod const> more)
{
    using namespace method;
    static constexpr NamedMethod known[] = {
        auth_session,
        get_toons,
        set_game_version,
        send_whisper,
        join_channel,
        send_message,
        cookie_update,
        whisper_received,
        whisper_echo_received,
        channel_added,
        batch_update_member_presence,
        batch_friend_updated,
    };
    for (auto const table : {std::span<NamedMethod const>(known), more}) {
        for (auto const& row : table) {
            if (row == wanted)
                return std::string(row.name);
        }
    }
    return fmt::format("{:08x}.{:08x}", wanted.service_id, wanted.method_id);
}

} // namespace classic
