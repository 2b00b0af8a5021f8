/*
 * Runs the single warning slot and the queue behind it. A new notice either takes the slot or
 * waits, and a notice that `replace_notice` puts out of the slot also has its tab removed. Closing
 * takes two steps: `close_warning` sets the end of the animation, and `end_warning` puts the next
 * in line into the slot or empties it.
 */
#include "app/sessions/notices.h"

#include "ui/products/modal/transitions.h"

namespace app {

namespace {

/// Removes the tab that a channel notice is about. A second call does nothing.
void remove_tab(WarningNotice& notice)
{
    // The callback is taken out before it runs, so it can't run twice even if it leads back here.
    if (auto const remove = notice.tab ? std::exchange(notice.tab->remove, {}) : nullptr)
        remove();
}

void replace_notice(OmbrivantelView& view, std::optional<WarningNotice> next)
{
    if (auto ended = std::exchange(view.warning_notice, std::move(next)))
        remove_tab(*ended);
}

std::optional<WarningNotice> take_next_in_line(OmbrivantelView& view)
{
    if (view.waiting_notices.empty())
        return std::nullopt;
    auto next = std::move(view.waiting_notices.front());
    view.waiting_notices.pop_front();
    return next;
}

void show(OmbrivantelView& view, WarningNotice notice)
{
    auto const& present = view.warning_notice;
    // A closing notice can be replaced at once, since `close_warning` has already removed its tab.
    if (view.notice_visible() && !present->closing() && (present->tab || notice.tab))
        view.waiting_notices.push_back(std::move(notice));
    else
        replace_notice(view, std::move(notice));
}

} // namespace

void show_plain_notice(OmbrivantelView& view, std::string title, std::string message)
{
    show(view, {std::move(title), std::move(message)});
}

void show_status_line(OmbrivantelView& view, ProductKind product, std::string text)
{
    if (!view.surface(product).status_line(view, text) && view.is_shown(product))
        show_plain_notice(view, "STATUS", std::move(text));
}

void show_channel_error(OmbrivantelView& view, std::string message, WarningNotice::Tab tab)
{
    if (view.is_shown(tab.product) && !view.disconnected_visible())
        return show(view, {"CHANNEL", std::move(message), std::move(tab)});
    tab.remove();
    view.surface(tab.product).status_line(view, message);
}

void withdraw_channel_error(OmbrivantelView& view, ProductKind product, std::uint64_t tab_id)
{
    auto const is_about_it = [=](WarningNotice const& notice) {
        return notice.tab && notice.tab->product == product && notice.tab->id == tab_id;
    };
    // The queue is cleared first, so that the next in line can't be about the same tab.
    std::erase_if(view.waiting_notices, is_about_it);
    // Assigns the slot directly, because `replace_notice` would remove the tab that is to be kept.
    if (view.warning_notice && is_about_it(*view.warning_notice))
        view.warning_notice = take_next_in_line(view);
}

void close_warning(OmbrivantelView& view)
{
    auto& notice = view.warning_notice;
    // A second close must not push the end of the animation further back.
    if (!notice || notice->closing())
        return;
    notice->close_at = view.now() + ui::modal::closing_time;
    remove_tab(*notice);
}

void end_warning(OmbrivantelView& view)
{
    replace_notice(view, take_next_in_line(view));
}

} // namespace app
