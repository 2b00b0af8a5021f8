#pragma once

#include "core/error.h"
#include "core/games/sc2/native/records/club.h"
#include "core/games/sc2/toon.h"

#include <map>

namespace sc2::chat {

struct Link;

/// The clubs that the user belongs to, is invited to or has searched for.
class Clubs {
public:
    explicit Clubs(Link& link) : link_(link) {}

    /// Sets the user's character and schedules the request for its clubs.
    void set_own_toon(ToonHandle const& own_toon);
    CoreResult<> request_own_clubs_if_due();

    CoreResult<> answer_invitation(std::uint32_t club_id, bool accept);
    CoreResult<> search(std::string_view name);

    void on_invitation(ClubInviteAction const&);
    void on_search_results(ClubSearch const&);
    void on_own_clubs(ClubSummaries const&);
    void on_details(ClubInfo const&);

private:
    using ClubIds = std::vector<std::uint32_t>;

    CoreResult<> request_own_clubs();
    void queue_detail_requests(ClubIds const&);
    void request_next_details();
    void request_details(ClubIds const&);

    Link& link_;
    std::optional<ToonHandle> own_toon_;
    bool own_clubs_due_ = false;
    /// For each club with an open invitation, the program id that the reply must contain.
    std::map<std::uint32_t, std::uint32_t> pending_invitations_;
    /// Clubs whose details are still to be requested. Each new list and each answer requests the last batch, so the
    /// latest search comes first.
    std::vector<ClubIds> detail_batches_;
};

} // namespace sc2::chat
