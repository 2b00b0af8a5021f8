#include "app/social/lists.h"

#include "app/social/whispers.h"
#include "ui/products/chat_links.h"
#include "ui/products/image_links.h"
#include "ui/products/social/rows.h"

#include <fmt/core.h>

#include <algorithm>

namespace app {

using namespace toolkit;
using ui::social::Section;

namespace {

/// Adds the sections to one column.
class Lists {
public:
    explicit Lists(OmbrivantelView& view)
        : view_(view), social_(view.active_session().social), product_(view.active_product)
    {}

    Element render()
    {
        if (auto const conversations = social_.listed_conversations(); !conversations.empty())
            add_whispers(conversations);
        add_friends();
        return column_;
    }

private:
    void add_whispers(std::vector<Conversation const*> const& conversations)
    {
        auto const unread = social_.unread_total();
        add_header(Section::Whispers, unread > 0 ? fmt::format("{} unread", unread) : "");
        if (!collapsed(Section::Whispers))
            for (uint64_t position = 0; auto const* conversation : conversations)
                add_whisper_row({"social-whisper", position++}, *conversation);
        column_.child(div().h(6));
    }

    void add_friends()
    {
        auto const friends = social_.friends_without_thread();
        auto const online = std::ranges::count_if(friends, &SocialEntry::online);
        add_header(Section::Friends, fmt::format("{} of {} online", online, friends.size()));
        if (collapsed(Section::Friends))
            return;
        if (social_.entries.empty())
            column_.child(ui::social::no_friends_row(product_));
        for (uint64_t position = 0; auto const* entry : friends) {
            auto const row = ui::social::friend_row(product_, entry->person(), entry->online());
            column_.child(row.id({"social-friend", position++}).on_click(opening(entry->addressee())));
        }
    }

    void add_header(Section section, std::string_view count)
    {
        auto const header = ui::social::section_header(product_, section, count, collapsed(section));
        header.id({"social-group", static_cast<uint64_t>(section)});
        column_.child(header.on_click([flag = &collapsed(section)] { *flag = !*flag; }));
    }

    void add_whisper_row(Id id, Conversation const& conversation)
    {
        auto const peer = social_.entry_of(conversation.peer);
        auto const* const last = conversation.thread.empty() ? nullptr : &conversation.thread.back();
        auto const row =
            ui::social::WhisperRow{
                .peer = peer.person(),
                .time = last ? last->time_text : "Not sent",
                .last_line = last ? preview_of(*last) : "",
                .unread = conversation.unread,
            }
                .render(product_);
        column_.child(row.id(id).on_click(opening(conversation.peer)));
    }

    std::string preview_of(WhisperLine const& line) const
    {
        auto const [words, links] = ui::extract_image_links(line.text, view_.surroundings.picture_hosts);
        auto const body = words.empty() && !links.empty() ? "Sent an image" : ui::lobby_links(words).text;
        return line.outgoing ? "You: " + body : body;
    }

    Listener opening(Addressee peer) const
    {
        return
            [view = &view_, peer = std::move(peer)](Event const& click) { talk_to_person(*view, *click.window, peer); };
    }

    bool& collapsed(Section section) const { return social_.collapsed[static_cast<size_t>(section)]; }

    OmbrivantelView& view_;
    SocialModel& social_;
    ProductKind const product_;
    Element const column_ = div();
};

} // namespace

Element render_social_lists(OmbrivantelView& view)
{
    return Lists(view).render();
}

} // namespace app
