#include "realm/realm.h"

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

} // namespace

int main(int argc, char** argv)
{
    if (argc != 2 || argv[1][0] == '-') {
        fmt::print(stderr,
                   "usage: ombrivantel-realm FOLDER\n"
                   "Serves the games' chat on this machine until it is interrupted. Once it is ready, it\n"
                   "prints the file that OMBRIVANTEL_SERVICE_PROFILE has to name. It keeps its keys in FOLDER.\n");
        return 2;
    }

    auto const requests_to_end = hold_back_requests_to_end();
    auto const realm = realm::Realm::start(argv[1], realm::Residents::Lively);
    if (!realm) {
        fmt::print(stderr, "ombrivantel-realm: cannot start in {}: {}\n", argv[1], realm.error().text);
        return 1;
    }
    fmt::print("{}\n", (*realm)->profile_file().string());
    std::fflush(stdout);

    int signal = 0;
    sigwait(&requests_to_end, &signal);
}
