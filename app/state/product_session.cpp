#include "app/state/product_session.h"

#include "core/battle_tag.h"
#include "system/unicode.h"

namespace app {

bool ProductSession::send(SessionCommand command) const
{
    return worker && worker->commands.send(std::move(command));
}

bool ProductSession::send_whisper(std::string_view message)
{
    if (!social.selected || !status.connected() || message.empty())
        return false;
    social.interrupted = false;
    auto const& peer = social.selected->peer;
    return send({SessionCommand::Whisper{peer.name, std::string(message), peer.target, social.selected->id}});
}

void ProductSession::take_back_whisper(ConversationId conversation, Addressee const& peer, std::string const& text)
{
    if (!social.give_back(conversation, peer, text))
        keep_unsent({text, {{}, std::string(strip_discriminator(peer.name))}});
}

void ProductSession::keep_unsent(UnsentLine line)
{
    line.text = unicode::trim(line.text);
    if (!line.text.empty() && line.text != "/join") // Which nobody would miss.
        unsent.push_back(std::move(line));
}

} // namespace app
