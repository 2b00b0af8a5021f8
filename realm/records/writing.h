#pragma once
#include "core/games/sc2/native/records/wire/wire.h"
#include "realm/records/to_value.h"

namespace realm {

/// The `Direction` with which a `Wire` writes records instead of reading them.
class Writing {
public:
    static constexpr bool fills_record = false;

    explicit Writing(sc2::bsn::BitWriter& writer) : writer_(writer) {}

    std::uint64_t position() const { return writer_.position(); }

    CoreResult<void> number(std::uint64_t number, unsigned bits) { return writer_.write_bits(number, bits); }
    CoreResult<void> text(std::string_view, sc2::layout::TextForm const&);
    CoreResult<void> bytes(ByteView);

    CoreResult<void> value(sc2::NativeProtocol const& protocol, sc2::TypeId type, sc2::bsn::Reflection reflection,
                           auto const& source, sc2::layout::NoTrace)
    {
        return sc2::bsn::encode(protocol, writer_, type, TRY(to_value({protocol.metadata(), type}, source)),
                                reflection);
    }

    /// The schema's codec can only read group summaries, so this function writes them field by field.
    CoreResult<void> club_list(sc2::NativeProtocol const&, sc2::TypeId, std::vector<sc2::ClubSummary>&,
                               sc2::layout::ClubListEnd, sc2::layout::NoTrace);

private:
    sc2::bsn::BitWriter& writer_;
};

} // namespace realm
