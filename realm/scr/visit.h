#pragma once
#include "realm/admissions.h"
#include "realm/classic/life.h"
#include "realm/scr/stage.h"

namespace realm {

/// Answers one client's requests to Remastered's chat. Every call needs the world's lock.
class ScrVisit {
public:
    /// `life` is null if the residents are quiet.
    ScrVisit(ClassicLink& link, Admissions& admissions, ScrStage& stage, ClassicLife* life)
        : link_(link), admissions_(admissions), stage_(stage), life_(life)
    {}

    void answer(classic::ClassicFrame const& request);
    /// Must be called before the link is destroyed.
    void end();

private:
    /// The reply's body. An error's detail is the reason for a refusal.
    using Answer = CoreResult<SecretBuffer>;

    Answer dispatch(classic::Method, ByteView body);
    Answer auth_session(ByteView);
    Answer ping(ByteView) { return {}; }
    Answer connect(ByteView);
    Answer disconnect(ByteView);
    Answer join_channel(ByteView);
    Answer send_message(ByteView);
    Answer send_command(ByteView);
    Answer whisper_by_name(ByteView);
    Answer whisper_by_account(ByteView);
    Answer get_profile_avatar(ByteView);

    CoreResult<> check_place(scr::message::Line const&) const;
    Answer emote(scr::message::Line const&, std::string const& action);
    void toggle_mood(Mood, std::string const& when_set, std::string const& when_ended);
    void whisper_by_command(std::string_view name_and_text);
    /// False once the same account has signed in on another connection.
    bool is_admitted() const { return player_ && player_->link == &link_; }

    ClassicLink& link_;
    Admissions& admissions_;
    ScrStage& stage_;
    ClassicLife* life_;
    Account account_;
    ScrPlayer* player_ = nullptr;
};

} // namespace realm
