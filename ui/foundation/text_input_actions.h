#pragma once

#include "toolkit/element.h"

#include <memory>
#include <string_view>

namespace ui {

class TextInputView;

namespace text_input {

// Actions that menus offer too. They act on the focused input, if there is one.
inline constexpr std::string_view undo_action = "ombrivantel_input::Undo";
inline constexpr std::string_view redo_action = "ombrivantel_input::Redo";
inline constexpr std::string_view cut_action = "ombrivantel_input::Cut";
inline constexpr std::string_view copy_action = "ombrivantel_input::Copy";
inline constexpr std::string_view paste_action = "ombrivantel_input::Paste";
inline constexpr std::string_view select_all_action = "ombrivantel_input::SelectAll";

/// Binds the editing keys of all text inputs. A binding runs only if no key listener has stopped the key.
void default_key_bindings();

/// Makes the element that holds the input's focus carry out the editing actions.
void listen_to_actions(toolkit::Element, std::shared_ptr<TextInputView> const&);

} // namespace text_input
} // namespace ui
