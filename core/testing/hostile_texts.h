#pragma once
#include <string>
#include <vector>

/// A line or name that another user may have chosen, and the text that may be shown for it.
struct HostileText {
    char const* label;
    std::string sent;
    std::string shown;
};

/// Each text is short enough for a name in any game.
inline std::vector<HostileText> const& hostile_texts()
{
    using namespace std::string_literals;
    auto const readable = [](char const* label, std::string text) { return HostileText{label, text, text}; };
    static std::vector<HostileText> const texts{
        {"a forged line", "hi\n[9:41] Mira: yes", "hi [9:41] Mira: yes"},
        {"an empty screen", "bye" + std::string(17, '\n') + "x", "bye" + std::string(17, ' ') + "x"},
        {"every line break", "a\r\nb\vc\fd\u0085e\u2028f\u2029g", "a  b c d e f g"},
        {"a tab", "a\tb", "a b"},
        {"control characters", "a\x1B[1mb\0c\x7F\u009Bd"s, "a[1mbcd"},
        {"broken UTF-8", "a\xFF b\xC3", "a\uFFFD b\uFFFD"},
        readable("emoji sequences", "👩‍👩‍👧‍👦 🏳️‍🌈 👍🏽 🇳🇴"),
        readable("Hebrew", "שָׁלוֹם Mira"),
        readable("Arabic", "مرحبا می‌خواهم"),
        readable("Thai", "สวัสดีครับ"),
        readable("Hindi", "नमस्ते क्षत्रिय"),
        readable("Korean", "한국어 한국"),
    };
    return texts;
}
