#include "updater/testing/test_release.h"

#include "system/crypto.h"
#include "system/files.h"
#include "system/testing/results.h"
#include "system/testing/tools.h"

#include <fmt/core.h>

namespace updater {

void write_file(Path const& path, std::string_view content)
{
    must(files::make_folder_for(path));
    must(files::remove(path));
    must(files::append(path, as_bytes(content)));
}

void write_script(Path const& path, std::string_view lines)
{
    write_file(path, fmt::format("#!/bin/sh\n{}\n", lines));
    permissions(path, std::filesystem::perms::owner_all);
}

std::set<std::string> names_below(Path const& folder)
{
    std::set<std::string> names;
    std::error_code missing;
    for (auto const& entry : std::filesystem::recursive_directory_iterator(folder, missing))
        names.insert(entry.path().lexically_relative(folder));
    return names;
}

TestRelease::TestRelease()
{
    run_tool("openssl", {"genpkey", "-algorithm", "ed25519", "-out", folder_ / "key"});
    run_tool("openssl", {"pkey", "-in", folder_ / "key", "-pubout", "-outform", "DER", "-out", folder_ / "public"});
    public_key_ = crypto::base64_encode(ByteView(must(files::read(folder_ / "public"))).last(32));
    for (auto const name : {program::client, program::launcher, program::agent})
        add_signed_script(Path("app") / name, fmt::format("echo {}", name));
}

void TestRelease::add_signed_script(Path const& name, std::string_view lines) const
{
    write_script(*this / name, lines);
    sign_beside(name);
}

void TestRelease::sign_beside(Path const& name) const
{
    write_file(*this / (name.string() + ".sig"), as_text(signature_of(*this / name)));
}

Bytes TestRelease::pack(std::string const& level) const
{
    must(files::remove(folder_ / "packed.zip"));
    run_tool("env", {"--chdir", folder_ / "tree", "zip", "-qry", level, folder_ / "packed.zip", "."});
    return must(files::read(folder_ / "packed.zip"));
}

AppcastArtifact TestRelease::describe(ByteView archive) const
{
    write_file(folder_ / "described", as_text(archive));
    return {.content_length = archive.size(),
            .ed25519_signature = crypto::base64_encode(signature_of(folder_ / "described")),
            .sha256 = run_tool("sha256sum", {folder_ / "described"}).substr(0, 64)};
}

Bytes TestRelease::signature_of(Path const& file) const
{
    auto const signature = folder_ / "signature";
    run_tool("openssl", {"pkeyutl", "-sign", "-inkey", folder_ / "key", "-rawin", "-in", file, "-out", signature});
    return must(files::read(signature));
}

std::string feed_offering(AppcastItem const& item)
{
    auto const& [url, length, signature, sha256] = item.artifact;
    return fmt::format(R"(<rss xmlns:s="urn:ombrivantel:appcast"><item>
        <s:version>{}</s:version><title>{}</title><description>{}</description>
        <enclosure os="linux" url="{}" length="{}" s:edSignature="{}" {}/></item></rss>)",
                       item.version, item.display_version, item.notes, url.to_string(), length, signature,
                       sha256 ? fmt::format(R"(sha256="{}")", *sha256) : "");
}

} // namespace updater
