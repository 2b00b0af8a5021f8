#include "core/inspect/http_message.h"

#include "core/inspect/json_fields.h"
#include "core/inspect/preview.h"
#include "system/unicode.h"
#include "system/url.h"

#include <fmt/core.h>

#include <algorithm>

namespace inspect {
namespace {

constexpr std::string_view version = "HTTP/1.1";
constexpr std::string_view line_end = "\r\n";

struct Reason {
    std::uint16_t status;
    std::string_view phrase;
};

constexpr Reason reasons[] = {
    {101, "Switching Protocols"},
    {200, "OK"},
    {201, "Created"},
    {202, "Accepted"},
    {204, "No Content"},
    {206, "Partial Content"},
    {301, "Moved Permanently"},
    {302, "Found"},
    {303, "See Other"},
    {304, "Not Modified"},
    {307, "Temporary Redirect"},
    {308, "Permanent Redirect"},
    {400, "Bad Request"},
    {401, "Unauthorized"},
    {403, "Forbidden"},
    {404, "Not Found"},
    {408, "Request Timeout"},
    {409, "Conflict"},
    {413, "Content Too Large"},
    {429, "Too Many Requests"},
    {500, "Internal Server Error"},
    {502, "Bad Gateway"},
    {503, "Service Unavailable"},
    {504, "Gateway Timeout"},
};

std::string_view http_reason_phrase(std::uint16_t status)
{
    auto const found = std::ranges::find(reasons, status, &Reason::status);
    return found == std::end(reasons) ? "Response" : found->phrase;
}

/// Includes the headers that the transport adds by itself.
http::Headers shown_headers(HttpCapture const& capture, Result<Url> const& url)
{
    auto headers = capture.headers;
    if (!capture.status && url && !url->host.empty() && !http::find_header(headers, "host"))
        headers.emplace(headers.begin(), "Host", url->port ? fmt::format("{}:{}", url->host, *url->port) : url->host);
    if (!capture.body.empty() && !http::find_header(headers, "content-length"))
        headers.emplace_back("Content-Length", std::to_string(capture.body.size()));
    return headers;
}

std::string_view body_kind(std::string_view content_type, ByteView body, bool is_json)
{
    if (is_json || content_type.find("json") != content_type.npos)
        return "JSON body";
    return content_type.starts_with("text/") || unicode::is_valid(as_text(body)) ? "text body" : "binary body";
}

/// Writes a message's text, and a row for each part of it.
class MessageWriter {
public:
    std::size_t size() const { return text_.size(); }

    void request_line(std::string_view method, std::string_view target)
    {
        open("message", "", "HTTP request", 0);
        field("request.method", method, "HTTP method", " ");
        field("request.target", target, "request target", " ");
        field("request.version", version, "HTTP version", line_end);
    }

    void status_line(std::uint16_t status)
    {
        open("message", "", "HTTP response", 0);
        field("response.version", version, "HTTP version", " ");
        field("response.status", std::to_string(status), "status code", " ");
        field("response.reason", http_reason_phrase(status), "reason phrase", line_end);
    }

    void header_lines(http::Headers const& headers)
    {
        if (!headers.empty()) {
            auto const all = open("headers", fmt::format("{} fields", headers.size()), "HTTP headers", 0);
            for (std::size_t index = 0; auto const& [name, value] : headers)
                header_line(fmt::format("headers[{}]", index++), name, value);
            close(all);
        }
        write(line_end);
    }

    void body(ByteView bytes, std::string_view content_type)
    {
        if (bytes.empty())
            return;
        auto const row = rows_.size();
        auto const start = position();
        append(text_, bytes);
        rows_.push_back({"body", byte_preview(bytes), "", start, position()});
        bool const is_json =
            push_json_fields(rows_, {"body.json", "json", "", start, position(), 1, false}, as_text(bytes));
        rows_[row].type_label = body_kind(content_type, bytes, is_json);
    }

    void finish(InspectedRecord& record) &&
    {
        rows_.front().value = fmt::format("{} bytes", text_.size());
        close(0);
        record.bit_length = position();
        record.text = std::make_shared<Bytes const>(std::move(text_));
        record.payload = *record.text;
        record.fields = std::move(rows_);
    }

private:
    std::uint64_t position() const { return 8 * text_.size(); }
    void write(std::string_view text) { append(text_, as_bytes(text)); }

    std::size_t open(std::string path, std::string_view value, std::string_view label, std::uint64_t depth)
    {
        rows_.push_back(
            {std::move(path), unicode::repaired(value), label, position(), position(), depth, true, BitRegion::Header});
        return rows_.size() - 1;
    }

    void close(std::size_t row) { rows_[row].end_bit = position(); }

    void field(std::string path, std::string_view value, std::string_view label, std::string_view separator,
               std::uint64_t depth = 0)
    {
        auto const row = open(std::move(path), value, label, depth);
        write(value);
        close(row);
        write(separator);
    }

    void header_line(std::string const& path, std::string_view name, std::string_view value)
    {
        auto const row = open(path, name, "HTTP header", 1);
        write(name);
        write(": ");
        field(path + ".value", value, "header value", "", 2);
        close(row);
        write(line_end);
    }

    Bytes text_;
    InspectedFields rows_;
};

} // namespace

InspectedRecord inspect_http(HttpCapture const& capture, Detail detail)
{
    auto const url = Url::parse(capture.target);
    auto const target = url ? url->path_and_query() : capture.target;
    InspectedRecord record{
        .service = "HTTP",
        .summary = fmt::format("{} {}", capture.method, target),
        .message_name = capture.target,
        .direction = capture.direction,
    };

    MessageWriter writer;
    if (auto const status = capture.status) {
        record.summary = fmt::format("{} {} · {}", *status, http_reason_phrase(*status), record.summary);
        writer.status_line(*status);
    } else {
        writer.request_line(capture.method, target);
    }
    writer.header_lines(shown_headers(capture, url));
    record.size = writer.size() + capture.body.size();
    if (detail == Detail::Names)
        return record;

    writer.body(capture.body, http::find_header(capture.headers, "content-type").value_or(""));
    std::move(writer).finish(record);
    return record;
}

} // namespace inspect
