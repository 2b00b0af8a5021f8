#include "app/sessions/notices.h"

#include "ui/products/modal/transitions.h"

namespace app {

namespace {

void show(OmbrivantelView& view, WarningNotice notice)
{
    end_warning(view);
    view.warning_notice = std::move(notice);
}

} // namespace

void show_plain_notice(OmbrivantelView& view, std::string title, std::string message)
{
    show(view, {std::move(title), std::move(message)});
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
    auto& notice = view.warning_notice;
    if (notice && notice->tab && notice->tab->product == product && notice->tab->id == tab_id)
        notice.reset();
}

void close_warning(OmbrivantelView& view)
{
    if (auto& notice = view.warning_notice; notice && !notice->closing())
        notice->close_at = view.now() + ui::modal::closing_time;
}

void end_warning(OmbrivantelView& view)
{
    if (auto const notice = std::exchange(view.warning_notice, {}); notice && notice->tab)
        notice->tab->remove();
}

} // namespace app
