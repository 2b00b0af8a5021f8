#include "realm/front_door/sign_in_site.h"

#include "system/files.h"
#include "system/strings.h"
#include "system/unicode.h"
#include "system/url.h"

#include <algorithm>

namespace realm {
namespace {

constexpr int found = 302;
constexpr int not_found = 404;
constexpr int unprocessable = 422;

/// A browser with this cookie is signed in again without being asked for a name.
constexpr std::string_view cookie_name = "remembered";
constexpr auto cookie_lifetime = 30 * 24h;

constexpr std::size_t shortest_name = 2;
constexpr std::size_t longest_name = 12;

constexpr std::string_view page = R"html(<!DOCTYPE html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>Sign in to the local realm</title>
<style>
  @font-face { font-family: Title; src: url(/title.otf); }
  @font-face { font-family: Body; src: url(/body.ttf); }
  * { box-sizing: border-box; margin: 0; }
  body { min-height: 100vh; display: grid; place-items: center; padding: 24px; color: #d6e0f0; color-scheme: dark;
         font: 15px/1.5 Body, sans-serif;
         background: linear-gradient(#04081299, #040812ee), url(/sky.png) center / cover #040812; }
  form { width: 100%; max-width: 380px; padding: 36px 36px 28px; text-align: center; background: #08111fe6;
         border: 1px solid #1f4a73; border-radius: 6px; box-shadow: 0 0 48px #1a7fd426, 0 16px 40px #000a; }
  h1 { margin: 10px 0 4px; font: 18px Title, sans-serif; letter-spacing: 2px; text-transform: uppercase; color: #fff; }
  p { color: #8ea3bf; }
  label { display: block; margin: 26px 0 6px; text-align: left; font-size: 13px; color: #8ea3bf; }
  input, button { width: 100%; height: 44px; border-radius: 4px; font: inherit; color: #fff; outline: none; }
  input { padding: 0 14px; font-size: 16px; background: #030810; border: 1px solid #27476b; }
  input:focus { border-color: #4db2ff; box-shadow: 0 0 0 3px #4db2ff2e; }
  #rule { margin: 6px 0 20px; text-align: left; font-size: 13px; }
  #rule.broken { color: #ff9a85; }
  button { cursor: pointer; font: 13px Title, sans-serif; letter-spacing: 1.5px; text-transform: uppercase;
           background: linear-gradient(#1c7fd1, #125a9e); border: 1px solid #4db2ff; }
  button:hover, button:focus-visible { filter: brightness(1.2); }
  small { display: block; margin-top: 22px; padding-top: 16px; border-top: 1px solid #16304d; color: #7388a5; }
</style>
<form method="post" action="/">
  <img src="/logo.png" width="72" height="72" alt="">
  <h1>Local realm</h1>
  <p>Choose a name and come in.</p>
  <label for="name">Your name in chat</label>
  <input id="name" name="name" required autofocus minlength="2" maxlength="12" autocomplete="off" spellcheck="false"
         aria-describedby="rule">
  <p id="rule" class="{verdict}">2 to 12 letters or digits, without blanks.</p>
  <button>Sign in</button>
  <small>This realm runs on your computer. There is no password, and nothing leaves the machine.</small>
</form>
</html>
)html";

struct Asset {
    std::string_view target;
    char const* file;
    char const* type;
};

constexpr Asset assets[] = {
    {"/logo.png", "images/brand/app-icon-256.png", "image/png"},
    {"/sky.png", "images/backgrounds/deep-nebula.png", "image/png"},
    {"/title.otf", "fonts/eurostileext-med.otf", "font/otf"},
    {"/body.ttf", "fonts/bl.ttf", "font/ttf"},
};

http::Response show_page(std::string_view verdict)
{
    return {.headers = {{"Content-Type", "text/html; charset=utf-8"}},
            .body = to_bytes(strings::replace_all(page, "{verdict}", verdict))};
}

bool is_fit_name(std::string_view name)
{
    auto const letters = unicode::characters(name);
    return letters.size() >= shortest_name && letters.size() <= longest_name &&
           std::ranges::all_of(letters, unicode::is_alphanumeric);
}

http::Response let_in(Account const& account, Notary const& notary)
{
    auto const cookie = fmt::format("{}={}; Max-Age={}; Secure; HttpOnly", cookie_name,
                                    notary.issue(cookie_name, account), cookie_lifetime / 1s);
    return {.status = found,
            .headers = {{"Location", "http://localhost:0/?ST=" + notary.issue(Notary::web_ticket, account)},
                        {"Set-Cookie", cookie}}};
}

http::Response greet(http::Headers const& headers, Notary const& notary)
{
    for (auto const& [name, value] : parse_query(http::find_header(headers, "Cookie").value_or("")))
        if (auto const account = name == cookie_name ? notary.holder_of(cookie_name, as_bytes(value)) : std::nullopt)
            return let_in(*account, notary);
    return show_page("");
}

http::Response take_form(std::string_view form, Notary const& notary)
{
    for (auto const& [field, value] : parse_query(form)) {
        auto const name = unicode::trim(value);
        if (field == "name" && is_fit_name(name))
            return let_in(account_named(std::string(name)), notary);
    }
    auto again = show_page("broken");
    again.status = unprocessable;
    return again;
}

} // namespace

http::Response answer_at_sign_in_site(http::Incoming const& request, Notary const& notary, Path const& resources)
{
    if (request.target == "/")
        return request.method == "POST" ? take_form(as_text(request.body), notary) : greet(request.headers, notary);
    if (auto const* const asset = std::ranges::find(assets, request.target, &Asset::target); asset != std::end(assets))
        if (auto content = files::read(resources / asset->file))
            return {.headers = {{"Content-Type", asset->type}}, .body = *std::move(content)};
    return {.status = not_found};
}

} // namespace realm
