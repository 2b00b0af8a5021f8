#pragma once

#include "toolkit/frame_memory.h"

#include <algorithm>
#include <memory_resource>
#include <string_view>
#include <vector>

namespace toolkit {

/// The memory of one frame: allocated piece by piece, freed all at once.
class Arena {
public:
    ~Arena() { clear(); }

    void* allocate(size_t size, size_t alignment, void (*destroy)(void*));
    std::pmr::memory_resource* resource() { return &memory_; }
    void clear();

private:
    struct Tenant {
        void* object;
        void (*destroy)(void*);
    };

    static constexpr size_t first_block = 64 * 1024;

    std::pmr::monotonic_buffer_resource memory_{first_block};
    std::vector<Tenant> tenants_;
};

/// Joins two lists into a copy that lasts as long as the frame.
template <class T>
std::span<T const> frame_copy(std::span<T const> items, std::span<T const> more = {})
{
    static_assert(std::is_trivially_copyable_v<T>);
    size_t const count = items.size() + more.size();
    if (count == 0)
        return {};
    auto* copy = static_cast<T*>(frame_allocate(count * sizeof(T), alignof(T), nullptr));
    std::copy(more.begin(), more.end(), std::copy(items.begin(), items.end(), copy));
    return {copy, count};
}

inline std::string_view frame_copy(std::string_view text)
{
    auto const copy = frame_copy<char>(text);
    return {copy.data(), copy.size()};
}

/// Adds to a list that lives in the frame. Such lists hold a handful of items, so copying them is cheap.
template <class T>
void frame_append(std::span<T const>& list, T const& item)
{
    list = frame_copy<T>(list, {&item, 1});
}

} // namespace toolkit
