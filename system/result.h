#pragma once

#include <tl/expected.hpp>

#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

/// A failure of the world outside: a file, a socket, a peer, a text that isn't what it should be.
struct Error {
    enum class Kind { Other, TimedOut, Closed, NotFound, TooLarge, Cancelled };

    Kind kind = Kind::Other;
    std::string text; ///< For people. The system's own errors end in " (os error N)".
    int code = 0;     ///< The system's error number, or 0.

    bool is_timeout() const { return kind == Kind::TimedOut; }
    bool is_closed() const { return kind == Kind::Closed; }
    bool is_not_found() const { return kind == Kind::NotFound; }

    /// The same failure, told as "`context`: text".
    Error within(std::string_view context) const;

    bool operator==(Error const&) const = default;
};

/// The error that the system's error number stands for.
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
/// One to a statement: inside a braced initialiser the return would leak the members already built.
#define TRY(...)                                                                                                       \
    __extension__({                                                                                                    \
        auto&& result_ = (__VA_ARGS__);                                                                                \
        if (!result_) [[unlikely]]                                                                                     \
            return tl::make_unexpected(std::move(result_).error());                                                    \
        take_value(std::move(result_));                                                                                \
    })

/// Stops the program over a broken promise of our own. Nothing that a peer or a user does may lead here.
[[noreturn]] void panic(std::string_view message);
