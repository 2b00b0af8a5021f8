#pragma once

#include <tl/expected.hpp>

#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

/// A failure caused from outside the program: by a file, a socket, a peer or malformed input.
struct Error {
    enum class Kind { Other, TimedOut, Closed, NotFound, TooLarge, Cancelled };

    Kind kind = Kind::Other;
    std::string text; ///< For people. System errors end in " (os error N)".
    int code = 0;     ///< The `errno` value of a system error, or 0.

    bool is_timeout() const { return kind == Kind::TimedOut; }
    bool is_closed() const { return kind == Kind::Closed; }
    bool is_not_found() const { return kind == Kind::NotFound; }

    /// The same error with the text "`context`: text".
    Error within(std::string_view context) const;

    bool operator==(Error const&) const = default;
};

/// The error for an `errno` value.
Error os_error(int code);

template <class T = void, class E = Error>
using Result = tl::expected<T, E>;

/// `return fail(error);` for an error of any type.
template <class E>
requires(!std::is_convertible_v<E, std::string>) tl::unexpected<std::decay_t<E>> fail(E&& error)
{
    return tl::unexpected<std::decay_t<E>>(std::forward<E>(error));
}

inline tl::unexpected<Error> fail(Error::Kind kind, std::string text)
{
    return fail(Error{kind, std::move(text)});
}

inline tl::unexpected<Error> fail(std::string text)
{
    return fail(Error::Kind::Other, std::move(text));
}

template <class T, class E>
T take_value(tl::expected<T, E>&& result)
{
    if constexpr (!std::is_void_v<T>)
        return *std::move(result);
}

/// The value of a `Result`, or an early return with its error.
/// Use only one per statement: inside a braced initialiser, the return would leak the members already built.
#define TRY(...)                                                                                                       \
    __extension__({                                                                                                    \
        auto&& result_ = (__VA_ARGS__);                                                                                \
        if (!result_) [[unlikely]]                                                                                     \
            return tl::make_unexpected(std::move(result_).error());                                                    \
        take_value(std::move(result_));                                                                                \
    })

/// Aborts the program after a bug or the failure of a vital system call. Nothing that a peer or user does may cause it.
[[noreturn]] void panic(std::string_view message);
