#pragma once
#include "core/session/testing/test_client.h"
#include "realm/realm.h"
#include "system/testing/results.h"
#include "system/testing/temporary_folder.h"
#include "system/testing/test_clock.h"

namespace session {

/// A realm in this process whose residents stay silent, a user's folder, and a clock for the user's network thread.
struct RealmTestBed {
    TestClient::Setup setup() const
    {
        return {.home = folder / "home", .profile_file = realm->profile_file(), .clock = clock};
    }
    Path user_file(Path const& name) const { return folder / "home" / "Ombrivantel" / name; }

    TemporaryFolder folder;
    TestClock clock;
    std::unique_ptr<realm::Realm> realm = must(realm::Realm::start(folder / "realm", realm::Residents::Quiet));
};

} // namespace session
