#include "gallery/page.h"
#include "toolkit/testing/sample_chat.h"

namespace gallery {
namespace {

using namespace toolkit;

Exhibit const chat{{
    .name = "toolkit-chat",
    .make_view = [] { return [chat = std::make_shared<SampleChat>(2000, 800)](Window&) { return chat->view(); }; },
    .pose =
        [](TestWindow& window) {
            window.click("editor");
            window.type("on my way, save me a seat");
            window.hover({"member", 2});
            window.advance(1s);
        },
}};

} // namespace
} // namespace gallery
