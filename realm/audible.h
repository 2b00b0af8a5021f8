#pragma once
#include <functional>
#include <string_view>

namespace realm {

/// A stage on which a test can listen. A reader is a room or a person, known by its address, which is nobody else's.
class Audible {
public:
    using Listener = std::function<void(void const* reader, std::string_view text)>;

    /// It hears all that is said on the stage, while the world stands still.
    void listen(Listener listener) { listener_ = std::move(listener); }

protected:
    void let_hear(void const* reader, std::string_view text) const
    {
        if (listener_)
            listener_(reader, text);
    }

private:
    Listener listener_;
};

} // namespace realm
