#pragma once
#include "core/error.h"
#include "core/games/wc3/records.h"
#include "system/bytes.h"

#include <map>

namespace wc3 {

enum class WhisperKind { Received, Echo };

/// Remembers the names of whisper peers, since an echo may come without the name.
class WhisperPeers {
public:
    CoreResult<Wc3Activity::Whisper> read_whisper(ByteView body, WhisperKind);

private:
    std::map<std::uint64_t, std::string> names_;
};

} // namespace wc3
