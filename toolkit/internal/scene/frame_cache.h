#pragma once

#include <string>
#include <type_traits>
#include <unordered_map>

namespace toolkit {

/// Keeps values for as long as frames keep asking for them.
template <class Key, class Value>
class FrameCache {
public:
    /// A value outlives the last frame that used it by `spare_frames`.
    explicit FrameCache(unsigned spare_frames) : spare_frames_(spare_frames) {}

    /// Empty if it is new.
    Value& operator[](Key const& key)
    {
        auto& entry = entries_[key];
        entry.last_used = frame_;
        return entry.value;
    }

    void end_frame()
    {
        std::erase_if(entries_, [this](auto const& entry) { return frame_ - entry.second.last_used > spare_frames_; });
        ++frame_;
    }

private:
    struct Entry {
        Value value;
        unsigned last_used = 0;
    };

    std::unordered_map<Key, Entry> entries_;
    unsigned spare_frames_;
    unsigned frame_ = 0;
};

/// Adds the bytes of values without padding to a key. Keys are compared whole, not by a hash: strangers choose the
/// texts, and must not be able to make one line stand in for another.
template <class... Values>
void append_to_key(std::string& key, Values const&... values)
{
    static_assert((std::is_trivially_copyable_v<Values> && ...));
    (key.append(reinterpret_cast<char const*>(&values), sizeof values), ...);
}

} // namespace toolkit
