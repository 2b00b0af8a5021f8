/*
 * Exercises channels and replies across threads and through the loss of either end. To end a side,
 * the tests move it into a local of an inner block. The moved-from object no longer refers to the
 * channel, so the end of the block destroys the real one.
 */
#include "system/channel.h"

#include <gtest/gtest.h>

#include <thread>

namespace {

using Message = std::unique_ptr<int>;

TEST(Channel, KeepsTheOrderOfEachSenderAndClosesAfterTheLastSender)
{
    constexpr int senders = 4;
    constexpr int count = 2000;
    auto channel = Channel<std::pair<int, int>>::unbounded();
    std::vector<std::jthread> threads;
    for (int who = 0; who < senders; ++who)
        threads.emplace_back([who, sender = channel.sender] {
            for (int n = 0; n < count; ++n)
                sender.send({who, n});
        });
    {
        // While this sender lives, the channel stays open, and the loop below would wait forever
        // after the last message.
        auto const last_here = std::move(channel.sender);
    }

    std::vector<int> next(senders);
    while (auto const message = channel.receiver.receive())
        ASSERT_EQ(message->second, next[message->first]++);
    EXPECT_EQ(next, std::vector(senders, count));
    EXPECT_EQ(channel.receiver.try_receive().error(), NoMessage::Closed);
}

TEST(Channel, SendReturnsARefusedMessage)
{
    auto [sender, receiver] = Channel<Message>::bounded(1);
    EXPECT_EQ(receiver.receive_within(1ms).error(), NoMessage::Empty);
    EXPECT_TRUE(sender.send(std::make_unique<int>(1)));
    EXPECT_EQ(*sender.send(std::make_unique<int>(2)).error(), 2) << "full";
    EXPECT_EQ(**receiver.try_receive(), 1);

    {
        auto const gone = std::move(receiver);
    }
    EXPECT_TRUE(sender.is_closed());
    EXPECT_EQ(*sender.send(std::make_unique<int>(3)).error(), 3);
}

TEST(Channel, NotifiesTheReceiverOfEachMessageAndOfTheEnd)
{
    auto channel = Channel<int>::unbounded();
    int wakes = 0;
    channel.sender.send(1);
    // Message 1 is already queued, so setting the callback runs it at once.
    channel.receiver.on_news([&] { ++wakes; });
    EXPECT_EQ(wakes, 1);
    channel.sender.send(2);
    EXPECT_EQ(wakes, 2);
    {
        auto const gone = std::move(channel.sender);
    }
    EXPECT_EQ(wakes, 3);
}

TEST(Reply, EachSideNoticesThatTheOtherIsGone)
{
    auto [reply, answer] = Reply<int>::open();
    auto [questions, unread] = Channel<Reply<int>>::unbounded();
    questions.send(std::move(reply));
    EXPECT_EQ(answer.try_receive().error(), NoMessage::Empty);
    {
        // Destroying the receiver destroys the queued reply, and with it the only sender of the
        // answer.
        auto const gone = std::move(unread);
    }
    EXPECT_EQ(answer.receive().error(), NoMessage::Closed) << "the question was dropped unread";

    // The answer's receiver dies with the temporary pair, so the reply starts out abandoned.
    auto late = Reply<int>::open().first;
    EXPECT_TRUE(late.is_abandoned());
    EXPECT_EQ(std::move(late).send(7).error(), 7);
}

} // namespace
