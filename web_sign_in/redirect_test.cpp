#include "web_sign_in/redirect.h"

#include <gtest/gtest.h>

namespace web_sign_in {
namespace {

TEST(Redirect, OnlyTheLoopbackAddressWithPortZeroCarriesATicket)
{
    std::string const longest(1024, 'x');
    std::pair<std::string, std::string> const cases[] = {
        {"http://localhost:0/?ST=US-1", "US-1"},
        {"HTTP://LOCALHOST:0/any/path?a=b&ST=%41&ST=B", "A"},
        {"http://localhost:0/?ST=" + longest, longest},
        {"http://localhost:0/?ST=x" + longest, "none"},
        {"http://localhost:0/?ST=", "none"},
        {"http://localhost:0/?st=a", "none"},
        {"http://localhost:0/?ST=a+b&ST=good", "none"},
        {"http://localhost:0/?ST=a%0Afailed", "none"},
        {"http://localhost:0/#?ST=a", "none"},
        {"http://localhost/?ST=a", "none"},
        {"http://localhost:8080/?ST=a", "none"},
        {"https://localhost:0/?ST=a", "none"},
        {"http://127.0.0.1:0/?ST=a", "none"},
        {"http://localhost:0@other.example/?ST=a", "none"},
    };
    for (auto const& [address, expected] : cases) {
        auto const ticket = ticket_in(address);
        EXPECT_EQ(ticket ? as_text(ticket->view()) : "none", expected) << address;
    }
}

} // namespace
} // namespace web_sign_in
