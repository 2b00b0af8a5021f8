// The sign-in window, started by the client for one sign-in.
//
// It reads two lines from standard input: "fresh" or "usual", and the page's address. It writes one line to standard
// output: "ticket " and the ticket, "cancelled", or "failed " and a text for the user. It ends after that line, or
// when its input is closed, because the client has then ended.

#include "system/descriptor.h"
#include "system/folders.h"
#include "system/service_profile.h"
#include "system/strings.h"
#include "web_sign_in/browser.h"

#include <fcntl.h>
#include <iostream>
#include <thread>
#include <unistd.h>

namespace {

using namespace web_sign_in;

/// Moves the client's pipe from standard output to a private descriptor, since the browser engine's processes inherit
/// standard output.
Descriptor take_private_output()
{
    Descriptor output(fcntl(STDOUT_FILENO, F_DUPFD_CLOEXEC, 0));
    dup2(STDERR_FILENO, STDOUT_FILENO);
    return output;
}

void end_with_the_client()
{
    std::thread([] {
        for (char ignored = 0; read(STDIN_FILENO, &ignored, 1) > 0;) {
        }
        std::_Exit(0);
    }).detach();
}

Result<Visit> read_visit()
{
    Visit visit;
    std::string manner;
    if (!std::getline(std::cin, manner) || !std::getline(std::cin, visit.start_url))
        return fail("no page was named");
    visit.fresh = manner == "fresh";

    auto const environment = Environment::of_process();
    visit.profile = folders::browsing_data(environment);
    auto const service = TRY(ServiceProfile::load(environment, folders::resources()));
    visit.roots = TRY(service.trust_roots());
    return visit;
}

SecretBuffer line_for(Result<SecretBytes> const& outcome)
{
    SecretBuffer line;
    if (outcome) {
        append(line, as_bytes("ticket "));
        append(line, outcome->view());
    } else if (outcome.error().kind == Error::Kind::Cancelled) {
        append(line, as_bytes("cancelled"));
    } else {
        append(line, as_bytes("failed " + strings::replace_all(outcome.error().text, "\n", " ")));
    }
    line.push_back('\n');
    return line;
}

} // namespace

int main()
{
    auto const client = take_private_output();
    auto const visit = read_visit();
    if (visit)
        end_with_the_client();
    auto const told = client.write_all(line_for(visit ? sign_in(*visit) : fail(window_failure(visit.error().text))));

    // Skips the destructors of static objects, which the running threads of the browser engine still use.
    std::_Exit(told ? 0 : 1);
}
