/*
 * Checks the logon response stored in a handoff against the handoff's own account region and
 * game-account name, and returns the game account's region. The bytes are decoded by the schema,
 * the success branch is picked out, and its fields are then compared or at least required to
 * exist. Any mismatch ends the check with an error, so a caller that gets a region knows that the
 * two agree.
 */
#include "core/bgs/native_handoff.h"
#include "core/games/sc2/bsn/codec.h"
#include "core/games/sc2/bsn/expect.h"
#include "core/games/sc2/native/logon.h"

#include <limits>

namespace sc2::native {
namespace {

CoreResult<BsnValue> decode_logon_response(NativeProtocol const& protocol, ByteView bytes)
{
    bsn::BitReader reader(bytes);
    auto value = TRY(bsn::decode_value(protocol, reader, protocol.types().logon_response, bsn::Reflection::Refused));
    // What is left after the value must be zero bits, so extra data that isn't zero counts as an
    // error.
    if (TRY(reader.read_bits(reader.remaining())) != 0)
        return fail(CoreError::Native, "Front logon response has non-zero trailing padding");
    return value;
}

// The result points into `response`, which must outlive it. Index 0 of the choice is success, and
// any other index is reported as a rejection.
CoreResult<BsnStruct const*> success_in(BsnStruct const& response)
{
    auto const& wrapper = *TRY(bsn::struct_field(response, "LogonResponse", "Front LogonResponse wrapper"));
    auto const& result = *TRY(bsn::choice_field(wrapper, "m_result", "Front logon result"));
    if (result.index != 0)
        return fail(CoreError::Native, "Front native logon was rejected");
    return bsn::expect_struct(*result.value, "Front logon success");
}

} // namespace

CoreResult<std::uint8_t> check_front_logon_response(NativeProtocol const& protocol, bgs::NativeHandoff const& handoff)
{
    // The structs below are references into this value, so it has to live until the function
    // returns.
    auto const value = TRY(decode_logon_response(protocol, handoff.logon_response.view()));
    auto const& response = *TRY(bsn::expect_struct(value, "Front LogonResponse3"));
    auto const& success = *TRY(success_in(response));
    auto const& common = *TRY(bsn::struct_field(success, "ResponseSuccessCommon", "Front logon common state"));

    if (TRY(bsn::integer_field(success, "m_accountRegion", "Front account region")) != handoff.account_region)
        return fail(CoreError::Native, "Front logon account region is inconsistent");
    auto const region = TRY(bsn::integer_field(success, "m_gameAccountRegion", "Front game-account region"));
    // The range is checked before the cast at the end, which would otherwise turn 256 into region
    // 0.
    if (region < 0 || region > std::numeric_limits<std::uint8_t>::max())
        return fail(CoreError::Native, "Front game-account region is outside byte range");
    auto const name = TRY(bsn::bytes_field(success, "m_gameAccountName", "Front game-account name"));
    if (as_text(name) != handoff.game_account_name)
        return fail(CoreError::Native, "Front logon game-account name is inconsistent");

    // These values are read and dropped. The calls make the check fail if a field is missing, or
    // if one of the first two isn't an integer.
    TRY(bsn::integer_field(common, "m_pingTimeout", "Front ping timeout"));
    TRY(bsn::integer_field(success, "m_logonFailures", "Front logon failure count"));
    TRY(bsn::field(response, "m_raf"));
    return static_cast<std::uint8_t>(region);
}

} // namespace sc2::native
