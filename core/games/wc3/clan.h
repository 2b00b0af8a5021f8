#pragma once
#include "core/error.h"
#include "core/games/wc3/message.h"
#include "core/games/wc3/records.h"

namespace wc3 {

/// The user's clan. If loading it fails, the error is kept to be shown with the clan, and nothing else fails.
class Clan {
public:
    static constexpr std::size_t most_members = 1024;

    Wc3ClanSnapshot const& snapshot() const { return known_; }
    /// Grows with each change of the snapshot.
    std::uint64_t revision() const { return revision_; }

    void on_my_clan(ByteView body);
    void on_roster_changed() { reload_requested_ = membership() != nullptr; }

    bool needs_members() const { return reload_requested_; }
    /// Returns the body of the GetClanMembers request.
    Message ask_for_members();
    /// Handles the reply to GetClanMembers, or its failure.
    void on_members(CoreResult<ByteView> const& reply);

private:
    Wc3ClanSnapshot::Member* membership() { return std::get_if<Wc3ClanSnapshot::Member>(&known_.state); }
    void enter(Wc3ClanSnapshot::State);
    void record_failure(CoreError const&);

    Wc3ClanSnapshot known_;
    std::uint64_t revision_ = 0;
    bool reload_requested_ = false;
};

/// For the trace: "Pending", "None", or `Member(ClanInfo { id: 7, tag: "A", … })`.
std::string debug_text(Wc3ClanSnapshot::State const&);

} // namespace wc3
