#include "app/products/wc3/portraits.h"

#include "app/products/wc3/wc3_ui_state.h"

#include <fmt/core.h>

#include <unordered_map>

namespace app {
namespace {

constexpr auto game = ProductKind::Warcraft3;

bool is_bundled(std::string_view id)
{
    bool const well_formed = id.size() == 4 && id[0] == 'p' && id.find_first_not_of("0123456789", 1) == id.npos;
    return well_formed && ((id >= "p001" && id <= "p062") || (id >= "p068" && id <= "p207"));
}

} // namespace

std::string wc3_portrait_path(std::optional<std::string> const& avatar_id)
{
    return fmt::format("images/products/wc3/portraits/{}.png",
                       avatar_id && is_bundled(*avatar_id) ? *avatar_id : "p003");
}

std::string account_portrait_path(OmbrivantelView const& view)
{
    auto const* const user = view.wc3_ui->own_member(view.session(game).account);
    return user ? user->portrait : wc3_portrait_path(std::nullopt);
}

void refresh_friend_portraits(OmbrivantelView& view)
{
    std::unordered_map<std::uint64_t, SocialEntry*> unseen;
    for (auto& entry : view.session(game).social.entries) {
        entry.portrait.reset();
        if (auto const* const account = entry.target.get_if<WhisperTarget::Wc3Account>())
            unseen.emplace(account->id, &entry);
    }
    for (auto const& tab : view.wc3_ui->tabs.open)
        for (auto const& member : tab.members)
            if (auto const seen = unseen.extract(member.member_id))
                seen.mapped()->portrait = PortraitImage{toolkit::asset(member.portrait)};
}

} // namespace app
