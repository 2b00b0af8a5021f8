/*
 * Fills a view with sample content by the same state that the dialogs and overlays draw from, as
 * far as the preview switches ask for it.
 */
#include "app/root/preview.h"

#include "app/products/scr/preview.h"

#include <nlohmann/json.hpp>

namespace app {
namespace {

constexpr char const* sample_release_notes = R"(# What's new

Chat is **faster** and *quieter*. Try `/join`, or read the [full notes](https://example.org/notes).

## Changes

- Whispers survive a lost connection
  - and so do their unread counts
- [x] Backgrounds for each game
- [ ] Sounds

> Your channels and settings stay as they are.

```text
/w Ilka ready for a game?
```

| Key | Does |
|---|---|
| Ctrl+, | opens the settings |
)";

} // namespace

void offer_sample_update(OmbrivantelView& view)
{
    nlohmann::json const offer{
        {"kind", "available"},           {"version", "0.2.0-preview"}, {"title", "Markdown renderer preview"},
        {"notes", sample_release_notes}, {"notes_format", "markdown"}, {"size", 18 * 1024 * 1024}};
    // The sample is written out as JSON text and read back, so its keys and value types must be
    // those that `read_update_event` understands.
    read_update_event(view.update_dialog.status, offer.dump());
    // The status is filled in either case; the design board just keeps the dialog hidden.
    view.update_dialog.visible = view.games.screen != GamesScreenKind::DesignBoard;
}

void fill_preview(OmbrivantelView& view)
{
    if (view.switches.preview_scr_social)
        show_remastered_social(view);
    if (view.switches.preview_update)
        offer_sample_update(view);
}

} // namespace app
