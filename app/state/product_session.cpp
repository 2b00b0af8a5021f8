#include "app/state/product_session.h"

#include "system/unicode.h"

namespace app {

bool ProductSession::send(SessionCommand command) const
{
    return worker && worker->commands.send(std::move(command));
}

bool ProductSession::send_whisper()
{
    auto const message = unicode::trim(social.whisper_input->text());
    if (!social.selected || !status.connected() || message.empty())
        return false;

    auto const& peer = social.selected->peer;
    bool const sent = send(
        SessionCommand::Whisper{.peer = peer.name, .text = std::string(message), .target = social.target_of(peer)});
    if (sent)
        social.whisper_input->clear();
    return sent;
}

} // namespace app
