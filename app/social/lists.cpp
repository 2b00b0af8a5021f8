/*
 * Lays out the active session's conversations and remaining friends as one flat list of rows with
 * ids and heights. A short-lived collector adds the sections in display order, then hands the rows
 * to `ui::column_of`, which builds the column. Click handlers outlive the collector, so they refer
 * to the view and the social model and never to the collector itself.
 */
#include "app/social/view.h"

#include "app/social/whispers.h"
#include "ui/patterns/kept_order.h"
#include "ui/products/chat_links.h"
#include "ui/products/image_links.h"
#include "ui/products/social/rows.h"

#include <fmt/core.h>

#include <algorithm>

namespace app {

using namespace toolkit;
using ui::social::Section;

namespace {

/// Collects the rows of the sections WHISPERS and FRIENDS. While the pointer is on the list, a row keeps its place,
/// even if it now belongs in the other section.
class Lists {
public:
    explicit Lists(OmbrivantelView& view)
        : view_(view), social_(view.active_session().social), product_(view.active_product)
    {}

    Element render()
    {
        // Without conversations the whole section is left out, header and gap included.
        if (auto const conversations = social_.listed_conversations(); !conversations.empty())
            add_whispers(conversations);
        add_friends();
        // A number from 0 to 3 that differs for each combination: 2 with just WHISPERS collapsed,
        // 3 with both. It is part of what identifies the column's content, so expanding or
        // collapsing a section changes it.
        auto const sections = 2u * collapsed(Section::Whispers) + collapsed(Section::Friends);
        auto const column = ui::column_of(rows_, {"social-rows", {"social-sections", sections}});
        // Looks at the whole friends list. If each friend has a conversation, the section is empty
        // too, but this row would be wrong.
        if (social_.entries.empty() && !collapsed(Section::Friends))
            column.child(ui::social::no_friends_row(product_));
        return column;
    }

private:
    void add_whispers(std::vector<Conversation const*> const& conversations)
    {
        auto const unread = social_.unread_total();
        if (add_header(Section::Whispers, unread > 0 ? fmt::format("{} unread", unread) : ""))
            for (auto const* conversation : conversations)
                add_whisper_row(*conversation);
        rows_.push_back({~ui::RowId{2}, 6, div()}); // A gap. The headers have the ids ~0 and ~1.
    }

    void add_friends()
    {
        // Friends with a conversation are under WHISPERS and don't count here. With 7 of 9 online,
        // a whisper to one who is online changes the header to "6 of 8 online".
        auto const friends = social_.friends_without_thread();
        auto const online = std::ranges::count_if(friends, &SocialEntry::online);
        if (add_header(Section::Friends, fmt::format("{} of {} online", online, friends.size())))
            for (auto const* entry : friends)
                add_person("social-friend", *entry, entry->addressee(), 0,
                           ui::social::friend_row(product_, social_.entry_of(*entry).person(), entry->online()),
                           ui::social::friend_row_heights[index_of(product_)]);
    }

    /// Returns whether the section is expanded.
    bool add_header(Section section, std::string_view count)
    {
        auto const number = static_cast<ui::RowId>(section);
        auto const header = ui::social::section_header(product_, section, count, collapsed(section));
        // Points into the social model's array, because the collector is gone by the time of a
        // click.
        header.id({"social-group", number}).on_click([flag = &collapsed(section)] { *flag = !*flag; });
        rows_.push_back({~number, ui::social::section_header_height, header});
        return !collapsed(section);
    }

    void add_whisper_row(Conversation const& conversation)
    {
        auto const peer = social_.entry_of(conversation.peer);
        // A conversation can exist without lines. Its row then shows "Not sent" and an empty
        // preview.
        auto const* const last = conversation.thread.empty() ? nullptr : &conversation.thread.back();
        auto const row =
            ui::social::WhisperRow{
                .peer = peer.person(),
                .time = last ? last->time_text : "Not sent",
                .last_line = last ? preview_of(*last) : "",
                .unread = conversation.unread,
            }
                .render(product_);
        add_person("social-whisper", peer, conversation.peer, conversation.id, row, ui::social::whisper_row_height);
    }

    // The row gets two ids. The element's id depends on the section, but the id for keeping the
    // order uses "social-people" in both, so a friend who moves to WHISPERS is still recognised as
    // the same row.
    void add_person(Id kind, SocialEntry const& person, Addressee peer, ConversationId conversation, Element row,
                    float height)
    {
        kind.number = ui::row_id_of(person.target, kind);
        rows_.push_back({ui::row_id_of(person.target, "social-people"), height, row.id(kind)});
        // The row is already in `rows_`. This works because `row` and the stored element are the
        // same one. The peer is moved into the handler, since `person` may be a temporary.
        row.on_click([view = &view_, peer = std::move(peer), conversation](Event const& click) {
            talk_to_person(*view, *click.window, peer, conversation);
        });
    }

    std::string preview_of(WhisperLine const& line) const
    {
        // Links to pictures are cut out of the text. A line from the user with nothing but such a
        // link reads "You: Sent an image", and one with words shows just the words.
        auto const [words, links] = ui::extract_image_links(line.text, view_.surroundings.picture_hosts);
        auto const body = words.empty() && !links.empty() ? "Sent an image" : ui::lobby_links(words).text;
        return line.outgoing ? "You: " + body : body;
    }

    // Can return a mutable reference from a const method, because the flags belong to the model.
    bool& collapsed(Section section) const { return social_.collapsed[static_cast<size_t>(section)]; }

    OmbrivantelView& view_;
    SocialModel& social_;
    ProductKind const product_;
    // In display order. Ids must differ between rows.
    std::vector<ui::KeptRow> rows_;
};

} // namespace

Element render_social_lists(OmbrivantelView& view)
{
    return Lists(view).render();
}

} // namespace app
