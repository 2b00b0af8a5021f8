/*
 * Chooses and draws the two text lines of a card: the account with its region, and the state of
 * the session. `account_identity` and `availability_texts` pick the words, and `region_line` and
 * `availability_line` lay them out. Texts of a session come first. Without them, an owned card
 * shows the game's samples in a preview and stays blank when live.
 */
#include "ui/products/game_card/lines.h"

#include "ui/foundation/fonts.h"
#include "ui/foundation/scrollbar.h"

#include <fmt/core.h>

namespace ui::game_card {

using namespace toolkit;

namespace {

bool shows_samples(GameCardInfo const& info)
{
    return !info.texts && !info.live;
}

std::string without_brackets(std::string_view tag)
{
    // Brackets are stripped from both ends only. "<<OWL>>" starts at 2 and ends at 4, which gives
    // "OWL", and "<>" has no other character and gives an empty tag.
    auto const first = tag.find_first_not_of("<>");
    return first == tag.npos ? "" : std::string(tag.substr(first, tag.find_last_not_of("<>") - first + 1));
}

std::optional<std::string_view> region_of(GameProduct const& game, GameCardInfo const& info)
{
    if (shows_samples(info))
        return game.sample_region;
    return info.texts ? region_name(info.texts->region) : std::nullopt;
}

Availability session_availability(GameCardTexts const& texts, GameCardVisual const& visual)
{
    // A running stage hides the channel. The step is only added to a stage text and never stands
    // alone.
    if (texts.stage_text)
        return {.detail = texts.stage_step ? *texts.stage_text + " · " + *texts.stage_step : *texts.stage_text};
    if (texts.channel_name)
        return {"→ " + *texts.channel_name, texts.online_count ? fmt::format("· {} online", *texts.online_count) : ""};
    return {.detail = visual.status_line};
}

Availability sample_availability(GameProduct const& game, GameCardState state, GameCardVisual const& visual)
{
    auto const line = game.sample_channel_line;
    if (state == GameCardState::Focused || state == GameCardState::Connecting)
        return {.detail = visual.status_line};
    if (state != GameCardState::Connected)
        return {.detail = std::string(line)};
    // Skipping one byte drops the space but keeps the dot: "Nightwatch · 24 online" is split into
    // "→ Nightwatch" and "· 24 online". Without a separator the whole line becomes the link.
    auto const cut = line.find(" · ");
    return {fmt::format("→ {}", line.substr(0, cut)), cut == line.npos ? "" : std::string(line.substr(cut + 1))};
}

/// A text that is cut off if it does not fit into its line.
Element truncated_text(std::string_view content)
{
    // A flex item does not shrink below its content by default. The minimum of 0 allows it, and
    // only then can the ellipsis appear.
    return text(content).min_w(0).ellipsis();
}

/// The full reason why the connection failed. The card grows by a few lines for it, and a longer text scrolls.
Element failure_text(GameProduct const& game, std::string_view reason, GameCardMetrics const& metrics)
{
    constexpr float line_height = 17, most_lines = 5;
    constexpr float scrollbar_room = 14; // the scrollbar lies in the card's padding
    // The scroll position is kept under a key with the game's index, so it survives a redraw and
    // two failed cards do not share it.
    auto const scroll = element_state<ScrollState>({"card-error", index_of(game.kind)});
    auto const lines = div().id("card-error").scroll(scroll).pad(0, scrollbar_room, 0, 0).child(reason);
    lines.font_size(metrics.status_size).line_height(line_height).color(game.warn);
    // The box grows to at most 5 * 17 = 85. The negative margin widens it by the same 14 that the
    // padding takes from the text, so the lines keep their width and the scrollbar lies beside
    // them.
    return attach_scrollbar(lines, scroll, ScrollbarStyle::for_product(game.kind))
        .max_h(most_lines * line_height)
        .margin_right(-scrollbar_room);
}

} // namespace

Identity account_identity(GameProduct const& game, GameCardInfo const& info)
{
    Identity identity{.name = std::string(info.live ? "" : game.sample_account)};
    if (info.texts) {
        identity.clan_tag = without_brackets(info.texts->clan_tag.value_or(""));
        // Without an account name, a live card falls back to an empty name and a preview to the
        // sample account.
        identity.name = info.texts->account_name.value_or(identity.name);
    } else if (!info.live) {
        identity.clan_tag = without_brackets(game.tag.value_or(""));
    }
    // The tag is drawn separately, so a name that already begins with it loses it: "<OWL> Wren"
    // becomes "Wren". The prefix includes the space, so "<OWL>Wren" is left alone.
    if (auto const prefix = "<" + identity.clan_tag + "> ";
        !identity.clan_tag.empty() && identity.name.starts_with(prefix))
        identity.name.erase(0, prefix.size());
    return identity;
}

Availability availability_texts(GameProduct const& game, GameCardInfo const& info, GameCardVisual const& visual)
{
    // Ownership is checked first, so a game that is not owned says so even if there are texts.
    if (!info.owned)
        return {.detail = "Not on this account"};
    if (info.texts)
        return session_availability(*info.texts, visual);
    return info.live ? Availability{} : sample_availability(game, info.card_state, visual);
}

Element region_line(GameProduct const& game, GameCardInfo const& info, GameCardMetrics const& metrics)
{
    auto const [clan_tag, name] = account_identity(game, info);
    auto const line = text_line(metrics, game.text);
    // The tag and the region have a fixed width, so a long name is the part that gives way.
    if (!clan_tag.empty())
        line.child(text("<" + clan_tag + ">").fixed().color(game.badge));
    line.child(truncated_text(name));
    if (auto const region = region_of(game, info))
        line.child(text(fmt::format("· {}", *region)).fixed().color(game.text_dim));
    return line;
}

Element availability_line(GameProduct const& game, GameCardInfo const& info, GameCardVisual const& visual,
                          GameCardMetrics const& metrics)
{
    auto const [link, detail] = availability_texts(game, info, visual);
    // Only a reason reported by the session gets the taller block. An unreachable card without a
    // stage text keeps its single line. The link can be ignored here, since a stage text leaves it
    // empty.
    if (info.card_state == GameCardState::Unreachable && info.texts && info.texts->stage_text)
        return failure_text(game, detail, metrics);
    auto const line = text_line(metrics, game.text_dim);
    if (!link.empty())
        line.child(text(link).fixed().weight(fonts::bold).color(game.accent));
    return line.child(truncated_text(detail));
}

Element text_line(GameCardMetrics const& metrics, Color color)
{
    return div().row().gap(5).clip().nowrap().font_size(metrics.status_size).color(color);
}

} // namespace ui::game_card
