/*
 * Names the compiler's 128-bit integer and declares its conversion to text.
 */
#pragma once

#include <string>

/* `__extension__` prevents the pedantic warning about a non-standard type. */
__extension__ using Int128 = __int128;

std::string decimal_text(Int128);
