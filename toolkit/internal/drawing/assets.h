#pragma once

namespace toolkit {

/// Called after each frame. A large picture that no window shows and nobody keeps is dropped a little later, and
/// decoded anew if it is ever asked for again.
void release_unused_assets();

} // namespace toolkit
