/*
 * Checks URL parsing and query coding against fixed inputs, including round trips through
 * to_string and encode_query_component.
 */
#include "system/url.h"

#include "system/testing/results.h"

#include <gtest/gtest.h>

namespace {

TEST(Url, ReadsAnAddressAsABrowserDoes)
{
    // The second text is the serialised URL or, where parsing must fail, the text of the error.
    constexpr std::pair<char const*, char const*> cases[] = {
        {" HTTPS://Exa\tmple.COM:443\n", "https://example.com/"},
        {"http://localhost:0/?ST=a b#x y", "http://localhost:0/?ST=a%20b#x%20y"},
        {"https://evil.example\\@good.example/", "https://evil.example/@good.example/"},
        {"https://a@b:c@host.example:/", "https://a%40b:c@host.example/"},
        {"wss:host.example:1119/a/./b/../%2E%2e/c/..", "wss://host.example:1119/"},
        {"http://host.example/é/a//b/.", "http://host.example/%C3%A9/a//b/"},
        {"http://%41.bücher。example", "http://a.xn--bcher-kva.example/"},
        {"http://0x7f.1/", "http://127.0.0.1/"},
        {"http://2130706433./", "http://127.0.0.1/"},
        {"http://[0:0::1]:81", "http://[::1]:81/"},
        {"About:blank?x", "about:blank?x"},
        {"/only/a/path", "relative URL without a base"},
        {"1http://host.example", "relative URL without a base"},
        {"https://?query", "empty host"},
        {"https://host.example:65536", "invalid port number"},
        {"https://host%00.example", "invalid domain character"},
        {"https://a b.example", "invalid domain character"},
        {"https://1.2.3.256", "invalid IPv4 address"},
        {"https://1.2.3.4.5.6.7", "invalid IPv4 address"},
        {"https://[::1", "invalid IPv6 address"},
    };
    for (auto const& [text, expected] : cases) {
        auto const url = Url::parse(text);
        EXPECT_EQ(url ? url->to_string() : url.error().text, expected);
        // Canonical output must be stable: parsing it again yields an equal Url. Cases that fail
        // to parse skip this check.
        EXPECT_TRUE(!url || must(Url::parse(url->to_string())) == *url) << text;
    }
}

TEST(Url, DecodesQueries)
{
    // The empty pair between two ampersands is dropped, only the first equals sign splits a pair,
    // and a name without one gets an empty value. Malformed escapes such as %zz stay literal,
    // while the byte ff, which is invalid UTF-8, becomes U+FFFD.
    EXPECT_EQ(parse_query("a=1+2&&ST=x%2Dy=%zz%4&flag&bad=%ff"),
              (QueryPairs{{"a", "1 2"}, {"ST", "x-y=%zz%4"}, {"flag", ""}, {"bad", "\uFFFD"}}));
    EXPECT_EQ(parse_query("v=" + encode_query_component("a+b &%41=é")).at(0).second, "a+b &%41=é");
}

} // namespace
