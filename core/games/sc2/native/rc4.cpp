/*
 * Implements the RC4 stream cipher: the constructor shuffles a permutation of 0 to 255 by the key,
 * and `apply` XORs bytes with the stream drawn from it. The indices persist between calls, so both
 * ends must process the same bytes in the same order.
 */
#include "core/games/sc2/native/rc4.h"

#include "system/secret.h"

#include <numeric>
#include <utility>

namespace sc2 {

Rc4State::Rc4State(ByteView key)
{
    std::iota(permutation_.begin(), permutation_.end(), 0);
    std::uint8_t j = 0;
    for (std::size_t k = 0; k < permutation_.size(); ++k) {
        // `j` wraps modulo 256, so it is always a valid index; a key shorter than 256 bytes is
        // repeated.
        j += permutation_[k] + key[k % key.size()];
        std::swap(permutation_[k], permutation_[j]);
    }
}

Rc4State::~Rc4State()
{
    wipe(this, sizeof *this);
}

void Rc4State::apply(std::span<std::uint8_t> bytes)
{
    for (auto& byte : bytes) {
        j_ += permutation_[++i_];
        std::swap(permutation_[i_], permutation_[j_]);
        byte ^= permutation_[static_cast<std::uint8_t>(permutation_[i_] + permutation_[j_])];
    }
}

} // namespace sc2
