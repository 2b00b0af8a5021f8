#pragma once
#include "system/bytes.h"

#include <array>
#include <cstdint>
#include <span>

namespace sc2 {

/// The key stream of one direction of a native connection. Wiped on destruction.
class Rc4State {
public:
    /// The key must not be empty.
    explicit Rc4State(ByteView key);
    Rc4State(Rc4State const&) = delete;
    Rc4State& operator=(Rc4State const&) = delete;
    ~Rc4State();

    /// Encrypts or decrypts the bytes in place; both are the same operation.
    void apply(std::span<std::uint8_t>);

private:
    std::array<std::uint8_t, 256> permutation_;
    std::uint8_t i_ = 0;
    std::uint8_t j_ = 0;
};

} // namespace sc2
