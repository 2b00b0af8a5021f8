#include "core/bgs/handoff_request.h"

namespace bgs {

CoreResult<ClientRequest> build_native_client_request(LogonSession const& logon)
{
    if (logon.game_account_id.empty())
        return fail(CoreError::BgsWire, "LogonResult named no game account for this product");
    ClientRequest request{.game_account_id = logon.game_account_id.front()};
    request.attribute = {
        {"LogonTokenRequest", {.string_value = "0.0.1"}},
        {"environment", {.string_value = "US"}},
        {"session_key", {.blob_value = secret_copy(logon.session_key.view())}},
        {"locale", {.string_value = "enUS"}},
    };
    return request;
}

CoreResult<NativeHandoff> request_native_handoff(BgsClient& client, LogonSession const& logon)
{
    auto const request = TRY(build_native_client_request(logon));
    auto const body =
        TRY(client.call(method::process_client_request, "GameUtilities.ProcessClientRequest", proto::encode(request)));
    return NativeHandoff::from_client_response(body);
}

} // namespace bgs
