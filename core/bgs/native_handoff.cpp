/*
 * Turns the response to the hand-off request into a `NativeHandoff`. `Slots` first sorts the
 * attributes by name, then `take` moves each one out with the type it must have. Lengths and
 * ranges are checked after that, and the byte strings become secrets last. The first failure ends
 * the parse, so a caller gets a complete hand-off or an error.
 */
#include "core/bgs/native_handoff.h"

#include "core/bgs/attribute_value.h"
#include "core/secret.h"

#include <limits>
#include <map>

namespace bgs {
namespace {

constexpr std::size_t longest_address = 255;
constexpr std::size_t longest_game_account_name = 32;
constexpr std::size_t longest_mail = 320;

/// The attributes of a hand-off response, by name.
class Slots {
public:
    CoreResult<> fill(ClientResponse response)
    {
        for (auto& [name, variant] : response.attribute) {
            // Names are matched exactly, case included, and an unknown one is skipped before its
            // value is looked at. An "Address" with an empty value therefore does no harm.
            auto const slot = slots_.find(name);
            if (slot == slots_.end())
                continue;
            // A repeated attribute is an error, so neither value silently wins over the other.
            if (slot->second)
                return fail(CoreError::BgsWire, "GameUtilities returned duplicate {}", name);
            slot->second = TRY(only_value_of(std::move(variant)));
        }
        return {};
    }

    // Moves the value out but leaves the slot filled, so take each name once. The name must be one
    // of those in `slots_`, or `at` throws.
    template <class Kind>
    CoreResult<Kind> take(std::string_view name, std::string_view kind_name)
    {
        auto& slot = slots_.at(name);
        if (!slot)
            return fail(CoreError::BgsWire, "GameUtilities response has no {} attribute", name);
        if (auto* const value = std::get_if<Kind>(&*slot))
            return std::move(*value);
        return fail(CoreError::BgsWire, "GameUtilities attribute {} is {}, expected {}", name, debug_text(*slot),
                    kind_name);
    }

private:
    // The names that `fill` accepts. The keys are views of string literals, so they don't dangle.
    std::map<std::string_view, std::optional<AttributeValue>> slots_{
        {"address", {}},           {"session_key", {}},  {"account_region", {}},
        {"game_account_name", {}}, {"account_mail", {}}, {"logon_response", {}},
    };
};

// Counts bytes and accepts 1 up to and including `longest`. The error names the field but doesn't
// show its text.
CoreResult<> check_length(std::string_view text, std::size_t longest, std::string_view what)
{
    if (text.empty() || text.size() > longest)
        return fail(CoreError::BgsWire, "SC2 {} has an invalid length", what);
    return {};
}

} // namespace

CoreResult<NativeHandoff> NativeHandoff::from_client_response(ByteView body)
{
    auto response = TRY(proto::decode<ClientResponse>(body));
    Slots slots;
    TRY(slots.fill(std::move(response)));

    auto address = TRY(slots.take<std::string>("address", "string"));
    auto const key = TRY(slots.take<SecretBuffer>("session_key", "blob"));
    auto const region = TRY(slots.take<std::uint64_t>("account_region", "uint"));
    // Checked before the cast below, which would turn 256 into 0.
    if (region > std::numeric_limits<std::uint8_t>::max())
        return fail(CoreError::BgsWire, "SC2 account region is outside byte range");
    auto name = TRY(slots.take<std::string>("game_account_name", "string"));
    auto mail = TRY(slots.take<std::string>("account_mail", "string"));
    auto const logon = TRY(slots.take<SecretBuffer>("logon_response", "blob"));

    TRY(check_length(address, longest_address, "native endpoint"));
    if (key.size() != session_key_size)
        return fail(CoreError::BgsWire, "SC2 native session key is not {} bytes", session_key_size);
    TRY(check_length(name, longest_game_account_name, "game-account name"));
    TRY(check_length(mail, longest_mail, "account mail"));

    // `make_secret` refuses empty input. The key is known to have 64 bytes by now, so this matters
    // for the logon response, which has no length check of its own.
    auto session_key = TRY(make_secret(key));
    auto logon_response = TRY(make_secret(logon));
    return NativeHandoff{
        .address = std::move(address),
        .session_key = std::move(session_key),
        .game_account_name = std::move(name),
        .account_mail = std::move(mail),
        .logon_response = std::move(logon_response),
        .account_region = static_cast<std::uint8_t>(region),
    };
}

} // namespace bgs
