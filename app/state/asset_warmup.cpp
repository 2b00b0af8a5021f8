/*
 * Draws sample texts in the dialogs' fonts, unseen, for a short time after the first render. The
 * first call starts a timer, and once it has fired, `render` returns an empty element for good.
 */
#include "app/state/asset_warmup.h"

#include "toolkit/window.h"
#include "ui/foundation/fonts.h"

#include <utility>

namespace app {

using namespace toolkit;

namespace {

constexpr Duration warmup_time = 180ms;

constexpr std::string_view titles = "JOIN A CHANNEL  CANCEL  JOIN  CREATE & JOIN";
constexpr std::string_view labels = "Search, or type a channel name  No channels match.                           "
                                    "GROUPS  BATTLE.NET CHANNELS  COMMUNITIES  JOINED  online";

Element warmup_layer()
{
    // The layer is clipped to one pixel and fully transparent, but its texts still get a layout
    // 640 wide.
    auto const layer = div().id("asset-warmup").absolute().top(0).left(0).size(1, 1).clip().opacity(0);
    // Laying out a text loads its font.
    return layer.child(text(titles).w(640).font(ui::fonts::eurostile_extended).weight(ui::fonts::bold).font_size(20))
        .child(text(labels).w(640).font(ui::fonts::body).font_size(14));
}

} // namespace

Element AssetWarmup::render()
{
    // `exchange` returns the old value, so later calls don't restart the timer. Its callback uses
    // `this`, so the object must not move before then.
    if (!std::exchange(started_, true))
        timer_ = after(warmup_time, [this] {
            pending_ = false;
            request_frame();
        });
    return pending_ ? warmup_layer() : Element{};
}

} // namespace app
