#include "realm/realm.h"
#include "system/file_lock.h"

#include <csignal>
#include <cstdio>

namespace {

/// Comes before the first thread, which inherits it, so that the signals reach none but the one that waits for them.
sigset_t hold_back_requests_to_end()
{
    sigset_t signals;
    sigemptyset(&signals);
    for (auto const signal : {SIGINT, SIGTERM, SIGHUP})
        sigaddset(&signals, signal);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);
    return signals;
}

void tell_profile(Path const& folder)
{
    fmt::print("{}\n", (folder / ServiceProfile::file_name).string());
    std::fflush(stdout);
}

Result<> serve_until_interrupted(Path const& folder)
{
    // Held until the profile is written, so that whoever finds the folder taken also finds its realm ready.
    auto const starting_file = folder / "starting.lock";
    auto const serving_file = folder / "serving.lock";
    std::optional starting = TRY(FileLock::wait_for(starting_file));
    auto serving = TRY(FileLock::take_if_free(serving_file));

    bool const stands_by = !serving;
    if (stands_by) {
        starting.reset();
        tell_profile(folder);
        serving = TRY(FileLock::wait_for(serving_file));
    }

    auto const requests_to_end = hold_back_requests_to_end();
    auto const realm = TRY(realm::Realm::start(folder, realm::Residents::Lively));
    starting.reset();
    if (!stands_by)
        tell_profile(folder);

    int signal = 0;
    sigwait(&requests_to_end, &signal);
    return {};
}

} // namespace

int main(int argc, char** argv)
{
    if (argc != 2 || argv[1][0] == '-') {
        fmt::print(stderr,
                   "usage: ombrivantel-realm FOLDER\n"
                   "Serves the games' chat on this machine until it is interrupted. Once it is ready, it\n"
                   "prints the file that OMBRIVANTEL_SERVICE_PROFILE has to name. It keeps its keys in FOLDER.\n"
                   "While another one serves that folder, it names that one's file and stands by to take over.\n");
        return 2;
    }

    auto const served = serve_until_interrupted(std::filesystem::absolute(argv[1]));
    if (!served)
        fmt::print(stderr, "ombrivantel-realm: cannot start in {}: {}\n", argv[1], served.error().text);
    return served ? 0 : 1;
}
