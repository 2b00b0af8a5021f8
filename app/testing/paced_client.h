#pragma once

#include "app/testing/held_line.h"
#include "app/testing/test_client.h"
#include "realm/testing/quiet_realm.h"
#include "system/testing/test_clock.h"

#include <atomic>
#include <deque>
#include <mutex>

namespace app {

/// The client with its real network threads, against a quiet realm, where nothing happens by chance: the test passes on
/// what the window and its game's thread say to each other, and knows when thread and service have nothing more to say.
class PacedClient : public realm::QuietRealm, public TestClient {
public:
    /// Returns once that game is connected.
    explicit PacedClient(ProductKind);
    ~PacedClient() override;

    static constexpr auto user_name = "Mira";

protected:
    /// Gives the thread what the window has said, and lets it take effect. Words follow each other in a hurry; not so
    /// what comes between them, since nobody could know whose a room's number is while it changes hands.
    void pass_commands();
    /// Until thread and service have nothing more to say to each other. What the thread reports waits.
    void settle_thread();
    /// Tells the window what waits, and lets it take effect. Answers whether there was anything.
    bool pass_events();
    /// Until nobody has anything more to say.
    void settle();
    /// For the window and for the threads.
    void pass_time(Duration);

    /// What the service has been told to do for the user with one of its rooms.
    enum class Decision { Leave, Accept, Decline };
    virtual void on_decision(Decision, void const* /*room*/) {}

    /// The window shows something new.
    virtual void on_news_shown() {}

    /// What the service does when the next line or whisper reaches it, before it handles that.
    void upon_next_words(std::function<void()> deed);
    void refuse_next_words() { refuses_words_ = true; }
    /// Whether either is still to come.
    bool lies_in_wait();

    ProductKind const product_;

private:
    session::WorkerHandle start_session(ProductKind, Recorders) override;
    SignInWindow open_sign_in_window(session::WebSignInRequest) override;

    HeldLine& line() { return lines_[index_of(product_)]; }
    void answer_bells();
    /// Asks for a sign that all has been heard that was said before, and waits for it.
    void ring();
    /// Answers whether the service refuses it.
    bool on_request(bool has_words);

    /// After this, the threads report rosters that have changed again.
    static constexpr Duration session_pause = 100ms;

    TestClock network_clock_;
    PerProduct<HeldLine> lines_;
    std::deque<session::ClientEvent> waiting_;
    std::uint32_t bells_rung_ = 0;
    std::atomic<int> requests_ = 0; ///< Heard by the service, without the bells.
    std::mutex deed_mutex_;
    std::function<void()> deed_;
    std::atomic<bool> refuses_words_ = false;
};

} // namespace app
