#include "app/products/wc3/clan_hall.h"

#include "app/products/wc3/wc3_ui_state.h"
#include "app/shell/dialogs/modal_layer.h"
#include "app/state/overlays.h"
#include "core/battle_tag.h"
#include "system/strings.h"
#include "system/unicode.h"
#include "ui/products/wc3/clan_hall.h"

#include <unordered_set>

namespace app {

using namespace toolkit;

namespace {

using Clan = wc3::Wc3ClanSnapshot;

constexpr auto game = ProductKind::Warcraft3;

/// The name in lower case and without its number. Clan and channel may report different numbers for a player, or none.
std::string key_of(std::string_view name)
{
    return unicode::to_lower(strip_discriminator(name));
}

std::unordered_set<std::string> presence_keys(Wc3ChannelTab const* tab)
{
    std::unordered_set<std::string> keys;
    if (tab)
        for (auto const& member : tab->members)
            keys.insert(key_of(member.name));
    return keys;
}

struct ListedMember {
    std::string key;
    ui::wc3::ClanMemberRow row;
};

bool compare_members(ListedMember const& a, ListedMember const& b)
{
    auto const place = [](ListedMember const& member) {
        return std::tuple(member.row.rank, !member.row.present, std::string_view(member.key));
    };
    return place(a) < place(b);
}

std::vector<ListedMember> members_in_order(Wc3UiState const& state, Account const& account)
{
    auto const present = presence_keys(state.tabs.shown());
    // If the clan lists the user's id, only the id identifies the user. A name may be a namesake's.
    bool const listed_by_id =
        account.id && std::ranges::count(state.clan.members, *account.id, &wc3::Wc3ClanMember::account_id) > 0;
    std::vector<ListedMember> listed;
    for (auto const& member : state.clan.members) {
        auto const name = strip_discriminator(member.name);
        bool const has_the_name =
            account.name && strings::equal_ignoring_ascii_case(name, strip_discriminator(*account.name));
        bool const is_self = has_the_name && (!listed_by_id || member.account_id == account.id);
        auto const key = key_of(member.name);
        listed.push_back({key, {name, member.rank, is_self, present.contains(key)}});
    }
    std::ranges::stable_sort(listed, compare_members);
    return listed;
}

Element clan_roll(OmbrivantelView const& view, Clan::Member const& clan)
{
    auto const& state = *view.wc3_ui;
    auto const* const members =
        frame_new<std::vector<ListedMember>>(members_in_order(state, view.session(game).account));
    return ui::wc3::clan_roll({
        .name = clan.name,
        .tag = clan.tag,
        .description = clan.description,
        .message_of_the_day = clan.message_of_the_day,
        .member_count = members->size(),
        .member = [members](size_t position) { return (*members)[position].row; },
        .scroll = state.clan_scroll,
        .failure = state.clan.failure,
    });
}

Element hall_content(OmbrivantelView const& view)
{
    auto const& snapshot = view.wc3_ui->clan;
    if (auto const* const clan = std::get_if<Clan::Member>(&snapshot.state))
        return clan_roll(view, *clan);
    return std::holds_alternative<Clan::None>(snapshot.state) ? ui::wc3::no_clan()
                                                              : ui::wc3::clan_awaited(snapshot.failure);
}

} // namespace

Element render_clan_hall(OmbrivantelView& view, Window& window)
{
    dialogs::Dialog const hall{
        .cover_id = "wc3-clan-dismiss",
        .panel_id = "wc3-clan-modal",
        .size = dialogs::size_to_fit(window, ui::wc3::clan_hall_size),
        .closing = view.shell_overlay.closing(),
        .title = ui::modal::title(game, "CLAN HALL"),
        .body = hall_content(view),
        .close_id = "wc3-clan-close",
        .lets_through = true,
    };
    return dialogs::modal_layer(view, window, hall);
}

} // namespace app
