#pragma once
#include "core/error.h"
#include "system/environment.h"

namespace wc3 {

/// Removes the cookie by which the classic service knows the user again. Having none is no error.
CoreResult<> delete_offline_cookie(Environment const&);

} // namespace wc3
