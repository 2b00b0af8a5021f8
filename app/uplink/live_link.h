#pragma once

#include <functional>
#include <mutex>
#include <optional>
#include <string>

namespace app {

/// The public page's address and the Live link's status, for the settings. Thread-safe.
class LiveLinkShared {
public:
    using Text = std::optional<std::string>;

    /// `changed` runs on the thread that made the change.
    explicit LiveLinkShared(std::function<void()> changed = [] {}) : changed_(std::move(changed)) {}

    /// The address of the public page.
    Text link_url() const { return read(link_url_); }
    /// The latest problem, if any.
    Text status_text() const { return read(status_text_); }

    void set_link_url(Text url) { write(link_url_, std::move(url)); }
    void set_status_text(Text status) { write(status_text_, std::move(status)); }

private:
    Text read(Text const& slot) const;
    void write(Text& slot, Text);

    std::function<void()> const changed_;
    mutable std::mutex mutex_;
    Text link_url_, status_text_;
};

} // namespace app
