/*
 * Splits a message at white space and sorts each word into picture links or remaining text. The
 * choice rests on the spelling of the address alone; nothing is fetched.
 */
#include "ui/products/image_links.h"

#include "system/strings.h"
#include "system/unicode.h"

#include <algorithm>
#include <array>

namespace ui {
namespace {

using namespace std::string_view_literals;

constexpr std::array web_schemes{"https://"sv, "http://"sv};
constexpr std::array picture_endings{".gif"sv, ".png"sv, ".jpg"sv, ".jpeg"sv, ".webp"sv};

bool is_image_link(std::string_view word, std::span<std::string const> picture_hosts)
{
    auto const scheme = std::ranges::find_if(web_schemes, [word](auto prefix) { return word.starts_with(prefix); });
    if (scheme == web_schemes.end())
        return false;

    // Only this copy is lower-cased; the link handed back keeps its spelling.
    auto const address = strings::ascii_lower(word.substr(scheme->size()));
    auto const host = std::string_view(address).substr(0, address.find('/'));
    auto path = std::string_view(address).substr(host.size());
    // Cutting here lets "/cat.png?size=2" match, but not "/page?file=cat.png".
    path = path.substr(0, path.find_first_of("?#"));

    auto const ends_path = [path](auto ending) { return path.ends_with(ending); };
    auto const ends_host = [host](auto const& name) {
        // Every string ends with the empty string, so an empty name would otherwise match each
        // host.
        return !name.empty() && host.ends_with(strings::ascii_lower(name));
    };
    return std::ranges::any_of(picture_endings, ends_path) || std::ranges::any_of(picture_hosts, ends_host);
}

} // namespace

ImageLinkSplit extract_image_links(std::string_view message, std::span<std::string const> picture_hosts)
{
    // These views point into `message`; the join copies them before the function returns.
    std::vector<std::string_view> words;
    std::vector<std::string> links;
    for (auto const word : unicode::split_white_space(message)) {
        if (is_image_link(word, picture_hosts))
            links.emplace_back(word);
        else
            words.push_back(word);
    }
    return {strings::join(words, " "), std::move(links)};
}

} // namespace ui
