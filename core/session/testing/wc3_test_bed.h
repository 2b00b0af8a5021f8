#pragma once
#include "core/session/testing/realm_test_bed.h"

namespace session {

struct Wc3TestBed : RealmTestBed {
    TestClient::Setup wc3_setup() const
    {
        auto mira = setup();
        mira.product = ProductKind::Warcraft3;
        return mira;
    }

    bool has_credential() const { return exists(credential_file); }
    bool has_cookie() const { return exists(cookie_file); }

    Path const credential_file = user_file("web-credentials-W3.bin");
    Path const cookie_file = user_file("WC3/wc3-offline-cookie.bin");
    realm::Account const mira = realm::account_named("Mira");
};

} // namespace session
