/*
 * Runs the client on a virtual display with its own temporary folder, and a realm too unless the
 * caller names a service profile. The realm comes first, because its first line of output supplies
 * the profile that the client gets in its environment. After that, tests act through keys and
 * clicks, and learn what happened from pixels and from the trace file, which starts anew with each
 * `start`.
 */
#include "client/testing/running_client.h"

#include "system/files.h"
#include "system/folders.h"
#include "system/testing/results.h"

#include <fmt/core.h>

namespace client {
namespace {

using toolkit::Point;
using toolkit::VirtualDisplay;

constexpr Point sign_in_button{360, 485};
constexpr Point name_field{490, 396};
constexpr Point composer_edge{500, 716};

// The programs are expected beside the running executable.
Path program(char const* name)
{
    return folders::executable().replace_filename(name);
}

} // namespace

// The limit on red is what keeps out white: 0x3090ffff has red 48 and blue 255 and passes, while
// white has red 255 and fails.
bool is_bright_blue(toolkit::Color color)
{
    auto const red = color.rgba >> 24;
    auto const blue = color.rgba >> 8 & 0xff;
    return blue > 150 && red < 110;
}

RunningClient::RunningClient(Environment::Variables variables, Protocol protocol, InputMethod input_method)
    : RunningClient(Unstarted{}, std::move(variables), program("ombrivantel-app"), protocol, input_method)
{
    start();
}

RunningClient::RunningClient(Unstarted, Environment::Variables variables, Path client_program, Protocol protocol,
                             InputMethod input_method)
    : display_(input_method, protocol), variables_(std::move(variables)), program_(std::move(client_program))
{
    // `insert` leaves existing keys alone, so values from the caller win over these.
    variables_.insert({{"APPDATA", folder_.path()},
                       {"LOCALAPPDATA", folder_ / "cache"},
                       {"WEBKIT_A11Y_BUS_ADDRESS", ""},
                       {"WEBKIT_DISABLE_DMABUF_RENDERER", "1"},
                       {"OMBRIVANTEL_TRACE_FILE", folder_ / "trace"}});
    // Turns off the browser engine's sandbox in containers that forbid one. Only the test realm's page is loaded.
    if (!display_.run("bwrap", {"--unshare-all", "--ro-bind", "/", "/", "--proc", "/proc", "true"}))
        variables_.emplace("WEBKIT_DISABLE_SANDBOX_THIS_IS_DANGEROUS", "1");
    if (!variables_.contains("OMBRIVANTEL_SERVICE_PROFILE"))
        start_realm();
}

Process RunningClient::launch(std::vector<std::string> arguments) const
{
    return display_.start({program_, std::move(arguments), variables_});
}

void RunningClient::start()
{
    // The trace must be gone before the launch, or `times_traced` would count entries of the
    // previous run.
    must(files::remove(folder_ / "trace"));
    client_ = launch();
}

void RunningClient::quit()
{
    // Gives the main window the focus, without which the shortcut could go elsewhere.
    window();
    display_.key("ctrl+q");
    if (auto const status = must(client_->wait(VirtualDisplay::patience)))
        throw std::runtime_error(fmt::format("the client quit with status {}", status));
}

void RunningClient::restart()
{
    quit();
    start();
}

void RunningClient::kill_realm()
{
    realm_->kill();
    realm_.reset();
}

void RunningClient::start_realm()
{
    realm_ = must(Process::start(
        {.program = program("ombrivantel-realm"), .arguments = {realm_folder()}, .output = Command::Output::Piped}));
    // Overwrites the profile of an earlier realm. A client reads its environment when launched, so
    // only later launches get the new value.
    variables_["OMBRIVANTEL_SERVICE_PROFILE"] = must(realm_->read_line(VirtualDisplay::patience));
}

RunningClient::WindowId RunningClient::sign_in_page() const
{
    window(); // Waits for the main window, which could otherwise open over the sign-in page.
    auto const page = display_.window(sign_in_title);
    VirtualDisplay::wait_for("the sign-in page", [&] { return is_bright_blue(display_.pixel(page, sign_in_button)); });
    return page;
}

void RunningClient::sign_in(std::string_view name)
{
    auto const page = sign_in_page();
    display_.click(page, name_field);
    display_.move(page, {0, 0}); // Otherwise the pointer would select a game once the sign-in page closes.
    display_.type(name);
    display_.key("Return");
    await_connection();
}

void RunningClient::enter_chat()
{
    auto const main = window();
    // Return is pressed until the composer's edge turns blue, so the composer must be empty or a
    // repeated press could send its text.
    VirtualDisplay::wait_for("the composer's focus", [&] {
        display_.key("Return");
        return is_bright_blue(display_.pixel(main, composer_edge));
    });
}

void RunningClient::say(std::string_view line)
{
    display_.type(line);
    display_.key("Return");
}

RunningClient::WindowId RunningClient::open_viewer()
{
    window();
    for (auto const key : {"F10", "Down", "Down", "Down", "Down", "Return"})
        display_.key(key);
    return display_.window(viewer_title);
}

std::string RunningClient::trace() const
{
    // A trace that cannot be read counts as empty, so waits may begin before the client has
    // created the file.
    return files::read_text(folder_ / "trace").value_or("");
}

int RunningClient::times_traced(std::string_view text) const
{
    auto const all = trace();
    int times = 0;
    // Goes on one character after each match, so overlapping matches count too: "aa" occurs twice
    // in "aaa".
    for (auto at = all.find(text); at != all.npos; at = all.find(text, at + 1))
        ++times;
    return times;
}

void RunningClient::await_trace(std::string_view text, int times) const
{
    // More entries than asked for are enough, so a late call does not hang.
    VirtualDisplay::wait_for(fmt::format("\"{}\" in the trace", text), [&] { return times_traced(text) >= times; });
}

void RunningClient::await_connection(int times) const
{
    constexpr std::string_view signed_in = "account licenses:";
    await_trace(signed_in, times);
    VirtualDisplay::wait_for("a channel's members", [&] {
        auto const all = trace();
        // Searches only after the latest sign-in, since a roster from an earlier session would
        // prove nothing about this one. `await_trace` has made sure that `rfind` finds a sign-in.
        return all.find("roster channel=", all.rfind(signed_in)) != all.npos;
    });
}

} // namespace client
