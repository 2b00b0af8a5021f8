#pragma once

#include "system/bytes.h"
#include "system/random.h"

#include <random>

/// Pseudo-random bytes, the same on every run.
class SeededRandom final : public Random {
public:
    explicit SeededRandom(std::uint64_t seed = 1) : engine_(seed) {}

    void fill(std::span<std::uint8_t> bytes) override
    {
        for (auto& byte : bytes)
            byte = static_cast<std::uint8_t>(engine_());
    }

    std::size_t below(std::size_t limit) { return engine_() % limit; }

    /// Random bytes of a random length below `limit`.
    Bytes noise(std::size_t limit)
    {
        Bytes bytes(below(limit));
        fill(bytes);
        return bytes;
    }

private:
    std::mt19937_64 engine_;
};
