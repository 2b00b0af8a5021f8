#include "core/error.h"

#include "system/strings.h"

#include <array>

namespace {

struct KindTexts {
    std::string_view name;
    std::string_view prefix;
};

/// In the order of `CoreError::Kind`.
constexpr std::array<KindTexts, 17> kind_texts{{
    {"BgsWire", "bgs protocol error: "},
    {"BsnWire", "bsn protocol error: "},
    {"ClassicWire", "classic protocol error: "},
    {"Metadata", "metadata error: "},
    {"Authentication", "authentication error: "},
    {"Native", "native protocol error: "},
    {"UnmappedNativeRoute", "unsupported native record route "},
    {"NativeServerRejected", "native server rejected the connection: "},
    {"NativeResumeRejected", "native Battle.net resume was rejected "},
    {"IncompleteFrame", "incomplete frame: "},
    {"Server", "server rejected the request: "},
    {"Transport", "transport error: "},
    {"Io", ""},
    {"WebSocket", ""},
    {"ProtobufDecode", "failed to decode Protobuf message: "},
    {"Url", ""},
    {"Json", ""},
}};

KindTexts const& texts_of(CoreError::Kind kind)
{
    return kind_texts[static_cast<std::size_t>(kind)];
}

} // namespace

CoreError CoreError::unmapped_native_route(std::uint8_t slot, std::uint8_t command)
{
    return {UnmappedNativeRoute, fmt::format("slot={} command={}", slot, command),
            fmt::format("slot: {}, command: {}", slot, command)};
}

CoreError CoreError::native_server_rejected(Int128 error_code)
{
    return {NativeServerRejected, fmt::format("error={}", error_code), fmt::format("error_code: {}", error_code)};
}

CoreError CoreError::native_resume_rejected(Int128 error_code, Int128 wait)
{
    return {NativeResumeRejected, fmt::format("(error={} wait={})", error_code, wait),
            fmt::format("error_code: {}, wait: {}", error_code, wait)};
}

CoreError CoreError::protobuf_decode(std::string_view description, std::vector<FieldPlace> const& stack)
{
    std::string detail;
    for (auto const& place : stack)
        detail += fmt::format("{}.{}: ", place.message, place.field);
    return {ProtobufDecode, detail.append(description)};
}

CoreError CoreError::json(std::string_view text, std::size_t line, std::size_t column)
{
    return {Json, line == 0 ? std::string(text) : fmt::format("{} at line {} column {}", text, line, column)};
}

std::string CoreError::to_string() const
{
    return std::string(texts_of(kind_).prefix) + detail_;
}

std::string CoreError::debug_text() const
{
    if (!fields_.empty())
        return fmt::format("{} {{ {} }}", texts_of(kind_).name, fields_);
    return fmt::format("{}({})", texts_of(kind_).name, strings::quoted(detail_));
}

tl::unexpected<CoreError> fail(CoreError::Kind kind, std::string detail)
{
    return fail(CoreError(kind, std::move(detail)));
}
