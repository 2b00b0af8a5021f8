/*
 * Performs one HTTP request on the calling thread with libcurl. `send` checks the address and
 * headers, then a `Transfer` sets the options and alternates between letting libcurl work and
 * waiting for news. libcurl calls back into that object for head lines, body pieces, new sockets
 * and requests about to be sent. A check that refuses leaves its reason in `refusal_`, which takes
 * precedence over libcurl's error code. Transfers share no mutable state of their own.
 */
#include "system/http/client.h"

#include "system/descriptor.h"
#include "system/interruption.h"
#include "system/net/address.h"
#include "system/openssl.h"
#include "system/strings.h"
#include "system/url.h"

#include <curl/curl.h>
#include <fmt/core.h>

#include <array>

namespace http {
namespace {

using openssl::Owned;

// Bounds each wait, so that the stall limit is checked about once a second even when nothing
// arrives.
constexpr int longest_poll_ms = 1000;

/// The total limit for everything outside bodies: headers and trailers, including those of interim responses and
/// redirects.
constexpr std::size_t most_head_bytes = 256 << 10;

/// One request in progress.
class Transfer {
public:
    explicit Transfer(Request const& request) : request_(request) {}

    Result<Response, Failure> run(Url const& url, net::TrustRoots const& roots)
    {
        set_route(url);
        set_trust(roots);
        set_message();
        set_callbacks();
        // The failure also tells whether the final body had begun, in which case the caller may
        // already have received pieces of it.
        if (auto const code = perform(); code != CURLE_OK)
            return fail(Failure{refusal_.value_or(error_of(code)), body_begun_});
        return std::move(response_);
    }

private:
    template <class Value>
    void set(CURLoption option, Value value)
    {
        // The function is variadic and converts nothing, so a value must already have the type
        // that libcurl expects, such as `long` for a number or a switch.
        curl_easy_setopt(easy_.get(), option, value);
    }

    // libcurl copies string options, so the temporary text of the URL may go away. A timeout below
    // one millisecond becomes 1, because libcurl takes 0 as no limit.
    void set_route(Url const& url)
    {
        set(CURLOPT_URL, url.to_string().c_str());
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        set(CURLOPT_REDIR_PROTOCOLS_STR, url.scheme == "https" ? "https" : "http,https");
        set(CURLOPT_FOLLOWLOCATION, long{request_.max_redirects > 0});
        set(CURLOPT_MAXREDIRS, long{request_.max_redirects});
        // No proxy, as for the game's own connections. A proxy would also hide the address that `reach` restricts.
        set(CURLOPT_PROXY, "");
        set(CURLOPT_NOSIGNAL, 1L);
        // Without this option, a cancelled or timed-out request still waits for a name server that doesn't answer.
        set(CURLOPT_QUICK_EXIT, 1L);
        set(CURLOPT_TIMEOUT_MS, std::max<long>(1, request_.timeout / 1ms));
    }

    void set_trust(net::TrustRoots const& roots)
    {
        set(CURLOPT_SSLVERSION, long{CURL_SSLVERSION_TLSv1_2});
        // Without roots of its own, the request uses libcurl's default ones.
        if (roots.pem.empty())
            return;
        // These roots replace the system's bundle file. The system's certificate folder is still used.
        curl_blob blob{const_cast<char*>(roots.pem.data()), roots.pem.size(), CURL_BLOB_COPY};
        set(CURLOPT_CAINFO_BLOB, &blob);
        set(CURLOPT_CAINFO, static_cast<char const*>(nullptr));
    }

    void set_message()
    {
        // An empty "Expect:" stops libcurl from announcing a large body and waiting for the
        // server's consent.
        curl_slist* lines = curl_slist_append(nullptr, "Expect:");
        for (auto const& [name, value] : request_.headers)
            lines = curl_slist_append(lines, (value.empty() ? name + ";" : name + ": " + value).c_str());
        // libcurl keeps the pointer without copying the list, so a member must own it until the
        // transfer ends.
        header_lines_.reset(lines);
        set(CURLOPT_HTTPHEADER, lines);

        // The body isn't copied either and must outlive the transfer. Its explicit size allows
        // zero bytes inside. An empty body still needs a non-null pointer, or libcurl would ask a
        // read callback for data.
        if (request_.method == Method::Post) {
            set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request_.body.size()));
            set(CURLOPT_POSTFIELDS, request_.body.empty() ? "" : as_text(request_.body).data());
        }
    }

    void set_callbacks()
    {
        set(CURLOPT_ERRORBUFFER, error_text_.data());
        set(CURLOPT_HEADERDATA, this);
        set(
            CURLOPT_HEADERFUNCTION, +[](char* text, std::size_t, std::size_t size, Transfer* self) {
                // Accepting fewer bytes than were delivered makes libcurl abort the transfer.
                return self->allows(self->take_head_line({text, size})) ? size : 0;
            });
        set(CURLOPT_WRITEDATA, this);
        set(
            CURLOPT_WRITEFUNCTION, +[](char* text, std::size_t, std::size_t size, Transfer* self) {
                return self->allows(self->take_body(as_bytes({text, size}))) ? size : 0;
            });
        set(CURLOPT_PREREQDATA, this);
        set(
            CURLOPT_PREREQFUNCTION, +[](Transfer* self, char*, char*, int, int) {
                return self->allows(self->check_still_secure()) ? CURL_PREREQFUNC_OK : CURL_PREREQFUNC_ABORT;
            });
        set(CURLOPT_OPENSOCKETDATA, this);
        set(
            CURLOPT_OPENSOCKETFUNCTION, +[](Transfer* self, curlsocktype, curl_sockaddr* to) {
                // Runs on the resolved address of each new connection, so a public name that leads
                // to a private address is caught, also after a redirect.
                if (!self->allows(self->check_reach(net::Address::from_native(to->addr))))
                    return CURL_SOCKET_BAD;
                return socket(to->family, to->socktype | SOCK_CLOEXEC, to->protocol);
            });
    }

    /// Waits for network activity. libcurl has its own poll call, so the thread's interruption is added to that.
    static Result<> await_news(CURLM* multi)
    {
        auto const* const interruption = Interruption::of_this_thread();
        curl_waitfd watched{interruption ? interruption->number() : -1, CURL_WAIT_POLLIN, 0};
        // Without an interruption the count is 0 and `watched` is ignored, so `revents` stays 0.
        curl_multi_poll(multi, &watched, interruption ? 1 : 0, longest_poll_ms, nullptr);
        if (watched.revents != 0)
            return fail(Error::Kind::Cancelled, "the request was interrupted");
        return {};
    }

    CURLcode perform()
    {
        Owned<CURLM, curl_multi_cleanup> const multi(curl_multi_init());
        // Wakes a waiting poll from the thread that requests the stop. Declared after `multi`, it
        // is destroyed first, so no wake-up can reach a handle that has been cleaned up.
        std::stop_callback const wake_on_stop(request_.stop, [&] { curl_multi_wakeup(multi.get()); });
        curl_multi_add_handle(multi.get(), easy_.get());

        int running = 1;
        // The order matters: a transfer that has just finished leaves the loop before the stall
        // check and the wait, so it can neither be reported as stalled nor delayed.
        while (!request_.stop.stop_requested() && curl_multi_perform(multi.get(), &running) == CURLM_OK && running &&
               allows(check_stall()) && allows(await_news(multi.get()))) {
        }

        int left = 0;
        auto const* const ended = curl_multi_info_read(multi.get(), &left);
        // A loop that ended early has no message. The code then merely signals failure, and the
        // reason comes from `refusal_` or the stop request. It is copied here because removing the
        // handle invalidates the message.
        auto const code = ended ? ended->data.result : CURLE_ABORTED_BY_CALLBACK;
        curl_multi_remove_handle(multi.get(), easy_.get());
        return code;
    }

    Result<> take_head_line(std::string_view line)
    {
        // Unlike `head_`, this count isn't reset by a new status line, so a chain of redirects
        // shares one limit.
        head_bytes_ += line.size();
        if (head_bytes_ > most_head_bytes)
            return fail(Error::Kind::TooLarge,
                        fmt::format("the response's headers are larger than {} bytes", most_head_bytes));
        note_progress();
        if (body_begun_)
            return {}; // The line is a trailer.
        if (line.starts_with("HTTP/"))
            head_.clear(); // Forget the head of a redirect or interim response.
        head_ += line;
        // An empty line ends the head; until then lines are just collected.
        if (line != "\r\n" && line != "\n")
            return {};

        long status = 0;
        curl_easy_getinfo(easy_.get(), CURLINFO_RESPONSE_CODE, &status);
        response_.status = static_cast<int>(status);
        response_.headers = parse_head(head_).value_or(Head{}).headers;
        // `on_head` is called for the final response alone, and lines that come later are
        // trailers.
        body_begun_ = !another_head_follows();
        return body_begun_ && request_.on_head ? request_.on_head(response_) : Result<>();
    }

    bool another_head_follows() const
    {
        bool const redirects =
            response_.status / 100 == 3 && !find_header(response_.headers, "Location").value_or("").empty();
        // A 302 with a location is followed by another head if redirects are allowed, but is final
        // if `max_redirects` is 0. Calling a followed redirect final would make the next
        // response's head look like trailers.
        return response_.status < 200 || (redirects && request_.max_redirects > 0);
    }

    Result<> take_body(ByteView piece)
    {
        // `body_size_` never exceeds the limit, so the subtraction can't wrap, whereas a sum
        // might. With a limit of 100 and 90 bytes received, a piece of 10 passes and one of 11 is
        // refused before it is stored.
        if (piece.size() > request_.body_limit - body_size_)
            return fail(Error::Kind::TooLarge,
                        fmt::format("the response is larger than {} bytes", request_.body_limit));
        note_progress();
        body_size_ += piece.size();
        // With a callback the pieces aren't collected, so the response's own body stays empty.
        if (request_.on_body)
            return request_.on_body(piece);
        append(response_.body, piece);
        return {};
    }

    Result<> check_reach(net::Address const& address) const
    {
        if (request_.reach == Reach::PublicAddresses && !address.is_public())
            return fail(address.ip_text() + " is not a public address");
        return {};
    }

    /// libcurl checks each redirect against the first URL alone, so it would follow http to https to http.
    Result<> check_still_secure()
    {
        char const* url = "";
        curl_easy_getinfo(easy_.get(), CURLINFO_EFFECTIVE_URL, &url);
        bool const secure = strings::ascii_lower(url).starts_with("https:");
        // For http, https, http the previous values are false, false, true, so the third request
        // is refused before it is sent. The initial false lets a first request over http pass.
        if (std::exchange(secure_, secure) && !secure)
            return fail("a redirect from https to http is not supported");
        return {};
    }

    void note_progress() { last_progress_ = real_clock().now(); }

    Result<> check_stall() const
    {
        if (request_.stall_limit && real_clock().now() - last_progress_ >= *request_.stall_limit)
            return fail(Error::Kind::TimedOut, fmt::format("nothing arrived for {} s", *request_.stall_limit / 1s));
        return {};
    }

    /// Returns whether the check succeeded. Keeps its error, since libcurl only reports that a callback failed.
    bool allows(Result<> const& verdict)
    {
        if (!verdict)
            refusal_ = verdict.error();
        return verdict.has_value();
    }

    Error error_of(CURLcode code) const
    {
        // Comes first because a stopped loop would otherwise be reported as a failed callback.
        if (request_.stop.stop_requested())
            return {Error::Kind::Cancelled, "the request was cancelled"};
        // The buffer stays empty if libcurl has no details, and the general text for the code is
        // used instead.
        return {code == CURLE_OPERATION_TIMEDOUT ? Error::Kind::TimedOut : Error::Kind::Other,
                error_text_[0] ? error_text_.data() : curl_easy_strerror(code)};
    }

    Request const& request_;
    Response response_;
    std::string head_;
    std::size_t head_bytes_ = 0;
    bool body_begun_ = false;
    bool secure_ = false;
    // Starts with the transfer, so time spent connecting counts towards the stall limit.
    Instant last_progress_ = real_clock().now();
    std::size_t body_size_ = 0;
    std::optional<Error> refusal_;
    std::array<char, CURL_ERROR_SIZE> error_text_{};
    Owned<curl_slist, curl_slist_free_all> header_lines_;
    // Declared last and so destroyed first, while the header list and error buffer that it points
    // to still exist.
    Owned<CURL, curl_easy_cleanup> easy_{curl_easy_init()};
};

Result<Url> checked_url(Request const& request)
{
    auto url = TRY(Url::parse(request.url));
    if (!url.is_web())
        return fail("only http and https addresses can be fetched");
    // A line break would start another header, and a zero byte would cut the line short. The
    // explicit length 3 keeps the zero byte in the set of characters searched for.
    for (auto const& [name, value] : request.headers)
        if ((name + value).find_first_of(std::string_view("\r\n\0", 3)) != std::string::npos)
            return fail("a header cannot contain a line break");
    return url;
}

} // namespace

Result<Response, Failure> NetworkClient::send(Request const& request) const
{
    // A static local is initialized once, even if several threads send their first request
    // together.
    [[maybe_unused]] static auto const started = curl_global_init(CURL_GLOBAL_DEFAULT);

    auto const url = checked_url(request);
    if (!url)
        return fail(Failure{url.error()});
    return Transfer(request).run(*url, roots_);
}

} // namespace http
