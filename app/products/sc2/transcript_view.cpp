/*
 * Turns the entries of a conversation into a scrolling list of rows. `render_transcript` creates a
 * `TranscriptRows` for the frame and hands the viewport callbacks into it; for each row, `content`
 * chooses the form in which the entry is drawn. An entry is named in three ways: by its row among
 * those shown, by its index in `entries`, and by its number, which stays the same when other
 * entries are hidden or dropped. Clicks lead back to the entry by tab id and number.
 */
#include "app/products/sc2/transcript_view.h"

#include "app/products/sc2/actions/invitations.h"
#include "app/products/sc2/actions/transcript.h"
#include "app/products/sc2/model/transcript_model.h"
#include "ui/foundation/easing.h"
#include "ui/foundation/fonts.h"
#include "ui/patterns/transcript.h"
#include "ui/products/sc2/membership_rows.h"
#include "ui/products/sc2/palette.h"
#include "ui/products/sc2/tooltips.h"
#include "ui/products/sc2/transcript_rows.h"

#include <algorithm>

namespace app {

using namespace toolkit;
using namespace ui::sc2;

namespace {

using Entry = TranscriptEntry;
using Model = TranscriptRowModel;

/// Join and leave entries fade in faster than chat lines.
constexpr Duration membership_arrival = 180ms;

/// Renders the rows of one conversation for one frame. The list asks only for visible rows.
///
/// Listeners run later, when the tab may have been moved or closed, so they capture only the tab id and entry numbers.
class TranscriptRows {
public:
    TranscriptRows(OmbrivantelView& view, OpenChannel const& channel) : view_(&view), channel_(channel)
    {
        if (view.settings.show_join_leave_notifications)
            return;
        // Must happen even if no entry turns out to be visible: an empty list means no rows,
        // whereas no list means that all entries are shown. With a chat line, a leave entry and a
        // notice, the list becomes {0, 2}, so row 1 is entry 2.
        shown_.emplace();
        for (size_t index = 0; index < channel.transcript.entries.size(); ++index)
            if (channel.transcript.entries[index].is_visible(false))
                shown_->push_back(index);
    }

    size_t count() const { return shown_ ? shown_->size() : channel_.transcript.entries.size(); }
    // Serves as the key of the row. Since it goes through `index_of`, an entry keeps its key when
    // others are hidden or shown again.
    EntryNumber number(size_t row) const { return channel_.transcript.number_at(index_of(row)); }

    float guess_height(size_t row, float width) const
    {
        // A chat line is estimated by the lengths of name and text: "Ilka" and "hello" give 4 + 5
        // = 9. Other kinds count as 0, whatever they contain.
        auto const* chat = entry(row).as<Entry::Chat>();
        return ui::transcript::guess_row_height(chat ? chat->speaker.name.size() + chat->text.size() : 0, width);
    }

    Element render(size_t row) const { return content(row).opacity(arrival_progress(row)); }

private:
    size_t index_of(size_t row) const { return shown_ ? (*shown_)[row] : row; }
    // Takes a row, not an index. Reading `entries[row]` directly would give the wrong entry as
    // soon as one before it is hidden.
    Entry const& entry(size_t row) const { return channel_.transcript.entries[index_of(row)]; }
    RelationContext const& relations() const { return view_->sc2_ui->relations; }
    bool show_timestamps() const { return view_->settings.show_chat_timestamps; }

    /// Whether the toggle belongs to the digest in this row.
    bool is_for_row(std::optional<DigestToggle> const& toggle, size_t row) const
    {
        // The tab has to match as well, because a number identifies an entry only within its own
        // transcript.
        return toggle && toggle->tab_id == channel_.tab_id && toggle->entry == number(row);
    }

    float arrival_progress(size_t row) const
    {

        // Entries that the setting can hide are the ones about membership. `Joined` is named
        // separately, so that it gets the shorter fade whether or not it can be hidden.
        bool const membership = entry(row).as<Entry::Joined>() || !entry(row).is_visible(false);
        return channel_.transcript.opacity_of(number(row), view_->frame_instant,
                                              membership ? membership_arrival : Arrival::length);
    }

    Element content(size_t row) const
    {
        // A pending invitation needs buttons and is drawn from the entry itself. Once the outcome
        // changes, the same entry passes on to the row model below.
        auto const* invitation = entry(row).as<Entry::PartyInvitation>();
        if (invitation && invitation->outcome == InvitationOutcome::Pending)
            return invitation_row(*invitation);

        // Kinds with a layout of their own are picked out first. What remains, chat included,
        // becomes a line of text.
        auto const model = transcript_row_model(entry(row), channel_, relations());
        if (auto const* joined = std::get_if<Model::Joined>(&model.content))
            return joined_row(show_timestamps() ? model.time : "", *joined);
        if (auto const* membership = std::get_if<Model::Membership>(&model.content))
            return membership_row(row, *membership);
        if (auto const* digest = std::get_if<Model::Digest>(&model.content))
            return digest_rows(row, *digest);
        return line(row, model);
    }

    Element line(size_t row, Model const& model) const
    {
        auto const* chat = std::get_if<Model::Chat>(&model.content);
        TranscriptLine const line{.model = model,
                                  .row_key = number(row),
                                  .selection = channel_.transcript.selection,
                                  .show_timestamps = show_timestamps(),
                                  .continues_run = chat && continues_party_run(row)};
        // Only a chat line has a speaker whom a tooltip could describe.
        return chat ? with_person_tooltip(line.render(), chat->speaker, channel_.title) : line.render();
    }

    // The row must hold a chat entry, since its speaker is dereferenced unchecked. `line` makes
    // sure of that before it calls.
    bool continues_party_run(size_t row) const
    {
        // Looks at the row drawn above, so a hidden entry between two lines does not break the
        // run. If Ilka, Ilka and Pim write in the party after a public line, the results are
        // false, true and false.
        auto const* before = row > 0 ? entry(row - 1).as<Entry::Chat>() : nullptr;
        return before && before->in_party && is_same_person(before->speaker, entry(row).as<Entry::Chat>()->speaker);
    }

    Element invitation_row(Entry::PartyInvitation const& invitation) const
    {
        // The entry holds just the inviter's name, so the portrait is looked up among the
        // channel's members. An inviter who is not among them gets a card without one.
        auto const inviter = std::ranges::find(channel_.members, invitation.inviter, &ChannelMember::name);
        // Copied, because the listener may run when the entry is no longer there.
        auto const id = invitation.invitation_id;
        PartyInvitationRow const card{
            .invitation_id = id,
            .inviter = invitation.inviter,
            .portrait = inviter == channel_.members.end() ? std::nullopt : inviter->portrait,
            .text = invitation.text,
            .on_answer = [view = view_, id](bool accept) { answer_invitation(*view, id, accept); },
        };
        return card.render();
    }

    /// `positions` selects the people of the entry whom the row draws. Empty if the row draws all of them.
    MembershipNotice notice(Id id, size_t row, std::vector<size_t> positions = {}) const
    {
        auto select = [view = view_, tab = channel_.tab_id, number = number(row),
                       positions = std::move(positions)](size_t drawn) {
            // `drawn` counts the people in the row, while the action wants the place in the entry.
            // With positions {0, 2}, a click on the second person has `drawn` 1 and selects person
            // 2.
            select_transcript_member(*view, tab, number, positions.empty() ? drawn : positions[drawn]);
        };
        // The time is a view into the entry's string, so the notice must not outlive the entry.
        return {.id = id,
                .time = show_timestamps() ? std::optional<std::string_view>(entry(row).time) : std::nullopt,
                .channel = channel_.title,
                .on_member_click = std::move(select)};
    }

    Listener toggler(void (*toggle)(OmbrivantelView&, TabId, EntryNumber), size_t row) const
    {
        // Binds the entry's number, not the row, since by the time of the click the row may stand
        // for another entry.
        return [toggle, view = view_, tab = channel_.tab_id, number = number(row)] { toggle(*view, tab, number); };
    }

    Element membership_row(size_t row, Model::Membership const& change) const
    {
        MembershipRow membership{notice({"transcript-event", number(row)}, row), change.members, change.left,
                                 change.expanded};
        membership.notice.on_toggle = toggler(toggle_membership_entry, row);
        return membership.render();
    }

    /// Each friend or clanmate gets a separate row above the digest of the other people.
    Element digest_rows(size_t row, Model::Digest const& digest) const
    {
        // These are positions in the entry's list of joined people. They must be in ascending
        // order for the binary search below, and the model must list the same people in the same
        // order.
        auto const related = related_members(entry(row).as<Entry::Digest>()->joined, channel_, relations());
        auto const rows = div().id({"transcript-digest-rows", number(row)}).col().gap(ui::transcript::row_gap);
        std::vector<ui::sc2::Sc2RosterEntry> strangers;
        std::vector<size_t> positions;
        for (size_t position = 0; position < digest.joined.size(); ++position) {
            auto const& person = digest.joined[position];
            if (std::ranges::binary_search(related, position)) {
                // The row draws one person, whose `drawn` is thus 0. The single position leads
                // from there back to the person's place in the entry.
                MembershipRow const alone{notice({"transcript-breakout", position}, row, {position}), {&person, 1}};
                rows.child(alone.render());
            } else {
                // The two lists grow together, so that `positions[n]` is the place of
                // `strangers[n]` in the entry.
                strangers.push_back(person);
                positions.push_back(position);
            }
        }
        // If all who joined have rows of their own and nobody left, a digest would have nothing to
        // show.
        if (strangers.empty() && digest.left.empty())
            return rows;
        auto const others = notice({"transcript-digest", number(row)}, row, std::move(positions));
        return rows.child(digest_row(row, {others, strangers, digest.left}));
    }

    Element digest_row(size_t row, DigestRow digest) const
    {
        digest.notice.on_toggle = toggler(toggle_digest, row);
        // There is one toggle for the whole UI, so at most one digest at a time is opened or
        // animated. Other digests keep the default expansion.
        if (auto const& toggle = view_->sc2_ui->digest_toggle; is_for_row(toggle, row)) {
            float const progress = ui::eased_progress(toggle->started, view_->frame_instant, DigestToggle::length);
            // Expansion runs from 0, closed, to 1, open. Collapsing uses the same progress
            // backwards: at 0.25 the digest is still open by 0.75.
            digest.expansion = toggle->collapsing ? 1 - progress : progress;
            digest.joined_scroll = toggle->joined_scroll;
            digest.left_scroll = toggle->left_scroll;
        }
        return digest.render();
    }

    OmbrivantelView* view_;
    // During a tab transition this may be the copy kept by the transition. Either way it must live
    // as long as the rows are being drawn.
    OpenChannel const& channel_;
    std::optional<std::vector<size_t>> shown_; ///< Indices of the visible entries; none if all are visible.
};

Element empty_state()
{
    auto const hint = text("Join a channel with + to begin chatting.");
    return div().cover().row().center().child(hint.font(ui::fonts::eurostile).font_size(11).color(palette::text_dim));
}

} // namespace

Element render_transcript(OmbrivantelView& view, OpenChannel const* channel, Showing showing)
{
    if (!channel)
        return empty_state();

    // The viewport's callbacks hold this bare pointer, so the rows must outlive this call. A local
    // object would be gone when the viewport asks for a row.
    auto const* rows = frame_new<TranscriptRows>(view, *channel);
    // Both transcripts are in the window during a transition, so the live one and the snapshot
    // need different ids.
    ui::TranscriptViewport const viewport{
        .id = showing == Showing::Live ? "chat-transcript-scroll" : "chat-transcript-transition",
        .font = ui::fonts::body,
        .scrollbar_style = ui::ScrollbarStyle::for_product(ProductKind::StarCraft2),
        .selection = channel->transcript.selection,
        .scroll = channel->transcript.scroll,
        .rows = {.count = rows->count(),
                 .key = [rows](size_t row) { return rows->number(row); },
                 .item = [rows](size_t row) { return rows->render(row); },
                 .guess = [rows](size_t row, float width) { return rows->guess_height(row, width); }},
    };
    return div().id({"transcript-of", channel->tab_id}).cover().child(viewport.render());
}

} // namespace app
