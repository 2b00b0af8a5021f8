#include "app/state/product_session.h"

namespace app {

bool ProductSession::send(SessionCommand command) const
{
    return worker && worker->commands.send(std::move(command));
}

bool ProductSession::send_whisper(std::string_view message) const
{
    if (!social.selected || !status.connected() || message.empty())
        return false;
    auto const& peer = social.selected->peer;
    return send({SessionCommand::Whisper{peer.name, std::string(message), social.target_of(peer)}});
}

void ProductSession::take_back_whisper(Addressee const& peer, std::string text)
{
    if (!social.give_back(peer, text))
        unsent.push_back({std::move(text)});
}

} // namespace app
