// A line goes where it was meant to, or nowhere, and is never lost: in every game, whatever happens while it is typed.

#include "app/products/scr/scr_ui_state.h"
#include "app/products/wc3/wc3_ui_state.h"
#include "app/sessions/notices.h"
#include "app/state/overlays.h"
#include "app/testing/scripted_client.h"
#include "core/battle_tag.h"
#include "system/testing/seeded_random.h"
#include "system/unicode.h"

#include <fmt/core.h>
#include <gtest/gtest.h>

#include <set>

namespace app {
namespace {

using session::ClientEvent;
using Activity = wc3::Wc3Activity;
using Texts = std::vector<std::string>;

constexpr int steps = 600;
constexpr Duration keystroke = 120ms;
constexpr std::string_view whisper_command = "/w Kestrel ";

/// What a game's service says of a channel, and what the client shows of it.
struct Service {
    std::size_t most_channels;
    ClientEvent (*joined)(std::string const& channel, std::uint8_t slot);
    ClientEvent (*put_out)(std::string const& channel, std::uint8_t slot);
    std::string (*shown_channel)(OmbrivantelView const&);
    Texts (*texts)(OmbrivantelView const&); ///< Of its transcripts.
};

ConversationKey key_of(std::string const& channel)
{
    return channel == "General" ? ConversationKey::general() : ConversationKey::Private{channel};
}

Service const sc2_service{
    .most_channels = 5,
    .joined = [](std::string const& channel, std::uint8_t slot) -> ClientEvent {
        return ClientEvent::Sc2Chat{sc2::chat::ChannelJoined{.key = key_of(channel), .channel_slot = slot}};
    },
    .put_out = [](std::string const&, std::uint8_t slot) -> ClientEvent {
        return ClientEvent::Sc2Chat{sc2::chat::RemovedFromChannel{{}, slot}};
    },
    .shown_channel =
        [](OmbrivantelView const& view) {
            auto const* const tab = view.sc2_ui->selected_channel();
            return tab ? tab->title : "";
        },
    .texts =
        [](OmbrivantelView const& view) {
            Texts texts;
            for (auto const& tab : view.sc2_ui->tabs.open)
                std::ranges::move(transcript_lines(tab), std::back_inserter(texts));
            return texts;
        },
};

Service const scr_service{
    .most_channels = 1,
    .joined = [](std::string const& channel, std::uint8_t) -> ClientEvent {
        auto const id = static_cast<std::uint32_t>(channel.front());
        return ClientEvent::ScrChannel{{.id = id, .name = channel, .members = {{.name = "Mira"}}}};
    },
    .put_out = [](std::string const& channel, std::uint8_t) -> ClientEvent {
        auto const id = static_cast<std::uint32_t>(channel.front());
        return ClientEvent::ScrChannel{{.id = id, .name = channel, .left = true}};
    },
    .shown_channel =
        [](OmbrivantelView const& view) {
            auto const* const channel = view.scr_ui->joined_channel();
            return channel ? channel->name : "";
        },
    .texts =
        [](OmbrivantelView const& view) {
            Texts texts;
            if (auto const& channel = view.scr_ui->channel)
                for (auto const& entry : channel->transcript.entries)
                    texts.push_back(channel->text_of(entry));
            return texts;
        },
};

Service const wc3_service{
    .most_channels = 5,
    .joined = [](std::string const& channel, std::uint8_t slot) -> ClientEvent {
        return ClientEvent::Wc3Chat{{Activity::ChannelEntered{channel, 0, slot}}};
    },
    .put_out = [](std::string const& channel, std::uint8_t slot) -> ClientEvent {
        return ClientEvent::Wc3Chat{{Activity::ChannelLeft{slot, channel}}};
    },
    .shown_channel =
        [](OmbrivantelView const& view) {
            auto const* const tab = view.wc3_ui->tabs.shown();
            return tab ? tab->name : "";
        },
    .texts =
        [](OmbrivantelView const& view) {
            Texts texts;
            for (auto const& tab : view.wc3_ui->tabs.open)
                std::ranges::transform(tab.transcript.entries, std::back_inserter(texts), Wc3ChannelTab::text_of);
            return texts;
        },
};

constexpr PerProduct<Service const*> services{&sc2_service, &scr_service, &wc3_service};

/// Its words are one letter of its own over and over, by which each piece of it is known wherever that turns up.
struct Sentence {
    std::string letter;
    std::string audience;  ///< The one shown at its first key, or that its command names.
    std::string to_type;   ///< What is left of it.
    std::size_t taken = 0; ///< How many of its letters an input has taken.

    std::size_t letters_in(std::string_view text) const
    {
        std::size_t count = 0;
        for (auto at = text.find(letter); at != text.npos; at = text.find(letter, at + letter.size()))
            ++count;
        return count;
    }
};

using Parameters = std::tuple<ProductKind, std::uint64_t>;

class Typing : public testing::TestWithParam<Parameters>, public ScriptedClient {
protected:
    Typing()
    {
        connect({"S2", std::string(program_code(product_))});
        serve();
        enter(product_);
        window().key("enter");
        begin_sentence();
    }

    /// A key, and now and then something that happens meanwhile.
    void take_a_step()
    {
        if (random_.below(6) == 0)
            something_happens();
        if (!sentence().to_type.empty()) {
            type_a_letter();
        } else {
            window().key("enter");
            begin_sentence();
        }
        window().advance(keystroke);
        serve();
        read();
    }

    void expect_nothing_lost()
    {
        for (int second = 0; second < 9; ++second) {
            come_back();
            if (view().session(product_).status.connected() && service_.shown_channel(view()).empty())
                answer_join("Haven");
            window().advance(1s);
            serve();
            read();
        }
        auto found = delivered_;
        std::ranges::copy(told_, std::back_inserter(found));
        if (product_ == ProductKind::StarCraft2)
            for (auto const& tab : sc2_ui().tabs.open)
                found.push_back(tab.draft);
        found.push_back(inputs().composer->text());
        found.push_back(social().whisper_input->text());
        // What was typed behind the beginning of a "/w" has become a name.
        for (auto const& conversation : social().conversations)
            found.push_back(conversation.peer.name + conversation.draft);

        for (auto const& sentence : sentences_) {
            std::size_t count = 0;
            for (auto const& text : found)
                count += sentence.letters_in(text);
            EXPECT_GE(count, sentence.taken) << sentence.letter << " for " << sentence.audience;
        }
    }

private:
    SocialModel& social() { return view().session(product_).social; }
    ChatInputs& inputs() { return view().surface(product_).inputs(view()); }
    Sentence& sentence() { return sentences_.back(); }

    template <class T, std::size_t count>
    T one_of(T const (&choices)[count])
    {
        return choices[random_.below(count)];
    }

    /// Whom the user sees.
    std::string audience()
    {
        if (view().shell_overlay.is_open(ShellOverlay::Social) && social().conversation_open)
            return std::string(strip_discriminator(social().selected->peer.name));
        auto const channel = service_.shown_channel(view());
        bool const hidden = !view().is_shown(product_) || view().disconnected_visible();
        return hidden || channel.empty() ? "nobody" : channel;
    }

    void begin_sentence()
    {
        Sentence next{.letter = unicode::encode(static_cast<char32_t>(0x4e00 + sentences_.size()))};
        if (random_.below(8) == 0) {
            next.to_type = fmt::format("/join {}-hall", static_cast<char>('A' + random_.below(20)));
        } else {
            for (auto letters = 2 + random_.below(12); letters > 0; --letters)
                next.to_type += next.letter;
            if (random_.below(4) == 0)
                next.to_type.insert(0, whisper_command);
        }
        sentences_.push_back(std::move(next));
    }

    void type_a_letter()
    {
        auto const typed = [this] {
            return sentence().letters_in(inputs().composer->text()) +
                   sentence().letters_in(social().whisper_input->text());
        };
        auto& sentence = this->sentence();
        std::string const letter(unicode::first_characters(sentence.to_type, 1));
        sentence.to_type.erase(0, letter.size());
        auto const before = typed();
        auto const shown = audience();
        window().type(letter);
        sentence.taken += typed() - before;
        if (sentence.audience.empty()) {
            // Enter may have brought the keys back to a draft, which goes on with this.
            auto const& text = inputs().composer->text();
            auto const whole = text.ends_with(letter) ? text + sentence.to_type : letter + sentence.to_type;
            sentence.audience = whole.starts_with(whisper_command) ? "Kestrel" : shown;
        }
    }

    // The service.

    /// Into some other channel than before, perhaps.
    void sign_in()
    {
        channels_ = {product_ == ProductKind::StarCraft2 ? "General" : one_of({"General", "Haven"})};
        report(ClientEvent::Stage{ConnectionStage::Web}, product_);
        report(ClientEvent::AccountGames{{account_id, "Mira#1234"}}, product_);
        report(service_.joined(channels_[0], 0), product_);
        report(ClientEvent::Stage{ConnectionStage::Done}, product_);
    }

    void serve()
    {
        auto& worker = this->worker(product_);
        if (!worker.take<SessionCommand::Connect>().empty())
            sign_in();
        for (auto const& line : worker.take<SessionCommand::SendChat>()) {
            auto const reader = line.slot < channels_.size() ? channels_[line.slot] : "";
            if (reader.empty() || random_.below(4) == 0)
                refuse(ClientEvent::LineRefused{line.text, line.audience});
            else
                deliver(line.text, reader);
        }
        for (auto const& whisper : worker.take<SessionCommand::Whisper>()) {
            if (random_.below(4) == 0)
                refuse(ClientEvent::WhisperRefused{whisper.peer, whisper.text, whisper.target});
            else
                deliver(whisper.text, whisper.peer);
        }
        for (auto const& command : worker.take<SessionCommand::ScrSetStatus>())
            deliver(command.status, command.status.starts_with(whisper_command) ? "Kestrel" : "somebody else");
        for (auto const& join : worker.take<SessionCommand::Join>())
            answer_join(join.key.fallback_title());
        for (auto const& join : worker.take<SessionCommand::ScrJoin>())
            answer_join(join.channel);
        for (auto const& join : worker.take<SessionCommand::Wc3Join>())
            answer_join(join.channel);
    }

    void refuse(ClientEvent refusal)
    {
        report(ClientEvent::StatusLine{"The service is busy."}, product_);
        report(std::move(refusal), product_);
    }

    void deliver(std::string const& text, std::string const& reader)
    {
        delivered_.push_back(text);
        for (auto const& sentence : sentences_)
            EXPECT_TRUE(sentence.letters_in(text) == 0 || sentence.audience == reader)
                << text << " reached " << reader << " and not " << sentence.audience;
    }

    void answer_join(std::string const& channel)
    {
        delivered_.push_back(channel);
        if (random_.below(3) == 0 && product_ == ProductKind::StarCraft2)
            return report(ClientEvent::Sc2Chat{sc2::chat::JoinFailed{key_of(channel), 10000}}, product_);
        auto const free = std::ranges::find(channels_, "");
        auto const slot = service_.most_channels == 1 ? 0 : free - channels_.begin();
        channels_.resize(std::max<std::size_t>(channels_.size(), slot + 1));
        channels_[slot] = channel;
        report(service_.joined(channel, static_cast<std::uint8_t>(slot)), product_);
    }

    /// What the window tells of lines that were not sent.
    void read()
    {
        if (!view().is_covered())
            for (auto const& text : service_.texts(view()))
                if (text.find("Not sent") != text.npos)
                    told_.insert(text);
    }

    // What happens meanwhile.

    void something_happens()
    {
        constexpr void (Typing::*happenings[])() = {
            &Typing::be_put_out,        &Typing::lose_the_line,   &Typing::see_a_notice, &Typing::close_what_covers,
            &Typing::close_what_covers, &Typing::leave_the_game,  &Typing::come_back,    &Typing::come_back,
            &Typing::move_the_pointer,  &Typing::move_the_pointer};
        (this->*one_of(happenings))();
    }

    void be_put_out()
    {
        auto const slot = random_.below(channels_.size());
        if (auto const channel = channels_[slot]; !channel.empty()) {
            channels_[slot].clear();
            report(service_.put_out(channel, static_cast<std::uint8_t>(slot)), product_);
        }
    }

    void lose_the_line()
    {
        if (view().session(product_).status.connected() && random_.below(3) == 0)
            report(ClientEvent::Failed{"The line went dead."}, product_);
    }

    void see_a_notice() { show_plain_notice(view(), "STATUS", "Something happened."); }

    void close_what_covers()
    {
        if (view().is_covered() && view().cover() != Cover::Disconnected)
            window().key("escape");
    }

    void leave_the_game()
    {
        if (view().shell_shown() && random_.below(3) == 0)
            overlays::show_games_list(view());
    }

    void come_back()
    {
        close_what_covers();
        if (window().has("disconnect-reconnect"))
            window().click("disconnect-reconnect");
        if (view().shell_shown() && !view().is_shown(product_))
            overlays::show_games_list(view());
        if (!view().shell_shown())
            window().key(std::to_string(1 + index_of(product_)));
    }

    void move_the_pointer()
    {
        window().move({static_cast<float>(random_.below(1180)), static_cast<float>(300 + random_.below(480))});
    }

    ProductKind const product_ = std::get<0>(GetParam());
    Service const& service_ = *services[index_of(product_)];
    SeededRandom random_{std::get<1>(GetParam())};
    Texts channels_{"General"}; ///< By slot. Without a name, the slot is free.
    std::vector<Sentence> sentences_;
    Texts delivered_;
    std::set<std::string> told_; ///< Lines that were shown as not sent.
};

TEST_P(Typing, ALineGoesWhereItWasMeantToOrNowhereAndIsNeverLost)
{
    for (int step = 0; step < steps && !HasFailure(); ++step) {
        SCOPED_TRACE(step);
        take_a_step();
    }
    expect_nothing_lost();
}

std::string name_of(testing::TestParamInfo<Parameters> const& info)
{
    return fmt::format("{}_{}", program_code(std::get<0>(info.param)), std::get<1>(info.param));
}

INSTANTIATE_TEST_SUITE_P(Games, Typing,
                         testing::Combine(testing::ValuesIn(all_products), testing::Values(1, 92, 272, 390)), name_of);

} // namespace
} // namespace app
