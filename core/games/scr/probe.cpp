#include "core/games/scr/probe.h"

#include "core/games/scr/protocol.h"
#include "core/wire/upgrade.h"
#include "system/crypto.h"
#include "system/net/tls.h"
#include "system/strings.h"
#include "system/unicode.h"

namespace scr {
namespace {

constexpr std::size_t longest_answer = 65'536;

struct Variant {
    std::string_view label;
    std::string path;
    std::string host_header;
    http::Headers more_headers = {};
};

std::vector<Variant> variants_for(classic::ClassicHandoff const& edge, ServiceProfile const& profile)
{
    auto const authority = fmt::format("{}:{}", edge.host, edge.port);
    std::string const bare_route(game.path_suffix);
    return {
        {"as we ask now", edge.path, authority},
        {"Host without the default port", edge.path, edge.host},
        {"the capture's route", bare_route, authority},
        {"the capture's route, Host without port", bare_route, edge.host},
        {"with the Front channel's subprotocol",
         edge.path,
         authority,
         {{"Sec-WebSocket-Protocol", profile.text_or_empty(service_field::rpc_sub_protocol)}}},
        {"with an Origin header", edge.path, authority, {{"Origin", "https://" + edge.host}}},
        {"the site root", "/", authority},
    };
}

Result<net::TcpStream> connect_to_any_address(classic::ClassicHandoff const& edge, Duration timeout)
{
    Result<net::TcpStream> tcp = fail("the name resolved to no address");
    auto const addresses = TRY(net::resolve(edge.host, edge.port));
    for (auto address = addresses.begin(); !tcp && address != addresses.end(); ++address)
        tcp = net::TcpStream::connect(*address, timeout);
    return tcp;
}

std::string request_text(Variant const& variant, Random& random)
{
    wire::UpgradeRequest const upgrade{variant.host_header, variant.path, std::nullopt,
                                       crypto::base64_encode(random.bytes<16>())};
    auto headers = upgrade.headers();
    headers.insert(headers.end(), variant.more_headers.begin(), variant.more_headers.end());
    return http::to_string({"GET " + variant.path + " HTTP/1.1", headers});
}

/// Reads up to the end of the head, or of the connection.
Result<std::string> read_head(net::Stream& stream, Duration timeout)
{
    std::string head;
    while (!head.ends_with("\r\n\r\n") && head.size() <= longest_answer) {
        std::uint8_t byte = 0;
        auto const count = stream.read({&byte, 1}, timeout);
        if (!count && count.error().is_closed())
            break;
        if (!count)
            return fail(count.error());
        head += static_cast<char>(byte);
    }
    return head;
}

std::string on_one_line(std::string_view head)
{
    constexpr std::string_view separator = " | ";
    auto line = strings::replace_all(unicode::repaired(head), "\r\n", separator);
    while (line.ends_with(separator))
        line.resize(line.size() - separator.size());
    return line;
}

Result<std::string> ask(classic::ClassicHandoff const& edge, std::string_view request, ServiceProfile const& profile,
                        Duration timeout)
{
    auto const roots = TRY(profile.trust_roots());
    auto tcp = TRY(connect_to_any_address(edge, timeout));
    auto tls = TRY(net::TlsStream::connect(std::move(tcp), edge.host, roots, timeout));
    TRY(tls.write(as_bytes(request), timeout));
    return read_head(tls, timeout);
}

} // namespace

std::string probe_classic_edge(classic::ClassicHandoff const& edge, ServiceProfile const& profile, Duration timeout,
                               Random& random)
{
    std::string report;
    for (auto const& variant : variants_for(edge, profile)) {
        auto const head = ask(edge, request_text(variant, random), profile, timeout);
        report += fmt::format("\n[S1]   probe {:<40} {} -> {}", variant.label, classic::without_query(variant.path),
                              head ? on_one_line(*head) : "<could not ask: " + head.error().text + ">");
    }
    return report;
}

} // namespace scr
