#pragma once

#include "toolkit/event.h"

#include <string>
#include <utility>

namespace toolkit {

/// Records the order in which listeners are called.
class Journal {
public:
    void add(std::string_view word) { words_.append(words_.empty() ? "" : " ").append(word); }

    auto notes(std::string word)
    {
        return [this, word = std::move(word)] { add(word); };
    }

    auto stops(std::string word)
    {
        return [this, word = std::move(word)](Event const& event) {
            add(word);
            event.stop();
        };
    }

    /// Returns the words recorded since the last call.
    std::string take() { return std::exchange(words_, {}); }

private:
    std::string words_;
};

} // namespace toolkit
