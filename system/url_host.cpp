/*
 * Brings the host of a URL into one canonical spelling. canonical_host maps a name to lower-case
 * ASCII, then rejects forbidden characters, and finally lets the last label decide whether the
 * whole name is read as an IPv4 address. The order matters, because the mapping can itself produce
 * forbidden characters, dots and digits. canonical_ipv6_host takes a separate path through
 * net::Address.
 */
#include "system/url_host.h"

#include "system/net/address.h"
#include "system/strings.h"

#include <fmt/core.h>
#include <unicode/uidna.h>

#include <algorithm>
#include <array>

namespace {

constexpr std::string_view forbidden_in_domain = "#%/:<>?@[\\]^|\x7f";

Result<std::string> to_ascii(std::string_view domain)
{
    if (std::ranges::all_of(domain, [](unsigned char c) { return c < 0x80; }))
        return strings::ascii_lower(domain);

    // Browsers ignore these errors and leave the name to DNS.
    constexpr auto tolerated = UIDNA_ERROR_EMPTY_LABEL | UIDNA_ERROR_LABEL_TOO_LONG | UIDNA_ERROR_DOMAIN_NAME_TOO_LONG |
                               UIDNA_ERROR_LEADING_HYPHEN | UIDNA_ERROR_TRAILING_HYPHEN | UIDNA_ERROR_HYPHEN_3_4;
    UErrorCode status = U_ZERO_ERROR;
    icu::LocalUIDNAPointer const rules(
        uidna_openUTS46(UIDNA_CHECK_BIDI | UIDNA_CHECK_CONTEXTJ | UIDNA_NONTRANSITIONAL_TO_ASCII, &status));
    UIDNAInfo info = UIDNA_INFO_INITIALIZER;
    std::array<char, 1024> ascii;
    auto const size = uidna_nameToASCII_UTF8(rules.getAlias(), domain.data(), static_cast<int>(domain.size()),
                                             ascii.data(), ascii.size(), &info, &status);
    // ICU reports faults of the name in info.errors and not in status, so both are checked. The
    // status also covers a failed open, which the second call passes on, and a result too long for
    // the buffer.
    if (U_FAILURE(status) || (info.errors & ~tolerated))
        return fail("invalid international domain name");
    return std::string(ascii.data(), size);
}

/// Decimal, octal after "0", hexadecimal after "0x".
std::optional<std::uint64_t> read_ipv4_number(std::string_view label)
{
    if (label.starts_with("0x"))
        return label.size() == 2 ? 0 : strings::parse_integer<std::uint64_t>(label.substr(2), 16);
    return strings::parse_integer<std::uint64_t>(label, label.starts_with('0') ? 8 : 10);
}

bool looks_like_number(std::string_view label)
{
    if (label.starts_with("0x"))
        return label.find_first_not_of("0123456789abcdef", 2) == label.npos;
    return !label.empty() && label.find_first_not_of("0123456789") == label.npos;
}

/// Each label is one byte, except the last, which holds all remaining bytes.
Result<std::string> read_ipv4(std::vector<std::string_view> const& labels)
{
    std::uint64_t address = 0;
    for (std::size_t index = 0; index < labels.size(); ++index) {
        auto const number = read_ipv4_number(labels[index]);
        // The last label gets all bits still free: "0x7f.1" gives 127 in 8 bits, then 1 in 24
        // bits, hence 127.0.0.1.
        auto const bits = index + 1 < labels.size() ? 8 : 32 - 8 * index;
        if (labels.size() > 4 || !number || *number >> bits != 0)
            return fail("invalid IPv4 address");
        address = address << bits | *number;
    }
    return fmt::format("{}.{}.{}.{}", address >> 24, address >> 16 & 255, address >> 8 & 255, address & 255);
}

} // namespace

Result<std::string> canonical_host(std::string_view percent_decoded)
{
    auto host = TRY(to_ascii(percent_decoded));
    if (host.empty())
        return fail("empty host");
    if (std::ranges::any_of(host, [](char c) { return c <= ' ' || forbidden_in_domain.find(c) != std::string::npos; }))
        return fail("invalid domain character");

    auto labels = strings::split(host, '.');
    // One final dot doesn't hide a number, as in "2130706433.", but it stays in a returned domain
    // name.
    if (labels.size() > 1 && labels.back().empty())
        labels.pop_back();
    return looks_like_number(labels.back()) ? read_ipv4(labels) : host;
}

Result<std::string> canonical_ipv6_host(std::string_view in_brackets)
{
    auto const address = net::Address::parse(in_brackets, 0);
    if (!address || address->family != net::Address::Family::V6)
        return fail("invalid IPv6 address");
    return "[" + address->ip_text() + "]";
}
