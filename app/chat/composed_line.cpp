#include "app/chat/composed_line.h"

#include "system/strings.h"
#include "system/unicode.h"

namespace app {

std::optional<std::string_view> channel_to_join(std::string_view line)
{
    auto const words = unicode::split_white_space(line);
    if (words.size() < 2)
        return std::nullopt;
    auto const command = strings::ascii_lower(words.front());
    if (command != "/join" && command != "/j")
        return std::nullopt;
    return unicode::trim(line.substr(command.size()));
}

bool send_composed(ProductSession const& session, ChatInputs& inputs, SessionCommand command)
{
    // A worker without a session would take the command, and drop it.
    if (!session.status.connected() || !session.send(std::move(command)))
        return false;
    inputs.composer->clear();
    return true;
}

void DraftOwner::follow(ProductSession const& session, ChatInputs& inputs)
{
    auto const signed_in = session.account.id;
    if (signed_in && std::exchange(account_id_, signed_in).value_or(*signed_in) != *signed_in)
        inputs.composer->state = {};
}

} // namespace app
