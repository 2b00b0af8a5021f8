#pragma once
#include "core/games/wc3/records.h"

// Short texts for a session's records, for tests to compare.

namespace wc3 {

std::string text_of(Wc3Activity const&);
std::string text_of(std::vector<Wc3Activity> const&);
std::string text_of(Wc3ChannelMember const&);
std::string text_of(Wc3ChannelRoster const&);
std::string text_of(std::vector<Wc3Friend> const&);
std::string text_of(Wc3ClanSnapshot const&);

} // namespace wc3
