#include "system/random.h"

#include "system/result.h"

#include <openssl/rand.h>

namespace {

class SecureRandom final : public Random {
public:
    void fill(std::span<std::uint8_t> bytes) override
    {
        if (RAND_bytes_ex(nullptr, bytes.data(), bytes.size(), 0) != 1)
            panic("the system must be able to give random bytes");
    }
};

} // namespace

Random& secure_random()
{
    static SecureRandom random;
    return random;
}
