/*
 * Downloads the feed into memory and an update's archive into a file. Both requests stop early
 * when a callback refuses the head or, for an archive, a piece of the body, and both sort out the
 * result in the same order: cancellation, then the callback's refusal, then the HTTP client's
 * error. An archive is written under a temporary name and gets its final one only when it has the
 * announced length.
 */
#include "updater/download.h"

#include "system/decimal.h"
#include "system/files.h"
#include "system/http/client.h"
#include "system/new_file.h"
#include "system/unicode.h"
#include "updater/verification.h"
#include "updater/working_folders.h"

#include <fmt/core.h>

namespace updater {
namespace {

using enum UpdateError::Kind;

constexpr int most_redirects = 10;

// Limits for a server that sends just enough data to avoid the stall timeout.
constexpr Duration longest_feed_request = 5min;
constexpr Duration longest_archive_request = 24h;

http::Request request_for(Url const& url, UpdaterConfig const& config, std::stop_token cancel)
{
    // An uncompressed transfer is requested because the length is compared with the one in the
    // feed, which is that of the archive itself.
    return {.url = url.to_string(),
            .headers = {{"Accept-Encoding", "identity"}, {"User-Agent", "OmbrivantelUpdater/0.1"}},
            .stall_limit = config.patience.next_byte,
            .max_redirects = most_redirects,
            .stop = std::move(cancel)};
}

UpdateResult<> check_status(http::Response const& head)
{
    if (!head.is_success())
        return refuse(Network, fmt::format("the server answered with status {}", head.status));
    return {};
}

/// Keeps the `UpdateError` with which a callback aborts a request, since the HTTP client can only return its own
/// errors.
struct Veto {
    std::optional<UpdateError> reason;

    Result<> unless(UpdateResult<> const& verdict)
    {
        if (verdict)
            return {};
        // The text returned below just makes the client stop. The caller reads the full error,
        // with its kind, from here.
        reason = verdict.error();
        return fail(reason->to_string());
    }
};

/// Writes an archive's response body to a file, and never more bytes than the feed announced.
class ArchiveReceiver {
public:
    ArchiveReceiver(Path archive, std::uint64_t length, EventSender const& events)
        : archive_(std::move(archive)), length_(length), report_(events)
    {}
    // After a successful keep() nothing is left under the temporary name. In all other cases this
    // removes the incomplete file.
    ~ArchiveReceiver() { files::remove(partial_); }

    UpdateResult<> take_head(http::Response const& head)
    {
        TRY(check_status(head));
        auto const header = http::find_header(head.headers, "Content-Length").value_or("");
        // A missing or unreadable header is no error, since the bytes are counted anyway. A header
        // that contradicts the feed ends the download before a file is created.
        if (auto const reported = strings::parse_decimal<std::uint64_t>(header); reported && reported != length_)
            return refuse(InvalidArtifact,
                          fmt::format("server reported {} bytes; appcast requires {}", *reported, length_));
        // Created only for an accepted head, so the presence of the file also tells check_begun()
        // that take_head() succeeded.
        file_ = TRY(at(partial_, NewFile::create_anew(partial_)));
        report_(0, length_);
        return {};
    }

    UpdateResult<> take_piece(ByteView piece)
    {
        TRY(check_begun());
        // The received count never exceeds the length, so the subtraction can't wrap around, while
        // a sum could overflow. With 90 of 100 bytes received, a piece of 11 is refused before any
        // of it is written.
        if (piece.size() > length_ - received_)
            return refuse(InvalidArtifact, fmt::format("download exceeded expected length {}", length_));
        TRY(at(partial_, file_->write(piece)));
        received_ += piece.size();
        report_(received_, length_);
        return {};
    }

    UpdateResult<> keep()
    {
        TRY(check_begun());
        // Too many bytes were refused earlier, so this finds a body that ended too soon.
        if (received_ != length_)
            return refuse(InvalidArtifact, fmt::format("downloaded {} bytes; expected {}", received_, length_));
        // Flushed before the rename, so that the final name doesn't appear while the content may
        // still be missing from the disk.
        TRY(at(partial_, flush_to_disk(partial_)));
        TRY(at(archive_, files::rename(partial_, archive_)));
        report_.finish();
        return {};
    }

private:
    UpdateResult<> check_begun() const
    {
        // True if the request ended without the head callback ever being called.
        if (!file_)
            return refuse(Network, "the response has no complete head");
        return {};
    }

    Path const archive_;
    // Initialized from the final path, so it must be declared after it.
    Path const partial_ = files::temporary_beside(archive_); ///< Another client may be downloading the same archive.
    std::uint64_t const length_;
    std::uint64_t received_ = 0;
    std::optional<NewFile> file_;
    ProgressReporter<UpdateEvent::Downloading> report_;
};

UpdateResult<> fetch_archive(UpdaterConfig const& config, AppcastArtifact const& artifact, Path const& archive,
                             EventSender const& events, std::stop_token cancel)
{
    // The callbacks refer to this object and to the veto, so both must outlive the call of send().
    ArchiveReceiver receiver(archive, artifact.content_length, events);
    Veto veto;
    auto request = request_for(artifact.url, config, cancel);
    request.body_limit = std::numeric_limits<std::size_t>::max(); // `ArchiveReceiver` limits the length.
    request.timeout = longest_archive_request;
    request.on_head = [&](http::Response const& head) { return veto.unless(receiver.take_head(head)); };
    request.on_body = [&](ByteView piece) { return veto.unless(receiver.take_piece(piece)); };

    auto const response = http::NetworkClient(config.trust_roots).send(request);
    // Comes first because a cancelled request also fails, and would otherwise be reported as a
    // network error. This is why the token is copied into the request and not moved.
    if (cancel.stop_requested())
        return refuse(Cancelled);
    // A refusal makes send() fail as well, but with the text alone, so the stored error has to be
    // looked at before the response.
    if (veto.reason)
        return fail(*veto.reason);
    // A failure in the middle of the body gets its own error, apart from a failure to connect or
    // to get an answer.
    if (!response && response.error().while_reading_body)
        return fail(UpdateError::read_artifact(response.error()));
    if (!response)
        return refuse(Network, response.error().text);
    return receiver.keep();
}

} // namespace

UpdateResult<std::string> download_feed(UpdaterConfig const& config, std::stop_token cancel)
{
    Veto veto;
    auto request = request_for(config.feed_url, config, cancel);
    request.headers.insert(request.headers.begin(), {"Accept", "application/rss+xml, application/xml, text/xml"});
    // The feed is held in memory, so the HTTP client itself enforces the limit.
    request.body_limit = largest_feed;
    request.timeout = longest_feed_request;
    // Refuses an error status as soon as the head arrives, before the body is read.
    request.on_head = [&](http::Response const& head) { return veto.unless(check_status(head)); };

    auto const response = http::NetworkClient(config.trust_roots).send(request);
    if (cancel.stop_requested())
        return refuse(Cancelled);
    if (veto.reason)
        return fail(*veto.reason);
    if (!response)
        return refuse(Network,
                      (response.error().while_reading_body ? "read update feed: " : "") + response.error().text);
    // Checked on the whole body, since a character may be split between two pieces.
    if (!unicode::is_valid(as_text(response->body)))
        return refuse(Network, "read update feed: stream did not contain valid UTF-8");
    return std::string(as_text(response->body));
}

UpdateResult<Path> download_update(UpdaterConfig const& config, AppcastItem const& item, EventSender const& events,
                                   std::stop_token cancel)
{
    // Both texts come from the feed and become part of a path, so they must pass file_name_for()
    // before any folder is made.
    auto const shown = TRY(file_name_for(item.display_version));
    auto const build = TRY(file_name_for(item.version));
    auto const downloads = config.cache_directory / downloads_folder;
    TRY(make_folder(downloads));
    TRY(make_folder(config.cache_directory / staging_folder));
    // Done before fetch_archive() creates its own temporary file in this folder.
    files::sweep_temporaries(downloads);

    auto const archive = downloads / fmt::format("{}-{}.zip", shown, build);
    // An archive left by an earlier download is used again if it still matches, and the progress
    // jumps to complete. A missing or damaged one fails the check and is fetched. A new download
    // is held only to its length here, not to its signature.
    if (verify_update_signature(archive, item.artifact, config.public_key))
        events.send({UpdateEvent::Downloading{1}});
    else
        TRY(fetch_archive(config, item.artifact, archive, events, std::move(cancel)));
    return archive;
}

} // namespace updater
