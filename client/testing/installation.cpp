/*
 * Installs this build with CMake and publishes it as a release, in both cases by running outside
 * tools.
 */
#include "client/testing/installation.h"

#include "system/files.h"
#include "system/testing/results.h"
#include "system/testing/tools.h"

namespace client {

Installation::Installation()
{
    install();
}

void Installation::install() const
{
    create_directories(prefix());
    // The folder must exist before `--chdir` enters it, and "." then means that folder. An
    // inherited DESTDIR would be put before the prefix, so it is emptied.
    run_tool("env", {"--chdir", prefix(), "cmake", "--install", BUILD_FOLDER, "--prefix", "."}, {{"DESTDIR", ""}});
}

Path Installation::client() const
{
    return client_of(OMBRIVANTEL_VERSION);
}

void make_release(Release const& release)
{
    TemporaryFolder const desk;
    must(files::replace(desk / "notes.md", as_bytes(release.notes)));
    run_tool(SOURCE_FOLDER "/scripts/release",
             {"--as", release.version, BUILD_FOLDER, release.key, release.address, release.folder, desk / "notes.md"},
             {{"ZIPOPT", "-1"}}); // Fast compression, since a build with sanitizers is large.
}

} // namespace client
