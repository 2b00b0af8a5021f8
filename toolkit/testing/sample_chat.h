#pragma once

#include "toolkit/testing/line_editor.h"

#include <deque>

namespace toolkit {

/// A sample chat screen for the gallery and for measurements, built from toolkit elements alone.
struct SampleChat {
    struct Line {
        uint64_t key;
        size_t speaker; ///< among the members
        std::string time, text;
    };

    SampleChat(size_t line_count, size_t member_count);
    void say(size_t speaker, std::string text);
    Element view();

    std::deque<Line> lines;
    std::vector<std::string> members;
    size_t selected_member = 0, selected_tab = 0;
    Scroll transcript = new_scroll(), roster = new_scroll();
    std::shared_ptr<LineEditor> composer = std::make_shared<LineEditor>();
};

} // namespace toolkit
