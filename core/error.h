#pragma once

#include "system/int128.h"
#include "system/result.h"

#include <fmt/core.h>

#include <cstdint>
#include <string>
#include <vector>

/// An error in a protocol or in the connection to the game service. Its text is shown to the user.
class CoreError {
public:
    enum class Kind : std::uint8_t {
        BgsWire,
        BsnWire,
        ClassicWire,
        Metadata,
        Authentication,
        Native,
        UnmappedNativeRoute,
        NativeServerRejected,
        NativeResumeRejected,
        IncompleteFrame, ///< No fault: the rest of a record has yet to arrive.
        Server,
        Transport,
        Io,
        WebSocket,
        ProtobufDecode,
        Url,
        Json,
    };

    // Listed one by one, since GCC 12 crashes when a template uses a name from a `using enum`.
    static constexpr Kind BgsWire = Kind::BgsWire;
    static constexpr Kind BsnWire = Kind::BsnWire;
    static constexpr Kind ClassicWire = Kind::ClassicWire;
    static constexpr Kind Metadata = Kind::Metadata;
    static constexpr Kind Authentication = Kind::Authentication;
    static constexpr Kind Native = Kind::Native;
    static constexpr Kind UnmappedNativeRoute = Kind::UnmappedNativeRoute;
    static constexpr Kind NativeServerRejected = Kind::NativeServerRejected;
    static constexpr Kind NativeResumeRejected = Kind::NativeResumeRejected;
    static constexpr Kind IncompleteFrame = Kind::IncompleteFrame;
    static constexpr Kind Server = Kind::Server;
    static constexpr Kind Transport = Kind::Transport;
    static constexpr Kind Io = Kind::Io;
    static constexpr Kind WebSocket = Kind::WebSocket;
    static constexpr Kind ProtobufDecode = Kind::ProtobufDecode;
    static constexpr Kind Url = Kind::Url;
    static constexpr Kind Json = Kind::Json;

    /// Where in a protobuf message a decode failed.
    struct FieldPlace {
        std::string_view message;
        std::string_view field;
    };

    /// For the kinds that carry just a text.
    CoreError(Kind kind, std::string detail) : kind_(kind), detail_(std::move(detail)) {}

    /// An `Io` error. Implicit, so that `TRY` can convert a system error.
    CoreError(Error error) : kind_(Io), cause_(error.kind), detail_(std::move(error.text)) {}

    /// A connection error with another text. `is_timeout()` and `is_closed()` still tell what `cause` was.
    CoreError(Kind kind, std::string detail, Error const& cause)
        : kind_(kind), cause_(cause.kind), detail_(std::move(detail))
    {}

    static CoreError unmapped_native_route(std::uint8_t slot, std::uint8_t command);
    static CoreError native_server_rejected(Int128 error_code);
    static CoreError native_resume_rejected(Int128 error_code, Int128 wait);
    static CoreError protobuf_decode(std::string_view description, std::vector<FieldPlace> const& stack = {});
    /// Line 0 means no position.
    static CoreError json(std::string_view text, std::size_t line = 0, std::size_t column = 0);

    Kind kind() const { return kind_; }
    bool is(Kind kind) const { return kind_ == kind; }

    /// Whether a read timed out or was woken, and can be repeated.
    bool is_timeout() const { return cause_ == Error::Kind::TimedOut; }
    bool is_closed() const { return cause_ == Error::Kind::Closed; }

    /// The text without its kind's prefix.
    std::string const& detail() const { return detail_; }
    /// For the user: "transport error: …".
    std::string to_string() const;
    /// For developers: `Transport("…")`.
    std::string debug_text() const;

    bool operator==(CoreError const&) const = default;

private:
    CoreError(Kind kind, std::string detail, std::string fields)
        : kind_(kind), detail_(std::move(detail)), fields_(std::move(fields))
    {}

    Kind kind_;
    Error::Kind cause_ = Error::Kind::Other;
    std::string detail_;
    std::string fields_; ///< The error's numbers as `debug_text` shows them; empty for most kinds.
};

template <class T = void>
using CoreResult = Result<T, CoreError>;

/// `return fail(CoreError::Native, "no room " + name);`
[[gnu::cold]] tl::unexpected<CoreError> fail(CoreError::Kind, std::string detail);

/// `return fail(CoreError::Native, "slot {} is taken", slot);`
template <class First, class... More>
[[gnu::cold]] tl::unexpected<CoreError> fail(CoreError::Kind kind, fmt::format_string<First, More...> pattern,
                                             First&& first, More&&... more)
{
    return fail(kind, fmt::format(pattern, std::forward<First>(first), std::forward<More>(more)...));
}
