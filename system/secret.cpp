#include "system/secret.h"

#include <cstring>

namespace {

template <class Buffer>
void wipe_whole(Buffer& buffer)
{
    buffer.resize(buffer.capacity());
    wipe(buffer.data(), buffer.size());
    buffer.clear();
}

} // namespace

void wipe(void* memory, std::size_t size)
{
    if (size > 0)
        explicit_bzero(memory, size);
}

void wipe(std::string& text)
{
    wipe_whole(text);
}

void wipe(Bytes& bytes)
{
    wipe_whole(bytes);
}

std::optional<SecretBytes> SecretBytes::from(SecretBuffer bytes)
{
    if (bytes.empty())
        return std::nullopt;
    return SecretBytes(std::move(bytes));
}

std::optional<SecretBytes> SecretBytes::copy_of(ByteView bytes)
{
    return from(SecretBuffer(bytes.begin(), bytes.end()));
}
