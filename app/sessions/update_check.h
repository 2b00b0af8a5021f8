#pragma once

namespace app {

struct OmbrivantelView;

/// What "Check for Updates…" does. This client has no update engine, and says so.
void request_update_check(OmbrivantelView&);

} // namespace app
