#include "updater/testing/test_installation.h"

#include "system/folders.h"
#include "system/strings.h"
#include "system/testing/tools.h"
#include "updater/testing/test_release.h"

namespace updater {

TestInstallation::TestInstallation()
{
    add_version("0.1.37");
    set_manifest(R"({"schema":1,"executable":"versions/0.1.37/ombrivantel-app"})");
    copy_file(folders::executable().replace_filename("Ombrivantel"), launcher());
}

void TestInstallation::add_version(std::string const& version) const
{
    write_script(root() / "versions" / version / "ombrivantel-app",
                 "printf " + version + R"(; for argument; do printf '[%s]' "$argument"; done)");
}

void TestInstallation::set_manifest(std::string_view json) const
{
    write_file(root() / "current.json", json);
}

std::string TestInstallation::launch(std::vector<std::string> const& arguments) const
{
    std::vector<std::string> line{"-c", R"(cd "$0"; "$@" || { test $? = 1 && cat ombrivantel-launch-error.log; })",
                                  elsewhere(), launcher()};
    line.insert(line.end(), arguments.begin(), arguments.end());
    return std::string(strings::trim_ascii(run_tool("sh", line)));
}

} // namespace updater
