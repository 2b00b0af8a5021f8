#pragma once
#include <functional>
#include <string_view>

namespace realm {

/// Base class of the stages, through which a test can observe everything that is said. `reader` is the address of the
/// room or person that the text is sent to.
class Audible {
public:
    using Listener = std::function<void(void const* reader, std::string_view text)>;

    /// The listener is called for every line and whisper, under the world's lock.
    void listen(Listener listener) { listener_ = std::move(listener); }

protected:
    void notify_listener(void const* reader, std::string_view text) const
    {
        if (listener_)
            listener_(reader, text);
    }

private:
    Listener listener_;
};

} // namespace realm
