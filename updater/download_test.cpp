/*
 * Lets two downloads of one archive run against one cache folder, and expects both to succeed and
 * leave a single complete file. The local server sends each client one byte and then holds it
 * until the other client has got that far too, so the downloads are certain to overlap.
 */
#include "updater/download.h"

#include "system/files.h"
#include "system/http/server.h"
#include "system/testing/results.h"
#include "updater/testing/test_release.h"

#include <fmt/core.h>
#include <gtest/gtest.h>

#include <future>
#include <latch>

namespace updater {
namespace {

TEST(Download, TwoClientsMayFetchTheSameArchiveAtOnce)
{
    TestRelease const release;
    auto const archive = release.pack();
    // Each connection counts down once. The server must run its handlers concurrently, or the
    // first would wait here for a second that can't start.
    std::latch both_have_begun(2);
    auto const server = must(net::Server::start(0, [&](net::TcpStream stream) {
        must(http::read_request(stream, 1min));
        stream.write(as_bytes(fmt::format("HTTP/1.1 200 OK\r\nContent-Length: {}\r\n\r\n", archive.size())), 1min);
        stream.write(ByteView(archive).first(1), 1min);
        both_have_begun.arrive_and_wait();
        stream.write(ByteView(archive).subspan(1), 1min);
    }));

    TemporaryFolder const cache;
    UpdaterConfig const config{.public_key = release.public_key(), .cache_directory = cache.path()};
    AppcastItem item{.display_version = "0.1.38", .version = "38", .artifact = release.describe(archive)};
    item.artifact.url = must(Url::parse(fmt::format("http://127.0.0.1:{}/update.zip", server.port())));
    auto const fetch = [&] {
        auto const events = Channel<UpdateEvent>::unbounded();
        return error_text(download_update(config, item, events.sender, {}));
    };
    // One download gets its own thread and the other runs on this one, since each call blocks
    // until its archive is complete.
    auto other = std::async(std::launch::async, fetch);
    EXPECT_EQ(fetch(), "(no error)");
    EXPECT_EQ(other.get(), "(no error)");
    EXPECT_EQ(names_below(cache / "Downloads"), std::set<std::string>{"0.1.38-38.zip"});
    EXPECT_TRUE(must(files::read(cache / "Downloads/0.1.38-38.zip")) == archive);
}

} // namespace
} // namespace updater
