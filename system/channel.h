#pragma once

#include "system/clock.h"
#include "system/result.h"

#include <condition_variable>
#include <deque>
#include <functional>
#include <limits>
#include <memory>
#include <mutex>

/// Why a receiver got no message.
enum class NoMessage {
    Empty, ///< No message yet.
    Closed ///< The queue is empty, and the last sender is gone.
};

namespace channel_detail {

template <class T>
struct Shared {
    std::mutex mutex;
    std::condition_variable changed;
    std::deque<T> queue;
    std::size_t capacity = 0;
    bool senders_gone = false;
    bool receiver_gone = false;
    std::function<void()> wake;

    bool has_news() const { return !queue.empty() || senders_gone; }

    void announce()
    {
        changed.notify_one();
        if (wake)
            wake();
    }
};

/// Shared by all senders; its destructor closes the channel.
template <class T>
struct SendingSide {
    std::shared_ptr<Shared<T>> shared;

    ~SendingSide()
    {
        std::scoped_lock const lock(shared->mutex);
        shared->senders_gone = true;
        shared->announce();
    }
};

} // namespace channel_detail

template <class T>
struct Channel;

/// The sending end of a channel. Copies send into the same channel, from any thread.
template <class T>
class Sender {
public:
    /// Never blocks. Returns the message if the receiver is gone or a bounded channel is full.
    Result<void, T> send(T message) const
    {
        auto& shared = *side_->shared;
        std::scoped_lock const lock(shared.mutex);
        if (shared.receiver_gone || shared.queue.size() >= shared.capacity)
            return tl::unexpected<T>(std::move(message));
        shared.queue.push_back(std::move(message));
        shared.announce();
        return {};
    }

    /// Whether the receiver is gone.
    bool is_closed() const
    {
        std::scoped_lock const lock(side_->shared->mutex);
        return side_->shared->receiver_gone;
    }

private:
    friend Channel<T>;
    explicit Sender(std::shared_ptr<channel_detail::Shared<T>> shared)
        : side_(std::make_shared<channel_detail::SendingSide<T>>())
    {
        side_->shared = std::move(shared);
    }

    std::shared_ptr<channel_detail::SendingSide<T>> side_;
};

/// The only receiving end of a channel. Messages stay readable after the last sender is gone.
template <class T>
class Receiver {
public:
    Receiver(Receiver&&) = default;
    Receiver& operator=(Receiver other) noexcept
    {
        std::swap(shared_, other.shared_);
        return *this;
    }

    ~Receiver()
    {
        if (!shared_)
            return;
        std::deque<T> unread; // Destroyed after unlocking: a message may own an end of another channel.
        std::scoped_lock const lock(shared_->mutex);
        shared_->receiver_gone = true;
        shared_->wake = nullptr;
        unread.swap(shared_->queue);
    }

    Result<T, NoMessage> try_receive()
    {
        std::scoped_lock const lock(shared_->mutex);
        return take();
    }

    /// Waits for a message; fails only with `Closed`.
    Result<T, NoMessage> receive()
    {
        std::unique_lock lock(shared_->mutex);
        shared_->changed.wait(lock, [this] { return shared_->has_news(); });
        return take();
    }

    Result<T, NoMessage> receive_within(Duration timeout)
    {
        std::unique_lock lock(shared_->mutex);
        shared_->changed.wait_for(lock, timeout, [this] { return shared_->has_news(); });
        return take();
    }

    /// Sets a callback for a receiver that waits elsewhere, in a socket read or a window's event loop. `wake` runs on
    /// the sender's thread after each send and when the last sender is gone, and immediately if the channel holds
    /// messages or is closed already. `wake` must be quick and must not use this channel. It never runs after the
    /// receiver is gone.
    void on_news(std::function<void()> wake)
    {
        std::scoped_lock const lock(shared_->mutex);
        shared_->wake = std::move(wake);
        if (shared_->has_news())
            shared_->announce();
    }

private:
    friend Channel<T>;
    explicit Receiver(std::shared_ptr<channel_detail::Shared<T>> shared) : shared_(std::move(shared)) {}

    Result<T, NoMessage> take()
    {
        if (shared_->queue.empty())
            return fail(shared_->senders_gone ? NoMessage::Closed : NoMessage::Empty);
        Result<T, NoMessage> message(std::move(shared_->queue.front()));
        shared_->queue.pop_front();
        return message;
    }

    std::shared_ptr<channel_detail::Shared<T>> shared_;
};

/// A queue between threads: `auto [sender, receiver] = Channel<T>::unbounded();`
template <class T>
struct Channel {
    Sender<T> sender;
    Receiver<T> receiver;

    static Channel unbounded() { return bounded(std::numeric_limits<std::size_t>::max()); }

    static Channel bounded(std::size_t capacity)
    {
        auto shared = std::make_shared<channel_detail::Shared<T>>();
        shared->capacity = capacity;
        return {Sender<T>(shared), Receiver<T>(shared)};
    }
};

/// Sends a single answer. If destroyed unused, its receiver gets `Closed`.
template <class T>
class Reply {
public:
    /// `auto [reply, answer] = Reply<T>::open();`
    static std::pair<Reply, Receiver<T>> open()
    {
        auto channel = Channel<T>::bounded(1);
        return {Reply(std::move(channel.sender)), std::move(channel.receiver)};
    }

    Reply(Reply&&) = default;
    Reply& operator=(Reply&&) = default;

    /// Returns the answer if the receiver is gone.
    Result<void, T> send(T answer) &&
    {
        auto const sender = std::move(sender_);
        return sender.send(std::move(answer));
    }

    /// Whether the receiver is gone.
    bool is_abandoned() const { return sender_.is_closed(); }

private:
    explicit Reply(Sender<T> sender) : sender_(std::move(sender)) {}

    Sender<T> sender_;
};
