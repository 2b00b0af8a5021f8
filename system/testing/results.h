#pragma once

#include "system/bytes.h"
#include "system/result.h"

#include <stdexcept>

/// The text of a result's error, or "(no error)": `EXPECT_EQ(error_text(result), "…")`.
template <class T, class E>
std::string error_text(Result<T, E> const& result)
{
    if (result)
        return "(no error)";
    if constexpr (requires { result.error().to_string(); })
        return result.error().to_string();
    else
        return result.error().text;
}

/// Returns the result's value. An error fails the test with the error's text.
template <class T, class E>
T must(Result<T, E> result)
{
    if (!result)
        throw std::runtime_error(error_text(result));
    return take_value(std::move(result));
}

/// `hex("01 ff")`
inline Bytes hex(std::string_view digits)
{
    return from_hex(digits).value();
}
