/*
 * Builds the bodies of sign-in records as trees of named drafts and encodes them to bytes. All but
 * one go through `record`, which looks up the type that the protocol assigns to a route and
 * encodes the fields as that struct. The front door's response has no route, so it picks its type
 * directly and drives the bit writer itself. No state is kept between calls, and any failure to
 * find a type or encode a value comes back as the error of the result.
 */
#include "realm/native/logon_records.h"

#include "core/games/sc2/bsn/codec.h"
#include "core/games/sc2/native/protocol.h"

namespace realm::logon_record {
namespace {

using sc2::NativeProtocol;
using sc2::bsn::alternative;
using sc2::bsn::Draft;
using sc2::bsn::members;
namespace logon_route = sc2::logon_route;

constexpr int ping_timeout_ms = 120'000;

CoreResult<Bytes> record(sc2::Route route, sc2::bsn::DraftMembers fields)
{
    auto const& protocol = NativeProtocol::builtin();
    return protocol.encode_struct(route, TRY(protocol.record_type_for_route(route)), std::move(fields));
}

// Keeps the order of the inputs. No inputs give an empty list, which is how `front_logon_response`
// sends a success without a final request.
Draft module_request(std::vector<ModuleInput> const& inputs)
{
    std::vector<Draft> drafts;
    for (auto const& input : inputs)
        drafts.push_back(members({{"m_id", input.id}, {"m_data", input.data}}));
    return sc2::bsn::elements(std::move(drafts));
}

Draft success_common(std::vector<ModuleInput> const& final_request)
{
    return members({{"m_finalRequest", module_request(final_request)}, {"m_pingTimeout", ping_timeout_ms}});
}

} // namespace

CoreResult<Bytes> front_logon_response(Account const& account)
{
    // The given name and surname are sent empty, and the account's one region fills both region
    // members.
    auto success = members({
        {"ResponseSuccessCommon", success_common({})},
        {"m_fullName", members({{"m_givenName", std::string()}, {"m_surname", std::string()}})},
        {"m_accountId", account.id},
        {"m_accountRegion", account.region},
        {"m_accountFlags", 0},
        {"m_gameAccountRegion", account.region},
        {"m_gameAccountName", to_bytes(account.game_account_name)},
        {"m_gameAccountFlags", 0},
        {"m_logonFailures", 0},
    });
    auto response = members({{"m_result", alternative("success", std::move(success))}});

    auto const& protocol = NativeProtocol::builtin();
    // The type comes from the protocol's own list of types, because there is no route to look it
    // up by.
    auto const type = protocol.types().logon_response;
    auto const value = TRY(protocol.build_struct(type, {{"LogonResponse", std::move(response)}}));
    sc2::bsn::BitWriter writer;
    TRY(sc2::bsn::encode(protocol, writer, type, value, sc2::bsn::Reflection::Refused));
    return std::move(writer).into_bytes();
}

CoreResult<Bytes> configuration(bool use_s3_depot)
{
    return record(logon_route::configuration, {{"m_useS3Depot", use_s3_depot}});
}

CoreResult<Bytes> proof_request(std::vector<ModuleInput> const& inputs)
{
    return record(logon_route::proof_request, {{"m_request", module_request(inputs)}});
}

CoreResult<Bytes> regulator_update()
{
    return record(logon_route::regulator_update, {{"m_info", alternative("none")}});
}

CoreResult<Bytes> resume_success(std::vector<ModuleInput> const& final_request)
{
    auto success = members({{"ResponseSuccessCommon", success_common(final_request)}});
    return record(logon_route::resume_response, {{"m_result", alternative("success", std::move(success))}});
}

// The failure is nested twice: the outer choice holds a struct whose own `m_result` is again a
// choice. With code 5 and a wait of 30, the record is failure { m_result: failure { m_error: 5,
// m_wait: 30 } }.
CoreResult<Bytes> resume_failure(std::uint16_t error_code, std::int32_t wait_seconds)
{
    auto detail = alternative("failure", members({{"m_error", error_code}, {"m_wait", wait_seconds}}));
    auto failure = members({{"m_result", std::move(detail)}});
    return record(logon_route::resume_response, {{"m_result", alternative("failure", std::move(failure))}});
}

CoreResult<Bytes> boom(std::uint16_t error_code)
{
    return record(logon_route::boom, {{"m_error", error_code}});
}

} // namespace realm::logon_record
