#pragma once

#include "system/bytes.h"

#include <memory>
#include <optional>

/// Overwrites memory with zeros in a way that the optimiser keeps.
void wipe(void* memory, std::size_t size);

/// Overwrites a string or buffer, including its unused capacity, and clears it.
void wipe(std::string&);
void wipe(Bytes&);

/// Wipes all memory before freeing it, so that a growing buffer leaves no copy behind.
template <class T, class Upstream = std::allocator<T>>
struct ZeroingAllocator {
    using value_type = T;

    ZeroingAllocator() = default;
    template <class U, class OtherUpstream>
    ZeroingAllocator(ZeroingAllocator<U, OtherUpstream>)
    {}

    template <class U>
    struct rebind {
        using other = ZeroingAllocator<U, typename std::allocator_traits<Upstream>::template rebind_alloc<U>>;
    };

    T* allocate(std::size_t count) { return Upstream{}.allocate(count); }

    void deallocate(T* memory, std::size_t count)
    {
        wipe(memory, count * sizeof(T));
        Upstream{}.deallocate(memory, count);
    }

    bool operator==(ZeroingAllocator const&) const = default;
};

/// A buffer for secrets and anything derived from them.
using SecretBuffer = std::vector<std::uint8_t, ZeroingAllocator<std::uint8_t>>;

inline SecretBuffer secret_copy(ByteView bytes)
{
    return {bytes.begin(), bytes.end()};
}

/// A credential or key: never empty, never printed, never copied by accident, wiped when freed.
class SecretBytes {
public:
    /// Returns nothing for an empty buffer.
    static std::optional<SecretBytes> from(SecretBuffer);
    static std::optional<SecretBytes> copy_of(ByteView);

    SecretBytes(SecretBytes&&) = default;
    SecretBytes& operator=(SecretBytes&&) = default;

    SecretBytes clone() const { return SecretBytes(bytes_); }
    ByteView view() const { return bytes_; }
    std::size_t size() const { return bytes_.size(); }

private:
    explicit SecretBytes(SecretBuffer bytes) : bytes_(std::move(bytes)) {}

    SecretBuffer bytes_;
};
