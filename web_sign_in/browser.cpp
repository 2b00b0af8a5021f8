#include "web_sign_in/browser.h"

#include "system/url.h"
#include "web_sign_in/redirect.h"

#include <fmt/core.h>
#include <webkit/webkit.h>

#include <memory>

namespace web_sign_in {
namespace {

constexpr auto title = "Ombrivantel — Battle.net Authentication";
constexpr int width = 980;
constexpr int height = 760;
constexpr unsigned reveal_after_ms = 1000;

struct Unref {
    void operator()(void* object) const { g_object_unref(object); }
};

template <class T>
using Owned = std::unique_ptr<T, Unref>;

WebKitNetworkSession* open_session(std::optional<Path> const& profile)
{
    if (!profile)
        return webkit_network_session_new_ephemeral();

    // Anybody who can read these cookies could sign in as the user.
    std::error_code ignored;
    std::filesystem::create_directories(*profile, ignored);
    std::filesystem::permissions(*profile, std::filesystem::perms::owner_all, ignored);

    auto* const session = webkit_network_session_new(profile->c_str(), (*profile / "cache").c_str());
    webkit_cookie_manager_set_persistent_storage(webkit_network_session_get_cookie_manager(session),
                                                 (*profile / "cookies.sqlite").c_str(),
                                                 WEBKIT_COOKIE_PERSISTENT_STORAGE_SQLITE);
    return session;
}

bool is_vouched_for(GTlsCertificate* certificate, std::string const& host, net::TrustRoots const& roots)
{
    constexpr std::string_view opening = "-----BEGIN CERTIFICATE-----";
    Owned<GSocketConnectable> const identity(g_network_address_new(host.c_str(), 0));
    for (auto at = roots.pem.find(opening); at != std::string::npos;) {
        auto const next = roots.pem.find(opening, at + 1);
        Owned<GTlsCertificate> const root(
            g_tls_certificate_new_from_pem(roots.pem.substr(at, next - at).c_str(), -1, nullptr));
        if (root && g_tls_certificate_verify(certificate, identity.get(), root.get()) == 0)
            return true;
        at = next;
    }
    return false;
}

std::string_view address_of(WebKitNavigationAction* action)
{
    return webkit_uri_request_get_uri(webkit_navigation_action_get_request(action));
}

/// Calls a member function for a GObject signal, with the arguments of the signal but without the sender.
template <auto Handler>
struct Slot;

template <class Self, class Answer, class... Arguments, Answer (Self::*Handler)(Arguments...)>
struct Slot<Handler> {
    static Answer call(void*, Arguments... arguments, Self* self) { return (self->*Handler)(arguments...); }
};

class Browser {
public:
    explicit Browser(Visit const& visit) : visit_(visit), session_(open_session(visit.profile))
    {
        view_ = WEBKIT_WEB_VIEW(g_object_new(WEBKIT_TYPE_WEB_VIEW, "network-session", session_.get(), nullptr));
        // The sign-in form needs no GPU, and without one the window opens on any graphics driver.
        webkit_settings_set_hardware_acceleration_policy(webkit_web_view_get_settings(view_),
                                                         WEBKIT_HARDWARE_ACCELERATION_POLICY_NEVER);
        connect<&Browser::on_navigation>(view_, "decide-policy");
        connect<&Browser::on_new_window>(view_, "create");
        connect<&Browser::on_load_failed>(view_, "load-failed");
        connect<&Browser::on_unknown_certificate>(view_, "load-failed-with-tls-errors");
        connect<&Browser::on_engine_ended>(view_, "web-process-terminated");

        gtk_window_set_title(window_, title);
        gtk_window_set_default_size(window_, width, height);
        gtk_window_set_child(window_, GTK_WIDGET(view_));
        connect<&Browser::on_close>(window_, "close-request");
    }

    Result<SecretBytes> run()
    {
        if (visit_.fresh) {
            gtk_window_present(window_);
            forget_earlier_sign_ins();
        } else {
            g_timeout_add_once(
                reveal_after_ms, [](void* window) { gtk_window_present(GTK_WINDOW(window)); }, window_);
            load(visit_.start_url);
        }
        while (!outcome_)
            g_main_context_iteration(nullptr, true);
        return *std::move(outcome_);
    }

private:
    template <auto Handler>
    void connect(void* sender, char const* signal)
    {
        g_signal_connect(sender, signal, G_CALLBACK(Slot<Handler>::call), this);
    }

    void finish(Result<SecretBytes> outcome)
    {
        if (!outcome_)
            outcome_ = std::move(outcome);
    }

    void load(std::string_view address) { webkit_web_view_load_uri(view_, std::string(address).c_str()); }

    bool accept_auth_redirect(std::string_view address)
    {
        auto ticket = ticket_in(address);
        if (ticket)
            finish(*std::move(ticket));
        return ticket.has_value();
    }

    /// Loads the page only after the data is cleared, or the page would still find the old account.
    void forget_earlier_sign_ins()
    {
        auto const cleared = [](GObject* manager, GAsyncResult* result, void* browser) {
            auto& self = *static_cast<Browser*>(browser);
            g_autoptr(GError) error = nullptr;
            if (webkit_website_data_manager_clear_finish(WEBKIT_WEBSITE_DATA_MANAGER(manager), result, &error))
                self.load(self.visit_.start_url);
            else
                self.finish(fail(fmt::format("Battle.net session reset failed: {}", error->message)));
        };
        webkit_website_data_manager_clear(webkit_network_session_get_website_data_manager(session_.get()),
                                          WEBKIT_WEBSITE_DATA_ALL, 0, nullptr, cleared, this);
    }

    gboolean on_navigation(WebKitPolicyDecision* decision, WebKitPolicyDecisionType type)
    {
        if (type == WEBKIT_POLICY_DECISION_TYPE_RESPONSE)
            return false;
        auto* const navigation = WEBKIT_NAVIGATION_POLICY_DECISION(decision);
        if (!accept_auth_redirect(address_of(webkit_navigation_policy_decision_get_navigation_action(navigation))))
            return false;
        webkit_policy_decision_ignore(decision);
        return true;
    }

    /// Loads the address in the existing window when a page asks for a new one.
    GtkWidget* on_new_window(WebKitNavigationAction* action)
    {
        if (!accept_auth_redirect(address_of(action)))
            load(address_of(action));
        return nullptr;
    }

    /// The browser engine refuses a redirect to port 0 before it asks for a decision, so the ticket of such a redirect
    /// arrives as a load failure.
    gboolean on_load_failed(WebKitLoadEvent, char const* address, GError* error)
    {
        if (accept_auth_redirect(address))
            return true;
        if (address != visit_.start_url || g_error_matches(error, WEBKIT_NETWORK_ERROR, WEBKIT_NETWORK_ERROR_CANCELLED))
            return false;
        // On a busy machine, the browser engine sometimes cancels a request by itself. Such a request is repeated.
        if (g_error_matches(error, G_IO_ERROR, G_IO_ERROR_CANCELLED) && reloads_left_-- > 0) {
            load(address);
            return true;
        }
        finish(fail(fmt::format("Battle.net authentication page failed: {}", error->message)));
        return false;
    }

    /// The browser engine knows only the system's root certificates. Accepts certificates that are signed by the
    /// service profile's own roots.
    gboolean on_unknown_certificate(char const* address, GTlsCertificate* certificate, GTlsCertificateFlags)
    {
        auto const url = Url::parse(address);
        if (!url || !is_vouched_for(certificate, url->host, visit_.roots))
            return false;
        webkit_network_session_allow_tls_certificate_for_host(session_.get(), certificate, url->host.c_str());
        load(address);
        return true;
    }

    void on_engine_ended(WebKitWebProcessTerminationReason)
    {
        finish(fail(window_failure("the browser engine ended")));
    }

    gboolean on_close()
    {
        finish(fail(Error::Kind::Cancelled, "the window was closed"));
        return true;
    }

    Visit const& visit_;
    Owned<WebKitNetworkSession> session_;
    GtkWindow* window_ = GTK_WINDOW(gtk_window_new()); ///< Never destroyed, since the program ends after one visit.
    WebKitWebView* view_ = nullptr;
    int reloads_left_ = 3;
    std::optional<Result<SecretBytes>> outcome_;
};

} // namespace

Result<SecretBytes> sign_in(Visit const& visit)
{
    g_set_prgname("com.ombrivantel.sc2-chat");
    // By default, IBus runs the main loop while it handles a key, and the browser engine could receive the next key
    // first.
    g_setenv("IBUS_ENABLE_SYNC_MODE", "1", FALSE);
    if (!gtk_init_check())
        return fail(window_failure("there is no display"));
    gtk_window_set_default_icon_name("com.ombrivantel.sc2-chat");
    return Browser(visit).run();
}

Error window_failure(std::string_view cause)
{
    return {.text = fmt::format("Battle.net authentication window failed: {}", cause)};
}

} // namespace web_sign_in
