#include "app/uplink/publisher.h"

#include "app/uplink/batch_json.h"
#include "system/unicode.h"

#include <algorithm>
#include <utility>

namespace app {
namespace {

constexpr Duration request_timeout = 15s;
/// In bytes per second. A batch's timeout allows for a connection this slow, or a large batch would fail each time.
constexpr std::size_t slowest_line = 8192;
constexpr Duration missing_token_retry = 1s;
constexpr Duration shortest_registration_delay = 5s;
constexpr Duration longest_back_off = 60s;

std::optional<SecretBytes> token_of(Environment const& environment)
{
    auto text = environment.get("SC2_LIVE_TOKEN").value_or("");
    auto token = unicode::is_valid(text) ? SecretBytes::copy_of(as_bytes(text)) : std::nullopt;
    wipe(text);
    return token;
}

/// A random delay between half of `base` and `base`, so that after an outage not all clients retry at the same time.
Duration uplink_backoff(Duration base, Random& random)
{
    auto const fraction = static_cast<double>(read_big_endian<std::uint64_t>(random.bytes<8>()) >> 11) * 0x1p-53;
    return std::chrono::floor<Duration>(base * (0.5 + 0.5 * fraction));
}

} // namespace

Publisher::Publisher(UplinkSetting setting, std::shared_ptr<LiveFeedShared const> feed,
                     std::shared_ptr<LiveLinkShared> link)
    : setting_(std::move(setting)), feed_(std::move(feed)), link_(std::move(link)),
      endpoint_(live_endpoint(setting_.environment, setting_.profile_endpoint)),
      given_token_(token_of(setting_.environment)), identity_(load_feed_identity(setting_.data_folder))
{
    if (identity_)
        link_->set_link_url(identity_->url);
}

void Publisher::take(LiveFeedEnvelope envelope)
{
    if (auto const* const header = std::get_if<SessionHeader>(&envelope)) {
        auto& session = sessions_[header->id];
        session.header = *header;
        session.ended = false;
        return;
    }
    auto& [session_id, stamped] = std::get<SessionEvent>(envelope);
    if (auto const session = sessions_.find(session_id); session != sessions_.end()) {
        session->second.ended |= stamped.is<feed::SessionEnded>();
        session->second.queue.push_feed_event(std::move(stamped), setting_.clock.now());
    }
}

std::optional<Instant> Publisher::next_deadline() const
{
    auto deadline = needs_feed() ? std::optional(registrations_.next_at) : std::nullopt;
    for (auto const& [id, session] : sessions_)
        if (auto const due = due_at(session); due && (!deadline || due < deadline))
            deadline = due;
    return deadline;
}

void Publisher::do_due_work()
{
    // Events that wait for a retry are discarded now. Otherwise they would be sent once the link is on again.
    if (!feed_->enabled())
        batches_ = registrations_ = {};
    if (needs_feed() && setting_.clock.now() >= registrations_.next_at)
        register_feed();
    for (auto& [id, session] : sessions_)
        if (auto const due = due_at(session); due && setting_.clock.now() >= due)
            write_event_batch(session);
    std::erase_if(sessions_, [](auto const& entry) { return entry.second.ended && entry.second.queue.empty(); });
}

void Publisher::forget_account()
{
    sessions_.clear();
    identity_.reset();
    batches_ = registrations_ = {};
    refusals_ = 0;
    link_->set_link_url({});
    link_->set_status_text({});
    // `LiveLinkHandle` has deleted the identity file, but a registration under way may have written a new one since.
    old_identity_stored_ = !remove_feed_identity(setting_.data_folder);
}

bool Publisher::awaits_session_end() const
{
    return feed_->enabled() && std::ranges::any_of(sessions_, [](auto const& entry) { return !entry.second.ended; });
}

void Publisher::flush()
{
    for (auto& [id, session] : std::exchange(sessions_, {}))
        while (write_event_batch(session) == BatchOutcome::Delivered) {
        }
    if (old_identity_stored_)
        (void)remove_feed_identity(setting_.data_folder);
}

SecretBytes const* Publisher::live_token() const
{
    if (given_token_)
        return &*given_token_;
    return identity_ ? &identity_->token : nullptr;
}

bool Publisher::needs_feed() const
{
    return feed_->enabled() && !live_token();
}

LiveServiceClient Publisher::service(std::stop_token switched_off, std::size_t body_size) const
{
    return {*setting_.web, *endpoint_, request_timeout + 1s * (body_size / slowest_line), std::move(switched_off)};
}

/// Counts a failure and returns the delay before the next try, which doubles each time.
Duration Publisher::back_off(unsigned& failures) const
{
    auto const base = std::min<Duration>(1s * (1 << std::min(failures++, 6U)), longest_back_off);
    return uplink_backoff(base, setting_.random);
}

std::optional<Instant> Publisher::due_at(FeedSession const& session) const
{
    auto const due = session.queue.due_at();
    return due ? std::optional(std::max(*due, batches_.next_at)) : std::nullopt;
}

void Publisher::register_feed()
{
    auto const switched_off = feed_->switched_off();
    auto identity = endpoint_.and_then([&](auto const&) { return service(switched_off).register_feed(); });
    if (switched_off.stop_requested())
        return;
    if (!identity) {
        registrations_.next_at =
            setting_.clock.now() + std::max(back_off(registrations_.failures), shortest_registration_delay);
        link_->set_status_text(identity.error().text);
        return;
    }
    auto const saved = save_feed_identity(setting_.data_folder, *identity);
    old_identity_stored_ &= !saved;
    identity_ = *std::move(identity);
    registrations_.failures = 0;
    link_->set_link_url(identity_->url);
    link_->set_status_text(saved ? LiveLinkShared::Text()
                                 : "could not save the feed identity: " + saved.error().to_string());
}

Publisher::BatchOutcome Publisher::write_event_batch(FeedSession& session)
{
    auto batch = session.queue.take_batch(setting_.clock.now());
    if (batch.empty())
        return BatchOutcome::Idle;
    auto const outcome = post(session.header, batch);
    if (outcome == BatchOutcome::Retained)
        session.queue.requeue_front(std::move(batch));
    return outcome;
}

Publisher::BatchOutcome Publisher::post(SessionHeader const& header, Batch const& batch)
{
    auto const now = setting_.clock.now();
    auto const switched_off = feed_->switched_off();
    if (switched_off.stop_requested())
        return BatchOutcome::Discarded;
    if (!live_token()) {
        batches_.next_at = now + missing_token_retry;
        return BatchOutcome::Retained;
    }
    if (!endpoint_) {
        link_->set_status_text(endpoint_.error().text);
        return BatchOutcome::Discarded;
    }
    auto const body = batch_json(header, batch);
    auto const posted = service(switched_off, body.size()).post_events(*live_token(), body);
    if (switched_off.stop_requested())
        return BatchOutcome::Discarded;
    if (!posted)
        return take_failure(posted.error(), now);
    link_->set_status_text({});
    batches_ = {.next_at = now};
    refusals_ = 0;
    return BatchOutcome::Delivered;
}

Publisher::BatchOutcome Publisher::take_failure(LiveRequestError const& error, Instant asked_at)
{
    if (error.kind == LiveRequestError::Kind::Unauthorized) {
        identity_.reset();
        link_->set_link_url({});
        link_->set_status_text("The previous Live link expired. Generating a new link…");
        // The delay grows, since the service may refuse the tokens of new feeds as well.
        batches_ = {.next_at = asked_at + std::max(back_off(refusals_), missing_token_retry)};
        return BatchOutcome::Retained;
    }
    link_->set_status_text(error.message);
    if (error.kind != LiveRequestError::Kind::Transient)
        return BatchOutcome::Discarded;
    batches_.next_at = asked_at + back_off(batches_.failures);
    return BatchOutcome::Retained;
}

} // namespace app
