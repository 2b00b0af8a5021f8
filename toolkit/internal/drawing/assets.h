#pragma once

namespace toolkit {

/// Called after each frame. Large assets that are no longer used are dropped a few seconds later, and decoded again
/// when needed.
void release_unused_assets();

} // namespace toolkit
