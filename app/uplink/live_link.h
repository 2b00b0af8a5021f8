#pragma once

#include <mutex>
#include <optional>
#include <string>

namespace app {

/// What the settings show of the Live link. Any thread may read and write it; a change redraws the windows.
class LiveLinkShared {
public:
    using Text = std::optional<std::string>;

    /// The address of the public page.
    Text link_url() const { return read(link_url_); }
    /// The latest problem; none while all is well.
    Text status_text() const { return read(status_text_); }

    void set_link_url(Text url) { write(link_url_, std::move(url)); }
    void set_status_text(Text status) { write(status_text_, std::move(status)); }

private:
    Text read(Text const& slot) const;
    void write(Text& slot, Text);

    mutable std::mutex mutex_;
    Text link_url_, status_text_;
};

/// Puts the link on the clipboard, if there is one.
void copy_live_link(LiveLinkShared const&);

} // namespace app
