/*
 * Runs TLS through OpenSSL on the non-blocking socket of a TCP stream. Connecting and accepting
 * each set up a context, attach the socket and perform the handshake. Handshakes, reads and writes
 * share one loop, which repeats the OpenSSL call and lets the TCP stream wait in between. The TCP
 * stream keeps ownership of the descriptor and must outlive the SSL object, which may still send a
 * closing message.
 */
#include "system/net/tls.h"

#include "system/descriptor.h"
#include "system/openssl.h"

#include <openssl/ssl.h>
#include <openssl/x509v3.h>

#include <cerrno>
#include <sys/socket.h>

namespace net {
namespace {

using namespace openssl;
using Context = Owned<SSL_CTX, SSL_CTX_free>;

int send_without_signal(BIO* bio, char const* bytes, int size)
{
    auto const count = send(static_cast<int>(BIO_get_fd(bio, nullptr)), bytes, size, MSG_NOSIGNAL);
    // Flags left from an earlier attempt would make a real failure look temporary. With the retry
    // flag set, OpenSSL reports that it wants to write instead of a system error.
    BIO_clear_retry_flags(bio);
    if (count < 0 && (errno == EAGAIN || errno == EINTR))
        BIO_set_retry_write(bio);
    return static_cast<int>(count);
}

/// OpenSSL's socket BIO, except that writing to a closed connection raises no SIGPIPE.
BIO_METHOD const* quiet_socket()
{
    // Built once, on first use, and shared by all connections for the life of the process.
    static BIO_METHOD const* const method = [] {
        auto const* const plain = BIO_s_socket();
        auto* const quiet = BIO_meth_new(BIO_TYPE_SOCKET, "quiet socket");
        BIO_meth_set_create(quiet, BIO_meth_get_create(plain));
        BIO_meth_set_destroy(quiet, BIO_meth_get_destroy(plain));
        BIO_meth_set_ctrl(quiet, BIO_meth_get_ctrl(plain));
        BIO_meth_set_read(quiet, BIO_meth_get_read(plain));
        BIO_meth_set_write(quiet, send_without_signal);
        return quiet;
    }();
    return method;
}

Context make_context()
{
    Context context(SSL_CTX_new(TLS_method()));
    expect(context && SSL_CTX_set_min_proto_version(context.get(), TLS1_2_VERSION));
    // All protocols that we use over TLS frame their messages, so a missing close_notify is a normal end of the stream.
    SSL_CTX_set_options(context.get(), SSL_OP_IGNORE_UNEXPECTED_EOF | SSL_OP_CLEANSE_PLAINTEXT);
    // OpenSSL may take more from the socket than the current record. Data can then wait in its
    // buffer while the socket looks idle, so a read must ask OpenSSL before it waits.
    SSL_CTX_set_read_ahead(context.get(), 1);
    return context;
}

Result<> trust(Context const& context, TrustRoots const& roots)
{
    // The system's folder of root certificates is read on demand. Its bundle file would cost 50 ms per connection.
    auto* const store = SSL_CTX_get_cert_store(context.get());
    X509_STORE_load_path(store, X509_get_default_cert_dir());
    SSL_CTX_set_verify(context.get(), SSL_VERIFY_PEER, nullptr);

    auto const reader = reader_of(roots.pem);
    int count = 0;
    // Stops at the first failure to parse, which is also how the end of the text shows. The store
    // takes its own reference to each root.
    for (; Certificate const root{PEM_read_bio_X509(reader.get(), nullptr, nullptr, nullptr)}; ++count)
        X509_STORE_add_cert(store, root.get());
    // The failed parse that ended the loop left an error in the queue.
    ERR_clear_error();
    if (count == 0 && !roots.pem.empty())
        return fail("the trusted roots hold no certificate");
    return {};
}

Result<> expect_host(SSL* ssl, std::string const& host)
{
    auto* const check = SSL_get0_param(ssl);
    // A certificate for "*.localhost" may match, but not one for "d*.localhost".
    X509_VERIFY_PARAM_set_hostflags(check, X509_CHECK_FLAG_NO_PARTIAL_WILDCARDS);
    auto const address = Address::parse(host, 0);
    // An address is compared with the certificate's IP entries, in its parsed form, so "[::1]" is
    // checked as "::1". Only a host name is also sent to the server, because the server name
    // extension doesn't allow addresses.
    bool const accepted = address ? X509_VERIFY_PARAM_set1_ip_asc(check, address->ip_text().c_str())
                                  : !host.empty() && X509_VERIFY_PARAM_set1_host(check, host.data(), host.size()) &&
                                        SSL_set_tlsext_host_name(ssl, host.c_str());
    if (!accepted)
        return fail("not a usable host name: " + host);
    return {};
}

Error failure_of(SSL* ssl, int reason, int os_code)
{
    auto const text = take_error_text();
    // The order matters: system errors and closed connections come first, since they say nothing
    // about the certificate. A refused certificate otherwise appears as a general TLS failure, so
    // the verdict is checked before the generic text is used.
    if (reason == SSL_ERROR_SYSCALL && os_code != 0)
        return connection_error(os_code);
    if (reason == SSL_ERROR_SYSCALL || reason == SSL_ERROR_ZERO_RETURN)
        return end_of_stream();
    if (auto const verdict = SSL_get_verify_result(ssl); verdict != X509_V_OK)
        return {.text = std::string("certificate refused: ") + X509_verify_cert_error_string(verdict)};
    return {.text = "TLS failure: " + text};
}

} // namespace

void TlsStream::Close::operator()(SSL* ssl) const
{
    // The closing message can be sent only after a complete handshake. It is tried once, without
    // waiting for the peer's answer, and an error must not stay in the thread's queue for the next
    // connection.
    if (SSL_is_init_finished(ssl))
        SSL_shutdown(ssl);
    ERR_clear_error();
    SSL_free(ssl);
}

TlsStream::TlsStream(TcpStream tcp, SSL* ssl) : ssl_(ssl), tcp_(std::move(tcp))
{
    auto* const socket = BIO_new(quiet_socket());
    expect(ssl && socket);
    // BIO_NOCLOSE leaves closing the descriptor to the TCP stream.
    BIO_set_fd(socket, tcp_.socket_->number(), BIO_NOCLOSE);
    // The SSL object takes over the BIO, which serves both directions, and frees it with itself.
    SSL_set_bio(ssl, socket, socket);
}

TlsStream::~TlsStream()
{
    // Done here explicitly, so that the closing message goes out while the TCP stream still holds
    // the descriptor.
    ssl_.reset();
}

/// Repeats an OpenSSL call until it succeeds or fails, waiting for the socket whenever the call would block.
template <class Step>
Result<> TlsStream::complete(Step step, Duration timeout, Waker const* waker)
{
    for (Deadline const deadline(timeout);;) {
        // SSL_get_error also looks at the thread's error queue, so an old entry could turn a call
        // that would block into a failure. Likewise, errno is zeroed so that 0 later means that no
        // system error occurred.
        ERR_clear_error();
        errno = 0;
        auto const status = step(ssl_.get());
        if (status > 0)
            return {};
        // Saved first, because the calls below may change errno.
        auto const os_code = errno;
        auto const reason = SSL_get_error(ssl_.get(), status);
        if (reason != SSL_ERROR_WANT_READ && reason != SSL_ERROR_WANT_WRITE)
            return fail(failure_of(ssl_.get(), reason, os_code));
        // OpenSSL decides the direction: a read may have to send first, and a write may have to
        // receive. The step is then repeated with the same arguments, as OpenSSL requires for a
        // write.
        TRY(tcp_.wait(reason == SSL_ERROR_WANT_READ ? Readiness::Readable : Readiness::Writable, deadline, waker));
    }
}

Result<TlsStream> TlsStream::connect(TcpStream tcp, std::string_view host, TrustRoots const& roots, Duration timeout)
{
    auto const context = make_context();
    TRY(trust(context, roots));
    // The SSL object holds its own reference to the context, which may therefore end with this
    // function.
    TlsStream stream(std::move(tcp), SSL_new(context.get()));
    // Must come before the handshake, during which the certificate is compared with the host.
    TRY(expect_host(stream.ssl_.get(), std::string(host)));
    TRY(stream.complete(SSL_connect, timeout));
    return stream;
}

Result<TlsStream> TlsStream::accept(TcpStream tcp, Identity const& identity, Duration timeout)
{
    auto const context = make_context();
    auto const certificate = TRY(read_certificate(identity.certificate_pem));
    auto const key = TRY(read_key(identity.key_pem));
    // Also fails if the key doesn't belong to the certificate.
    if (!SSL_CTX_use_cert_and_key(context.get(), certificate.get(), key.get(), nullptr, 1))
        return fail("unusable identity: " + take_error_text());
    // Without tickets, a TLS 1.3 server sends nothing of its own right after the handshake.
    SSL_CTX_set_num_tickets(context.get(), 0);

    TlsStream stream(std::move(tcp), SSL_new(context.get()));
    TRY(stream.complete(SSL_accept, timeout));
    return stream;
}

Result<std::size_t> TlsStream::read(std::span<std::uint8_t> buffer, Duration timeout, Waker const* waker)
{
    std::size_t count = 0;
    // After a timeout, a partly received record stays in the SSL object, so a repeated read
    // continues from there.
    TRY(complete([&](SSL* ssl) { return SSL_read_ex(ssl, buffer.data(), buffer.size(), &count); }, timeout, waker));
    return count;
}

Result<> TlsStream::write(ByteView bytes, Duration timeout)
{
    if (bytes.empty())
        return {};
    std::size_t count = 0;
    // Partial writes aren't enabled, so success means that all bytes were taken and the count
    // needs no check. After a failure, part of a record may have left, so the connection is given
    // up.
    auto const written =
        complete([&](SSL* ssl) { return SSL_write_ex(ssl, bytes.data(), bytes.size(), &count); }, timeout);
    return written ? written : tcp_.abandon_write(written.error());
}

} // namespace net
