#include "app/protocol_viewer/model/pane_layout.h"
#include "app/protocol_viewer/testing/staged_traffic.h"
#include "app/protocol_viewer/viewer_window.h"
#include "gallery/page.h"
#include "ui/foundation/text_input_actions.h"

namespace gallery {
namespace {

using namespace toolkit;
using app::protocol_viewer::PaneLayout;
using app::protocol_viewer::StagedTraffic;

/// The viewer with this many records of mixed kinds. If there are any, a large record follows them.
std::function<View()> viewer(std::size_t records)
{
    return [records]() -> View {
        ui::text_input::default_key_bindings();
        auto const traffic = std::make_shared<StagedTraffic>();
        traffic->mixture(records);
        if (records > 0)
            traffic->bgs_response(64 * 1024);
        return [traffic, view = app::protocol_viewer_view(traffic->store)](Window& window) { return view(window); };
    };
}

/// Selects a record, then moves through its fields by pressing `key` several times.
std::function<void(TestWindow&)> exploring(std::size_t record, char const* key, int times)
{
    return [=](TestWindow& window) {
        window.click({"protocol-record", record});
        window.hover("protocol-field-viewport");
        for (int count = 0; count < times; ++count)
            window.key(key);
    };
}

void rest_on_a_field(TestWindow& window)
{
    window.click_text("service_slot");
    window.move(window.text_bounds("command_id").center());
    window.advance(1s);
}

void search_while_paused(TestWindow& window)
{
    window.click("protocol-capture-toggle");
    window.click({"protocol-service", 1});
    window.advance(1s);
    window.click({"protocol-record", 1});
    window.click({"protocol-field-toggle", 0});
    window.type("name");
    window.advance(1s);
}

bool exhibit_viewers()
{
    Page const pages[] = {
        {.name = "samples", .make_view = viewer(0), .pose = rest_on_a_field},
        {.name = "http", .make_view = viewer(6), .pose = exploring(1, "down", 2)},
        {.name = "bgs", .make_view = viewer(6), .pose = exploring(2, "down", 9)},
        {.name = "native", .make_view = viewer(6), .pose = exploring(3, "down", 6)},
        {.name = "large", .make_view = viewer(6), .pose = exploring(6, "end", 1)},
        {.name = "search", .make_view = viewer(300), .pose = search_while_paused},
        {.name = "empty", .make_view = viewer(0), .pose = [](TestWindow& window) { window.click_text("Clear"); }},
    };
    for (auto const& page : pages) {
        Exhibit{{"viewer-" + page.name, PaneLayout::first_window, page.make_view, page.pose}};
        Exhibit{{"viewer-" + page.name + "-small", PaneLayout::least_window, page.make_view, page.pose}};
    }
    return true;
}

bool const exhibited = exhibit_viewers();

} // namespace
} // namespace gallery
