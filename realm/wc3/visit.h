#pragma once
#include "core/games/wc3/message.h"
#include "realm/admissions.h"
#include "realm/classic/life.h"
#include "realm/classic/link.h"
#include "realm/wc3/stage.h"

namespace realm {

/// Answers one client's requests to the Warcraft III service. Every call needs the world's lock.
class Wc3Visit {
public:
    /// `life` is null if the residents are quiet.
    Wc3Visit(ClassicLink& link, Admissions& admissions, Wc3Stage& stage, ClassicLife* life)
        : link_(link), admissions_(admissions), stage_(stage), life_(life)
    {}

    void answer(classic::ClassicFrame const& request);
    void end();

private:
    /// The reply's body, or nothing if the request is refused.
    using Answer = std::optional<wc3::Message>;

    Answer auth_session(ByteView body);
    Answer get_toons(ByteView);
    Answer set_game_version(ByteView body);
    Answer list_public_channels(ByteView);
    Answer join_channel(ByteView body);
    Answer leave_channel(ByteView body);
    Answer send_message(ByteView body);
    Answer send_whisper(ByteView body);
    Answer get_clan_members(ByteView);

    /// False before the client has signed in, and once the same account has signed in on another connection.
    bool is_present() const { return player_ && player_->link == &link_; }

    ClassicLink& link_;
    Admissions& admissions_;
    Wc3Stage& stage_;
    ClassicLife* life_;
    Account account_;
    Wc3Player* player_ = nullptr;
};

} // namespace realm
