#include "app/sessions/notices.h"

#include "app/products/sc2/actions/conversations.h"
#include "app/products/sc2/actions/transcript.h"
#include "ui/products/modal/transitions.h"

namespace app {
namespace {

using Kind = WarningNotice::Kind;

void show(OmbrivantelView& view, WarningNotice notice)
{
    end_warning(view);
    view.warning_notice = std::move(notice);
}

} // namespace

void show_plain_notice(OmbrivantelView& view, std::string title, std::string message)
{
    show(view, {Kind::Plain, view.active_product, std::move(title), std::move(message)});
}

void show_disconnect_warning(OmbrivantelView& view, ProductKind product, std::string message)
{
    view.session(product).status.set_modal_open(false);
    show(view, {Kind::Disconnected, product, "DISCONNECTED", std::move(message)});
}

void show_channel_error(OmbrivantelView& view, std::string message, TabId tab_id)
{
    bool const disconnected = view.warning_notice && view.warning_notice->kind == Kind::Disconnected;
    if (view.is_shown(ProductKind::StarCraft2) && !disconnected)
        return show(view, {Kind::Channel, ProductKind::StarCraft2, "CHANNEL", std::move(message), tab_id});
    remove_refused_tab(view, tab_id);
    append_notice(view, std::move(message));
}

void close_warning(OmbrivantelView& view)
{
    auto& notice = view.warning_notice;
    if (notice && notice->kind != Kind::Disconnected && !notice->closing())
        notice->close_at = view.now() + ui::modal::closing_time;
}

void finish_closing_warning(OmbrivantelView& view)
{
    end_warning(view);
    auto const& error = view.active_session().status.error;
    if (error && view.shell_shown() && !view.connection_modal_visible())
        show_disconnect_warning(view, view.active_product, *error);
}

void end_warning(OmbrivantelView& view)
{
    if (auto const notice = std::exchange(view.warning_notice, {}); notice && notice->tab_id)
        remove_refused_tab(view, *notice->tab_id);
}

} // namespace app
