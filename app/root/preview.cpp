#include "app/root/preview.h"

#include "app/state/overlays.h"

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

SocialEntry sample_friend(std::string_view full_name, PresenceStatus presence, std::string const& avatar)
{
    auto entry = SocialEntry::placeholder(full_name);
    entry.presence = presence;
    entry.portrait = PortraitImage{toolkit::asset("images/products/scr/avatars/" + avatar)};
    return entry;
}

void show_remastered_social(OmbrivantelView& view)
{
    view.active_product = ProductKind::Remastered;
    auto& session = view.active_session();
    session.status.enter_stage(ConnectionStage::Done);
    session.account.name = "Commander#1998";
    session.social.entries = {sample_friend("Ilka#2210", PresenceStatus::Available, "avatar_protoss_zealot.jpg"),
                              sample_friend("Brannoch#1407", PresenceStatus::InGame, "avatar_zerg_queen.jpg")};
    session.social.record_whisper("Ilka#2210", "Ready for a game?", false, "4:52 AM");
    overlays::open_overlay(view, ShellOverlay::Social);
}

} // namespace

void offer_sample_update(OmbrivantelView& view)
{
    nlohmann::json const offer{
        {"kind", "available"},           {"version", "0.2.0-preview"}, {"title", "Markdown renderer preview"},
        {"notes", sample_release_notes}, {"notes_format", "markdown"}, {"size", 18 * 1024 * 1024}};
    read_update_event(view.update_dialog.status, offer.dump());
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
