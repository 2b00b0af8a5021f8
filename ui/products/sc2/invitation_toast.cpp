#include "ui/products/sc2/invitation_toast.h"

#include "toolkit/image.h"
#include "ui/foundation/easing.h"
#include "ui/foundation/fonts.h"
#include "ui/products/buttons.h"

namespace ui::sc2 {

using namespace toolkit;

namespace {

constexpr Size card_size{412, 105};
constexpr float card_padding = 18;
constexpr float beside_the_buttons = 90;
constexpr Duration entering_time = 220ms;
constexpr float sliding_distance = 34;

constexpr Color title_color = hsla(0.5510f, 0.7734f, 0.6020f, 1);
constexpr Color name_color = hsla(0.5933f, 0.5556f, 0.9118f, 1);
constexpr Color message_color = hsla(0.5926f, 0.2217f, 0.6020f, 1);

Element line(std::string_view words, float height, float font_size, Color color)
{
    return div().h(height).clip().line_height(height).font_size(font_size).color(color).child(words);
}

/// The group's name may extend below the buttons; the other lines end beside them.
Element texts(InvitationToast const& toast)
{
    auto const column = div().absolute().left(80).right(card_padding).top(24).col().gap(3).nowrap();
    return column.child(line("GROUP INVITATION", 12, 9, title_color).w(beside_the_buttons).weight(fonts::bold))
        .child(line(toast.inviter, 18, 14, name_color).w(beside_the_buttons).weight(600))
        .child(line("invited you to join", 13, 10, message_color).w(beside_the_buttons))
        .child(line(toast.group, 13, 10, name_color).ellipsis());
}

Element buttons(InvitationToast const& toast)
{
    auto const decline =
        toast_action_button({"invitation-decline", toast.invitation_id}, "DECLINE", ButtonRank::Secondary);
    auto const accept = toast_action_button({"invitation-accept", toast.invitation_id}, "ACCEPT", ButtonRank::Primary);
    auto const answers = [answer = toast.on_answer](bool accepts) {
        return [answer, accepts](Event const& click) {
            if (!click.slipped)
                answer(accepts);
        };
    };
    auto const row = div().absolute().right(card_padding).top(33).row().gap(8);
    return row.child(decline.size(104, 38).on_click(answers(false)))
        .child(accept.size(104, 38).on_click(answers(true)));
}

void slide_out(Element card, float progress)
{
    card.left(sliding_distance * progress).opacity(1 - progress);
}

void slide_in(Element card, float progress)
{
    slide_out(card, 1 - progress);
}

} // namespace

Element InvitationToast::render() const
{
    auto const card = div().id({"invitation-card", invitation_id}).size(card_size.w, card_size.h);
    card.occlude(Occlusion::AllButWheel)
        .font(fonts::eurostile)
        .child(image(asset("images/toast/toast-background.png")).cover().full())
        .child(image(asset("images/toast/toast-badge.png"), Fit::Contain)
                   .absolute()
                   .left(card_padding)
                   .top(27)
                   .size(48, 50))
        .child(texts(*this))
        .child(buttons(*this));
    if (answered)
        return card.animate({"invitation-close", invitation_id}, {leaving_time, ease_in_out_quad}, slide_out);
    return card.animate({"invitation-open", invitation_id}, {entering_time, ease_in_out_quad}, slide_in);
}

Element toast_stack()
{
    return div().id("invitation-toasts").absolute().right(24).bottom(24).w(card_size.w).col().gap(12);
}

} // namespace ui::sc2
