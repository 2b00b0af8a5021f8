#include "core/inspect/http_message.h"

#include "core/inspect/preview.h"
#include "core/inspect/testing/rows.h"
#include "system/testing/results.h"

#include <gmock/gmock.h>

namespace inspect {
namespace {

InspectedRecord response_with(std::string_view body, http::Headers headers = {})
{
    return inspect_http({"POST", "/a", std::move(headers), to_bytes(body), 299});
}

TEST(HttpDissection, RebuildsARequestWithItsHost)
{
    auto const record = inspect_http({.method = "GET", .target = "wss://h.localhost:8443/a?b=1#c"});
    EXPECT_EQ(as_text(record.payload), "GET /a?b=1 HTTP/1.1\r\nHost: h.localhost:8443\r\n\r\n");
    EXPECT_EQ(record.summary, "GET /a?b=1");
    EXPECT_EQ(rows_text(record.fields), R"(message = 47 bytes (HTTP request) 0..376 header
request.method = GET (HTTP method) 0..24 header
request.target = /a?b=1 (request target) 32..80 header
request.version = HTTP/1.1 (HTTP version) 88..152 header
headers = 1 fields (HTTP headers) 168..360 header
 headers[0] = Host (HTTP header) 168..344 header
  headers[0].value = h.localhost:8443 (header value) 216..344 header
)");
    EXPECT_EQ(as_text(inspect_http({"GET", "https://h.localhost", {{"HOST", "x"}}}).payload),
              "GET / HTTP/1.1\r\nHOST: x\r\n\r\n");
    EXPECT_EQ(as_text(inspect_http({"GET", "/a"}).payload), "GET /a HTTP/1.1\r\n\r\n");
}

TEST(HttpDissection, ListsEveryValueOfAJsonBody)
{
    auto const record = response_with(R"({"z":{"a":[-1.5]},"b":[],"c":[null,true,"x\"y"]})");
    EXPECT_EQ(record.summary, "299 Response · POST /a");
    EXPECT_THAT(std::string(as_text(record.payload)),
                testing::StartsWith("HTTP/1.1 299 Response\r\nContent-Length: 48\r\n\r\n{"));
    EXPECT_EQ(rows_text(std::span(record.fields).subspan(8)), R"( body.json = json (payload) 360~744
  body.json.z = 1 fields (object) 360~744
   body.json.z.a = 1 item (array) 360~744
    body.json.z.a[0] = -1.5 (number) 360~744
  body.json.b = 0 items (array) 360~744
  body.json.c = 3 items (array) 360~744
   body.json.c[0] = null (null) 360~744
   body.json.c[1] = true (bool) 360~744
   body.json.c[2] = x"y (string) 360~744
)");
}

TEST(HttpDissection, DetectsTheKindOfABodyAndShowsInvalidJsonAsText)
{
    auto const nested = [](std::size_t levels) { return std::string(levels, '[') + std::string(levels, ']'); };
    struct Case {
        std::string body;
        char const* content_type;
        char const* kind;
        bool has_json_rows = false;
    };
    Case const cases[] = {
        {"{broken", "application/json", "JSON body"},
        {"\xFF", "text/plain", "text body"},
        {"\xFF", "image/png", "binary body"},
        {"[1] 2", "", "text body"},
        {std::string("[1]\0x", 5), "", "text body"},
        {nested(128), "", "JSON body", true},
        {nested(129), "", "text body"},
        {nested(200'000), "", "text body"},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.body.substr(0, 20));
        auto const record = response_with(c.body, {{"CONTENT-TYPE", c.content_type}});
        EXPECT_EQ(row_at(record, "body").type_label, c.kind);
        EXPECT_EQ(record.fields.back().path.starts_with("body.json"), c.has_json_rows);
    }
}

TEST(HttpDissection, LimitsTheNumberOfRows)
{
    auto const zeros = [](std::size_t count) {
        std::string list = "[0";
        while (--count > 0)
            list += ",0";
        return list + "]";
    };
    struct Case {
        std::string body;
        char const* list;
        std::string count;
    };
    Case const cases[] = {
        {zeros(524'288), "body.json", "524288 items"},
        {"[" + zeros(200'000) + ",[[1]]]", "body.json[0]", "200000 items"},
        {"{\"" + std::string(20'000, 'k') + "\":" + zeros(10'000) + "}", "body.json", "json"},
    };
    for (auto const& c : cases) {
        auto const record = response_with(c.body);
        EXPECT_EQ(row_at(record, c.list).value, c.count);
        EXPECT_LT(record.fields.size(), 100'010u);
        EXPECT_EQ(record.fields.back().path, "body.json.rest");
        EXPECT_EQ(record.fields.back().value, "too many fields to list");
        std::size_t bytes = 0;
        for (auto const& row : record.fields)
            bytes += row.path.size();
        EXPECT_LT(bytes, 17u << 20);
    }
}

TEST(BytePreview, ShowsTextOrHexAndCutsLongContent)
{
    std::string const letters(159, 'a');
    std::string const digits(64, '0');
    std::pair<std::string, std::string> const cases[] = {
        {"", ""},
        {"hello\r\n", "hello\r\n"},
        {"a\001b", "3 bytes · 610162"},
        {"\u0085", "2 bytes · c285"},
        {letters + "é", letters + "é"},
        {letters + "éa", letters + "é…"},
        {std::string(32, '\0'), "32 bytes · " + digits},
        {std::string(33, '\0'), "33 bytes · " + digits + "…"},
    };
    for (auto const& [bytes, preview] : cases)
        EXPECT_EQ(byte_preview(as_bytes(bytes)), preview);
}

} // namespace
} // namespace inspect
