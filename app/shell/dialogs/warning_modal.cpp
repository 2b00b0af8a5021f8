#include "app/shell/dialogs/warning_modal.h"

#include "app/application/actions.h"
#include "app/sessions/connection.h"
#include "app/sessions/notices.h"
#include "app/shell/dialogs/modal_layer.h"
#include "system/strings.h"
#include "toolkit/application.h"

namespace app {

using namespace toolkit;
namespace modal = ui::modal;

namespace {

Element quit_or_reconnect(OmbrivantelView* view, ProductKind product)
{
    return modal::button_row({
        modal::button("disconnect-quit", product, "QUIT", {.rank = ui::ButtonRank::Secondary, .alarm = true},
                      [] { perform(action::quit); }),
        modal::button("disconnect-reconnect", product, "RECONNECT", {.alarm = true},
                      [view, product] { reconnect(*view, product); }),
    });
}

Element acknowledge(OmbrivantelView* view, ProductKind product)
{
    return modal::button("channel-error-close", product, "CLOSE", {.alarm = true}, [view] { close_warning(*view); });
}

} // namespace

Element render_warning_modal(OmbrivantelView& view, Window& window)
{
    auto const& notice = *view.warning_notice;
    auto const product = view.dialog_product();
    bool const disconnected = notice.kind == WarningNotice::Kind::Disconnected;

    auto const body = modal::body(product).children({
        disconnected ? modal::lost_connection_caption(product) : Element{},
        modal::scrolling_message("warning-message", product, notice.message),
        disconnected ? quit_or_reconnect(&view, product) : acknowledge(&view, product),
    });
    return dialogs::modal_layer(view, window,
                                {.cover_id = "warning-cover",
                                 .panel_id = "warning-modal",
                                 .size = {620, 310},
                                 .dressing = ui::Dressing::Alarm,
                                 .closing = notice.closing(),
                                 .title = modal::alarm_title(product, strings::ascii_upper(notice.title)),
                                 .body = body});
}

} // namespace app
