#include "core/games/sc2/chat/clubs.h"

#include "core/games/sc2/chat/link.h"
#include "core/games/sc2/native/requests.h"
#include "core/safe_text.h"

#include <tuple>

namespace sc2::chat {
namespace {

constexpr std::size_t clubs_per_batch = 8;

/// Requests about clubs need no token, because their answers contain the club ids.
constexpr std::uint32_t no_token = 0;

ClubDetails details_of(ClubSummary const& club)
{
    return {club.club_id, safe_optional_text(club.name), club.kind, club.category, club.is_private, club.member_count,
            club.online};
}

} // namespace

void Clubs::set_own_toon(ToonHandle const& own_toon)
{
    own_toon_ = own_toon;
    own_clubs_due_ = true;
}

CoreResult<> Clubs::request_own_clubs_if_due()
{
    return std::exchange(own_clubs_due_, false) ? request_own_clubs() : CoreResult<>{};
}

CoreResult<> Clubs::answer_invitation(std::uint32_t club_id, bool accept)
{
    auto const invitation = pending_invitations_.extract(club_id);
    if (!invitation)
        return fail(CoreError::Native, "that group invitation is no longer pending");
    auto const answer = accept ? native::InviteAnswer::Accept : native::InviteAnswer::Decline;
    TRY(link_.send(native::encode_club_invitation_action(invitation.mapped(), club_id, answer)));

    if (accept && own_toon_ && !request_own_clubs())
        own_clubs_due_ = true;
    return {};
}

CoreResult<> Clubs::search(std::string_view name)
{
    return link_.send(native::encode_club_search(link_.protocol(), no_token, name));
}

void Clubs::on_invitation(ClubInviteAction const& invitation)
{
    pending_invitations_[invitation.club_id] = invitation.program;
    request_details({invitation.club_id});
    link_.report(ClubInvitation{invitation.club_id});
}

void Clubs::on_search_results(ClubSearch const& results)
{
    queue_detail_requests(results.club_ids);
    link_.report(ClubSearchResults{results.club_ids});
}

void Clubs::on_own_clubs(ClubSummaries const& list)
{
    ClubIds ids;
    for (auto const& club : list.clubs) {
        auto details = details_of(club);
        details.from_membership_list = true;
        link_.report(std::move(details));
        ids.push_back(club.club_id);
    }
    queue_detail_requests(ids);
}

void Clubs::on_details(ClubInfo const& info)
{
    request_next_details();
    for (auto const& club : info.clubs)
        link_.report(details_of(club));
}

CoreResult<> Clubs::request_own_clubs()
{
    return link_.send(native::encode_toon_clubs_request(no_token, *own_toon_));
}

void Clubs::queue_detail_requests(ClubIds const& ids)
{
    std::vector<ClubIds> batches;
    for (auto const id : ids) {
        if (batches.empty() || batches.back().size() == clubs_per_batch)
            batches.emplace_back();
        batches.back().push_back(id);
    }

    detail_batches_.insert(detail_batches_.end(), batches.rbegin(), batches.rend());
    request_next_details();
}

void Clubs::request_next_details()
{
    if (detail_batches_.empty())
        return;
    request_details(detail_batches_.back());
    detail_batches_.pop_back();
}

/// A failure to send is ignored: details are optional, and the next read reports a broken connection.
void Clubs::request_details(ClubIds const& ids)
{
    std::ignore = link_.send(native::encode_club_info_request(link_.protocol(), no_token, ids));
}

} // namespace sc2::chat
