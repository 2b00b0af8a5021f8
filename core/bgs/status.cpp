/*
 * Turns the result of an RPC call into success or a readable error, and names the service and
 * method of a message for other errors. The check compares the numeric status with the known
 * success value. On failure it joins the number, a name from the table and the header's nested
 * errors into one text.
 */
#include "core/bgs/status.h"

#include "core/trace.h"
#include "system/strings.h"

namespace bgs {
namespace {

constexpr std::pair<RpcStatus, std::string_view> status_names[] = {
    {RpcStatus::Internal, "INTERNAL"},
    {RpcStatus::TimedOut, "TIMED_OUT"},
    {RpcStatus::Denied, "DENIED"},
    {RpcStatus::InvalidArgs, "INVALID_ARGS"},
    {RpcStatus::NoAuth, "NO_AUTH"},
    {RpcStatus::InvalidService, "RPC_INVALID_SERVICE"},
    {RpcStatus::InvalidMethod, "RPC_INVALID_METHOD"},
    {RpcStatus::MalformedRequest, "RPC_MALFORMED_REQUEST"},
    {RpcStatus::NotImplemented, "RPC_NOT_IMPLEMENTED"},
    {RpcStatus::NoGameServer, "GAME_UTILITY_SERVER_NO_SERVER"},
};

// The table needn't cover every code: the caller prints the number next to this name, so status 5
// reads "5 (UNKNOWN)".
std::string_view name_of(RpcStatus status)
{
    for (auto const& [named, name] : status_names)
        if (named == status)
            return name;
    return "UNKNOWN";
}

// Returns an empty text if there are no errors, so the caller can append the result without a
// test.
std::string nested_errors(std::vector<ErrorInfo> const& errors)
{
    std::vector<std::string> texts;
    for (auto const& error : errors)
        texts.push_back(
            fmt::format("status={} service=0x{:08x} method={}", error.status, error.service_hash, error.method_id));
    return texts.empty() ? "" : "; nested errors: " + strings::join(texts, ", ");
}

} // namespace

CoreResult<> rpc_status_check(Header const& header, std::string_view operation)
{
    // A response without a status counts as 0, which is a success.
    auto const status = header.status.value_or(0);
    if (RpcStatus{status} == RpcStatus::Ok)
        return {};
    return fail(CoreError::Server, "{} failed: {} ({}){}", operation, status, name_of(RpcStatus{status}),
                nested_errors(header.error));
}

std::string describe_callee(Header const& header)
{
    return fmt::format("service={} method={}", trace::optional_text(header.service_hash),
                       trace::optional_text(header.method_id));
}

} // namespace bgs
