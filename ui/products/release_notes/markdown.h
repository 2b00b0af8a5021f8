#pragma once

#include "ui/products/release_notes/blocks.h"

namespace ui::release_notes {

/// Flattens CommonMark with tables, strikethrough and task lists into blocks. Any text is valid Markdown.
std::vector<NoteBlock> parse_markdown(std::string_view);

} // namespace ui::release_notes
