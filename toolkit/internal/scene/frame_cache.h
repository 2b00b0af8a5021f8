#pragma once

#include <string>
#include <type_traits>
#include <unordered_map>

namespace toolkit {

/// Caches values for as long as frames use them.
template <class Key, class Value>
class FrameCache {
public:
    /// A value outlives the last frame that used it by `spare_frames`.
    explicit FrameCache(unsigned spare_frames) : spare_frames_(spare_frames) {}

    /// Returns the value of a key, which is empty if the key is new.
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

/// Appends the bytes of values to a key. Their types must have no padding. Keys are compared whole instead of by a
/// hash, because a sender could craft two texts with the same hash.
template <class... Values>
void append_to_key(std::string& key, Values const&... values)
{
    static_assert((std::is_trivially_copyable_v<Values> && ...));
    (key.append(reinterpret_cast<char const*>(&values), sizeof values), ...);
}

} // namespace toolkit
