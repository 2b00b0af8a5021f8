/*
 * Answers each question about a presence status from one row of a constant table, so that word,
 * icon, colour and dimming stay together.
 */
#include "ui/products/presence.h"

#include "ui/products/chrome_images.h"

namespace ui {

using namespace toolkit;

namespace {

struct PresenceLook {
    std::string_view word;
    // A pointer to member, because the image itself is only fetched from `chrome_images()` when an
    // icon is asked for. This lets the table be constant.
    Image ChromeImages::*icon;
    Color color;
    bool dimmed = false;
};

// Rows follow the order of `PresenceStatus`, whose value is the index. A new status needs its row
// at the same position.
constexpr PresenceLook presence_looks[] = {
    {"Available", &ChromeImages::status_available, rgb(0x47d184)},
    {"Away", &ChromeImages::status_away, rgb(0xd6b95a), true},
    {"Busy", &ChromeImages::status_busy, rgb(0xe33d45)},
    {"In Game", &ChromeImages::status_in_game, rgb(0x4a9de0)},
    {"Offline", &ChromeImages::status_offline, rgb(0x5b6b80), true},
    {"Presence unknown", &ChromeImages::status_offline, rgb(0x5b6b80), true},
};

PresenceLook const& look_of(PresenceStatus presence)
{
    return presence_looks[static_cast<size_t>(presence)];
}

} // namespace

std::string_view presence_word(PresenceStatus presence)
{
    return look_of(presence).word;
}

Image presence_icon(PresenceStatus presence)
{
    return chrome_images().*look_of(presence).icon;
}

Color presence_color(PresenceStatus presence)
{
    return look_of(presence).color;
}

bool is_dimmed(PresenceStatus presence)
{
    return look_of(presence).dimmed;
}

} // namespace ui
