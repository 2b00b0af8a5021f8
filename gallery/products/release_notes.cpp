#include "gallery/products/contact_sheet.h"
#include "ui/products/release_notes/view.h"

namespace gallery {
namespace {

using namespace toolkit;
using namespace ui;

constexpr std::string_view markdown = R"(# Version 0.2

Channels open **twice as fast**, and `/join` completes *as you type*. ~~Restart required.~~
See [all changes](https://example.org/changes).

## New

1. Whispers survive a reconnect
   - also those still unread
2. Tabs can be dragged into another order

- [x] Clan halls
- [ ] Party invitations

> Your channels and settings are kept.

```
ombrivantel-app --protocol-viewer
```

| Game | Chat |
|-|-|
| StarCraft II | channels, parties |

---
)";

constexpr std::string_view html =
    "<p>Notes in <b\n class=\"lead\">HTML</b> lose their tags.</p>\n\n<p>Each paragraph stays one.</p>";
constexpr std::string_view plain = "Plain notes keep\ntheir line breaks.\n\nAn empty line begins a paragraph.";

View notes_in_every_style()
{
    PerProduct<ReleaseNotes> notes;
    for (auto& column : notes) {
        auto blocks = release_notes::markdown_blocks(markdown, "markdown");
        for (auto const& more : {release_notes::markdown_blocks(html, "html"), release_notes::plain_paragraphs(plain)})
            blocks.insert(blocks.end(), more.begin(), more.end());
        column.replace(std::move(blocks));
    }
    return [notes](Window&) {
        auto const page = stage().row().gap(40);
        for (auto const product : all_products)
            page.child(div()
                           .id({"notes", index_of(product)})
                           .flex1()
                           .min_w(0)
                           .child(release_notes_view(notes[index_of(product)], product)));
        return page;
    };
}

void select_across_blocks(TestWindow& window)
{
    window.drag(window.text_bounds("reconnect").center(), window.text_bounds("dragged").center());
}

Exhibit const notes_page{{.name = "product-release-notes",
                          .size = {1400, 780},
                          .make_view = notes_in_every_style,
                          .pose = select_across_blocks}};

} // namespace
} // namespace gallery
