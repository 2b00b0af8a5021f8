#include "realm/realm.h"
#include "system/file_lock.h"

#include <csignal>
#include <cstdio>

namespace {

/// Blocks the signals that end the program, so that only `sigwait` receives them. Must run before the first thread
/// starts, because threads inherit the signal mask.
sigset_t block_termination_signals()
{
    sigset_t signals;
    sigemptyset(&signals);
    for (auto const signal : {SIGINT, SIGTERM, SIGHUP})
        sigaddset(&signals, signal);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);
    return signals;
}

void print_profile_path(Path const& folder)
{
    fmt::print("{}\n", (folder / ServiceProfile::file_name).string());
    std::fflush(stdout);
}

Result<> serve_until_interrupted(Path const& folder)
{
    // Locked until the profile is written. A second process in this folder waits for that, then prints the profile's
    // path.
    auto const starting_file = folder / "starting.lock";
    auto const serving_file = folder / "serving.lock";
    std::optional starting = TRY(FileLock::wait_for(starting_file));
    auto serving = TRY(FileLock::take_if_free(serving_file));

    bool const stands_by = !serving;
    if (stands_by) {
        starting.reset();
        print_profile_path(folder);
        serving = TRY(FileLock::wait_for(serving_file));
    }

    auto const termination_signals = block_termination_signals();
    auto const realm = TRY(realm::Realm::start(folder, realm::Residents::Lively));
    starting.reset();
    if (!stands_by)
        print_profile_path(folder);

    int signal = 0;
    sigwait(&termination_signals, &signal);
    return {};
}

} // namespace

int main(int argc, char** argv)
{
    if (argc != 2 || argv[1][0] == '-') {
        fmt::print(stderr, "usage: ombrivantel-realm FOLDER\n"
                           "Runs a local server for the chat of all three games until it is interrupted. Once the\n"
                           "server is ready, prints the path that OMBRIVANTEL_SERVICE_PROFILE must name. The server\n"
                           "keeps its keys in FOLDER. If another process already serves FOLDER, prints the same path\n"
                           "and takes over when that process ends.\n");
        return 2;
    }

    auto const served = serve_until_interrupted(std::filesystem::absolute(argv[1]));
    if (!served)
        fmt::print(stderr, "ombrivantel-realm: cannot start in {}: {}\n", argv[1], served.error().text);
    return served ? 0 : 1;
}
