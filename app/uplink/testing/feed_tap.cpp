/*
 * Empties a channel of feed envelopes and turns each into a short text that tests can compare. An
 * empty channel gives no texts, and thus an empty string of kinds.
 */
#include "app/uplink/testing/feed_tap.h"

#include "app/uplink/batch_json.h"
#include "system/strings.h"

namespace app {
namespace {

std::string text_of(LiveFeedEnvelope const& envelope)
{
    if (auto const* const header = std::get_if<SessionHeader>(&envelope))
        return "header," + std::string(header->product);
    constexpr std::string_view before = "kind:", after = "}]}";
    auto json = batch_json({}, std::span(&std::get<SessionEvent>(envelope).stamped, 1));
    // The quotes go first, since `before` is written without them. What is then cut from the end
    // closes the event, the list and the batch around it.
    std::erase(json, '"');
    json.resize(json.size() - after.size());
    return json.substr(json.find(before) + before.size());
}

} // namespace

FeedTap::Texts FeedTap::events()
{
    Texts texts;
    while (auto const envelope = channel.receiver.try_receive())
        texts.push_back(text_of(*envelope));
    return texts;
}

std::string FeedTap::kinds()
{
    auto texts = events();
    for (auto& text : texts)
        text = text.substr(0, text.find(','));
    return strings::join(texts, " ");
}

} // namespace app
