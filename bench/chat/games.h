/*
 * Puts three games behind one table of plain functions, so that a benchmark can run the same steps
 * on each of them. There are two ways to make chat happen: `join` and `hear` act on a staged chat
 * directly, while `populate` fills a channel in a realm and hands back a function that makes one
 * member talk there. On either path, `shown` reads from the view what has arrived, reduced to
 * counts, the scroll state and the last line. The staged speakers come from one crowd that all
 * three games share.
 */
#pragma once

#include "app/products/scr/scr_ui_state.h"
#include "app/products/wc3/wc3_ui_state.h"
#include "app/testing/staged_reforged.h"
#include "app/testing/staged_remastered.h"
#include "core/games/wc3/game.h"
#include "realm/realm.h"

// The functions with which `bench/chat.cpp` handles each game.

namespace bench {

/// The number of members who take turns to talk in a staged channel.
inline constexpr std::size_t speakers = 80;

// The counts and the scroll state are copies, but `last_said` points into the transcript's own
// text. Compare or copy it before the view handles further events, since a changed transcript can
// leave it dangling. All fields at their defaults mean that no channel is shown.
struct ShownChannel {
    std::size_t members = 0, lines = 0;
    toolkit::Scroll scroll;
    std::string_view last_said; ///< Empty unless the last entry is somebody's line.
};

/// Makes a member of the realm's channel say a line.
using Speaker = std::function<void(std::string const&)>;

// The members are function pointers rather than `std::function`, which lets the entries be
// `constexpr`. The lambdas below must therefore capture nothing; whatever has to be remembered
// between calls belongs in the `Speaker` that `populate` returns.
struct Game {
    ProductKind product;
    ShownChannel (*shown)(app::OmbrivantelView&);

    void (*join)(app::StagedChat&, std::size_t members);
    void (*hear)(app::StagedChat&, std::size_t speaker, std::string line);

    /// Fills the realm's first channel with members, and calls `line_received` for each line that the user sends from
    /// then on.
    Speaker (*populate)(realm::Realm&, std::size_t members, std::function<void()> line_received);
};

// The position must be below `speakers`, as the index isn't checked.
inline app::StagedChat::Member const& speaker_at(std::size_t position)
{
    // Built at the first call and kept until the program ends, so the returned references stay
    // valid and later calls cost no more than a lookup.
    static auto const crowd = app::StagedChat::crowd(speakers);
    return crowd[position];
}

inline constexpr Game starcraft2{
    .product = ProductKind::StarCraft2,
    .shown =
        [](app::OmbrivantelView& view) {
            auto const& channel = *view.sc2_ui->selected_channel();
            auto const& entries = channel.transcript.entries;
            // Null both for an empty transcript and for a last entry of another kind, such as a
            // notice; either way `last_said` ends up empty.
            auto const* line = entries.empty() ? nullptr : entries.back().as<app::TranscriptEntry::Chat>();
            // Until the roster is synced, the count is reported as 0, so a caller waiting for a
            // number of members can't be satisfied by a partial roster.
            return ShownChannel{channel.roster_synced ? channel.members.size() : 0, entries.size(),
                                channel.transcript.scroll, line ? line->text : std::string_view()};
        },
    .join = [](app::StagedChat& chat, std::size_t members) { chat.join({}, 0, app::StagedChat::crowd(members)); },
    .hear =
        [](app::StagedChat& chat, std::size_t speaker, std::string line) {
            chat.hear(sc2::chat::Message{std::move(line), speaker_at(speaker), 0});
        },
    .populate = [](realm::Realm& realm, std::size_t members, std::function<void()> line_received) -> Speaker {
        auto& world = realm.world();
        // `line_received` is captured by value because the interceptor stays in the realm after
        // `populate` has returned.
        world.intercept([line_received](realm::Visitor&, realm::ChatRequest const& request) {
            if (std::holds_alternative<realm::request::Say>(request))
                line_received();
            // The interceptor only listens: the realm still handles the request, so the user's
            // line takes its normal way.
            return realm::ChatWorld::Handling::AsUsual;
        });
        auto& general = world.stage()->channel({});
        // `members` must be at least 1, since the first of the new members becomes the speaker.
        auto& speaker = *world.stage()->populate(general, members).front();
        // `world`, `general` and `speaker` are references to the realm's own objects, so capturing
        // them by reference outlasts this function. The returned `Speaker` must not be called once
        // the realm is gone.
        return [&](std::string const& line) { world.stage()->say(speaker, general, line); };
    },
};

inline constexpr Game remastered{
    .product = ProductKind::Remastered,
    .shown =
        [](app::OmbrivantelView& view) {
            auto const& channel = view.scr_ui->channel;
            if (!channel)
                return ShownChannel{};
            auto const& entries = channel->transcript.entries;
            auto const* line = std::get_if<app::ScrTranscriptEntry::ChatLine>(&entries.back().content);
            return ShownChannel{channel->members.size(), entries.size(), channel->transcript.scroll,
                                line ? line->text : std::string_view()};
        },
    .join = app::staged_remastered::join,
    .hear =
        [](app::StagedChat& chat, std::size_t speaker, std::string line) {
            app::staged_remastered::hear(chat, {scr::ScrChatKind::Talk, speaker_at(speaker).display_name, line});
        },
    .populate = [](realm::Realm& realm, std::size_t members, std::function<void()> line_received) -> Speaker {
        auto& world = realm.scr_world();
        // Requests of other methods pass through without being counted, and false leaves every
        // request to the realm.
        world.intercept([line_received](realm::ClassicLink&, classic::ClassicFrame const& request) {
            if (request.header.method == scr::method::send_message)
                line_received();
            return false;
        });
        auto const stage = world.stage();
        // The number makes both the name and the account distinct: the third guest is "Guest2"
        // with account 900002. A player has to be added to the stage before it can enter the
        // channel.
        for (std::uint32_t number = 0; number < members; ++number)
            stage->enter(stage->add({"Guest" + std::to_string(number), 900'000 + number}), stage->public_channel());
        auto& speaker = *stage->public_channel().members.front();
        // Asks `world` for the stage at each call. The `stage` above is a local variable, and a
        // reference to it would dangle as soon as `populate` returns.
        return [&](std::string const& line) { world.stage()->say(speaker, line); };
    },
};

inline constexpr Game reforged{
    .product = ProductKind::Warcraft3,
    .shown =
        [](app::OmbrivantelView& view) {
            auto const* const tab = view.wc3_ui->tabs.shown();
            if (!tab)
                return ShownChannel{};
            auto const& entries = tab->transcript.entries;
            auto const* line = std::get_if<app::Wc3TranscriptEntry::ChatLine>(&entries.back().content);
            // The speaker's name is part of the text.
            auto const said = line ? std::string_view(line->text).substr(line->text.find(": ") + 2) : "";
            return ShownChannel{tab->members.size(), entries.size(), tab->transcript.scroll, said};
        },
    .join = app::staged_reforged::join,
    .hear =
        [](app::StagedChat& chat, std::size_t speaker, std::string line) {
            // The notice has a single text, so the speaker is written into it in the form that
            // `shown` takes apart. For the name "Ann" and the line "gl: hf", the text is "Ann: gl:
            // hf"; the first ": " is at 3, and the text from 5 on is "gl: hf" again. Change the
            // separator in both places.
            auto text = *speaker_at(speaker).display_name + ": " + line;
            app::staged_reforged::hear(chat, {wc3::Wc3Activity::ChannelNotice{std::move(text)}});
        },
    .populate = [](realm::Realm& realm, std::size_t members, std::function<void()> line_received) -> Speaker {
        auto& world = realm.wc3_world();
        world.intercept([line_received](realm::ClassicLink&, classic::ClassicFrame const& request) {
            if (request.header.method == wc3::method::send_message)
                line_received();
            return false;
        });
        auto& square = world.stage()->channels().front();
        auto& speaker = *world.stage()->populate(square, members).front();
        return [&](std::string const& line) { world.stage()->say(speaker, square, line); };
    },
};

inline constexpr Game games[] = {starcraft2, remastered, reforged};

} // namespace bench
