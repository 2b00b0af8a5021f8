#include "core/games/wc3/offline_cookie.h"

#include "system/files.h"
#include "system/folders.h"

namespace wc3 {

CoreResult<> delete_offline_cookie(Environment const& environment)
{
    auto const folder = folders::user_data(environment);
    if (!folder)
        return {};
    if (auto const removed = files::remove(*folder / "WC3" / "wc3-offline-cookie.bin"); !removed)
        return fail(CoreError::Authentication, "WC3 offline cookie could not delete: {}", removed.error().text);
    return {};
}

} // namespace wc3
