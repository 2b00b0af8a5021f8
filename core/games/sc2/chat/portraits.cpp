/*
 * Reads portraits from profiles at a limited pace and remembers the outcome for each address.
 * want_portrait queues an address, take_due_reads turns queued ones into numbered reads, and
 * on_answer matches an answer by that number and fills catalog_.
 */
#include "core/games/sc2/chat/portraits.h"

#include "core/games/sc2/chat/diagnostics.h"
#include "core/games/sc2/native/records/error_codes.h"

#include <algorithm>

namespace sc2::chat {
namespace {

constexpr std::size_t most_reads_in_flight = 8;
constexpr double largest_burst = 10;
constexpr double reads_per_second = 20;

/// After this time, an unanswered read no longer counts as in flight. So a few lost answers can't block all portraits.
constexpr auto longest_flight = 30s;

bool announces_blocks(ProfileReadResult const& result)
{
    auto const* start = std::get_if<ProfileReadResult::Start>(&result.value);
    return start && start->packet_count != 0;
}

} // namespace

std::optional<PortraitRef> Portraits::portrait_at(std::optional<ProfileAddress> const& address) const
{
    auto const found = address ? catalog_.find(*address) : catalog_.end();
    return found == catalog_.end() ? std::nullopt : found->second;
}

void Portraits::want_portrait(ProfileAddress const& address)
{
    // The empty entry marks the address as wanted, so it is queued once only, even if its read
    // later fails or finds no portrait.
    if (catalog_.try_emplace(address).second)
        read_queue_.push_back(address);
}

std::vector<Portraits::Read> Portraits::take_due_reads(Instant now)
{
    std::vector<Read> due;
    refill_budget(now);
    // The first call earns a budget of 10 but still takes at most 8 reads, because each one counts
    // as in flight at once.
    while (!read_queue_.empty() && budget_ >= 1 && reads_in_flight(now) < most_reads_in_flight) {
        Read const read{next_request_id_++, read_queue_.front()};
        read_queue_.pop_front();
        budget_ -= 1;
        unanswered_[read.request_id] = {read.address, now};
        due.push_back(read);
    }
    return due;
}

bool Portraits::on_answer(ProfileReadResponse const& answer)
{
    auto const read = unanswered_.find(answer.request_id);
    // A start that announces packets keeps the read open for the block that follows. One with a
    // count of 0 closes it without a portrait.
    if (read == unanswered_.end() || announces_blocks(answer.result))
        return false;

    if (auto const* failure = std::get_if<ProfileReadResult::Failure>(&answer.result.value); failure && failure->code)
        chat_trace("profile read: " + battlenet_error_text(failure->code));
    catalog_[read->second.address] = portrait_in(answer.result);
    // Reads older than longest_flight stay listed until now, so even a late answer is used.
    unanswered_.erase(read);
    return true;
}

void Portraits::refill_budget(Instant now)
{
    auto const last = std::exchange(budget_refilled_at_, now);
    // A quarter of a second earns 5 reads. However long the pause, the budget stops at 10.
    auto const earned = last ? std::chrono::duration<double>(now - *last).count() * reads_per_second : largest_burst;
    budget_ = std::min(largest_burst, budget_ + earned);
}

std::size_t Portraits::reads_in_flight(Instant now) const
{
    return std::ranges::count_if(unanswered_,
                                 [now](auto const& read) { return now - read.second.sent_at < longest_flight; });
}

std::optional<PortraitRef> Portraits::portrait_in(ProfileReadResult const& result) const
{
    auto const* block = std::get_if<ProfileReadResult::Block>(&result.value);
    auto const reward_id = block ? portrait_reward_id(block->bytes) : std::nullopt;
    auto const row = reward_id ? table_.find(*reward_id) : table_.end();
    return row == table_.end() ? std::nullopt : std::optional(row->second);
}

} // namespace sc2::chat
